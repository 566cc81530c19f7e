/*
 * Lets the cashier's device show and change how receipts go out by WhatsApp. What the card shows
 * comes from the settings store, and mounting it starts a load of the WhatsApp settings. Three
 * switches and a choice of delivery mode save through the same function, `saveWhatsAppSetting`,
 * with a body that holds just the member that changed.
 */
import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { Labelled } from '@/components/Labelled';
import { OptionRow } from '@/components/OptionRow';
import { RowGroup } from '@/components/RowGroup';
import { SavingSwitchRow } from '@/components/SavingSwitchRow';
import { useWrite } from '@/components/useWrite';
import type { WhatsAppReceiptSettings } from '@/domain/receipts/api';
import { loadWhatsAppSettings, saveWhatsAppSetting } from '@/domain/receipts/deviceSettings';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { useTranslation } from '@/i18n';
import { Colors, FontWeight, IconSize, Space, Type } from '@/theme';
import { type SwitchName, useSwitch } from './posSettings';

/**
 * Heads the card and also goes with the switches' and the delivery mode's saves as their title.
 */
const TITLE = 'WhatsApp receipt';

interface ReceiptSetting {
  /** The setting's name on this device; `member` is its name on the server. */
  name: SwitchName;
  /**
   * The delivery mode is no on/off value, so it is excluded here and has its own radio group.
   * Other names are checked against the server's type at compile time.
   */
  member: Exclude<keyof WhatsAppReceiptSettings, 'deliveryMode'>;
  label: string;
  hint: string;
}

/**
 * Pairs the two names of a setting, which differ: `sendWhatsAppReceiptDefault` here is `defaultOn`
 * in the saved body. A wrong pair would show one setting and save another.
 */
const SWITCHES: readonly ReceiptSetting[] = [
  {
    name: 'whatsappReceiptEnabled',
    member: 'enabled',
    label: 'Enable WhatsApp receipts',
    hint: 'Show the Send via WhatsApp option on checkout',
  },
  {
    name: 'sendWhatsAppReceiptDefault',
    member: 'defaultOn',
    label: 'Default ON at checkout',
    hint: 'Pre-check Send via WhatsApp when a bill is collected',
  },
  {
    name: 'whatsappAskEveryTime',
    member: 'requireConfirmation',
    label: 'Ask every time',
    hint: 'Cashier confirms WhatsApp send on each checkout',
  },
];

/**
 * `value` is both what is sent as `deliveryMode` and what is compared with the store to mark the
 * selected option, so the two have to use the same strings.
 */
const MODES = [
  { value: 'device_share', label: 'Click-to-Chat', hint: 'Free · cashier taps Send' },
  { value: 'cloud_api', label: 'Automatic', hint: 'Business API' },
] as const;

/** Whether guests get their bill by WhatsApp. All but "Ask every time" holds for the whole restaurant. */
export function WhatsAppReceiptCard() {
  const { t } = useTranslation();
  // The selected option follows this value, not the tap: a tap just starts a write, and the mark
  // moves when the store changes.
  const deliveryMode = usePosSettingsStore((settings) => settings.whatsappDeliveryMode);
  // This `busy` covers the delivery mode's write and disables both options while it runs, so a
  // second choice can't overtake the first. The switches save through rows of their own and don't
  // set it.
  const { busy, write } = useWrite();
  // The empty list makes this run on mount, not on later renders. Nothing waits for it: the card
  // draws at once with what the store already holds.
  useEffect(() => {
    void loadWhatsAppSettings();
  }, []);
  return (
    <RowGroup>
      <View style={styles.head}>
        <Icon name="logo-whatsapp" size={IconSize.md} color={Colors.success} />
        <View style={styles.texts}>
          <Text style={styles.title}>{TITLE}</Text>
          <Text style={styles.hint}>
            Digital receipt with greeting after payment — independent of printing
          </Text>
        </View>
      </View>
      {SWITCHES.map((setting) => (
        <ReceiptSwitch key={setting.name} {...setting} />
      ))}
      <View style={styles.modes}>
        <Labelled label="Delivery mode">
          <View role="radiogroup" aria-label="Delivery mode" style={styles.choice}>
            {MODES.map(({ value, label, hint }) => (
              <View key={value} style={styles.mode}>
                <OptionRow
                  label={label}
                  description={hint}
                  selected={deliveryMode === value}
                  disabled={busy}
                  onPress={() =>
                    void write({
                      body: { deliveryMode: value },
                      send: saveWhatsAppSetting,
                      title: TITLE,
                      failed: t.printingSaveFailed,
                    })
                  }
                />
              </View>
            ))}
          </View>
        </Labelled>
      </View>
    </RowGroup>
  );
}

/**
 * `row` is what remains for display, the label and the hint. `name` reads the value on the device
 * and `member` keys the saved body.
 */
function ReceiptSwitch({ name, member, ...row }: ReceiptSetting) {
  const { t } = useTranslation();
  // The setter that `useSwitch` also returns is left out: a tap has to go through `save`, not
  // straight into the store. Turning on "Default ON at checkout" sends `{ defaultOn: true }`.
  const [value] = useSwitch(name);
  return (
    <SavingSwitchRow
      {...row}
      value={value}
      save={(isOn, key) => saveWhatsAppSetting({ [member]: isOn }, key)}
      title={TITLE}
      failed={t.printingSaveFailed}
    />
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: Space[3], paddingVertical: Space[3] },
  texts: { flex: 1 },
  title: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  hint: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  modes: { paddingVertical: Space[3] },
  choice: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[2] },
  // Side by side where both fit.
  mode: { flexGrow: 1, flexBasis: 200 },
});
