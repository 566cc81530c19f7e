/*
 * Lays out a sheet with a short guide, four settings and a printer hint. Each part fetches its own
 * state: acceptance and ordering mode come from the auth store, tickets from
 * `useGuestTicketSwitch`, and the name-only setting from a query that can still be loading or have
 * failed. The permission is handed down as `canManage` and locks three of the settings; the ticket
 * switch doesn't depend on it. Saved values come back through those same sources, so no part keeps
 * a copy.
 */
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useShallow } from 'zustand/react/shallow';
import { BottomSheet } from '@/components/BottomSheet';
import { Icon } from '@/components/Icon';
import { OptionRow } from '@/components/OptionRow';
import { RetryState } from '@/components/RetryState';
import { SavingSwitchRow } from '@/components/SavingSwitchRow';
import { SwitchRow } from '@/components/SwitchRow';
import { useWrite } from '@/components/useWrite';
import { saveNameOnlyDineIn, useNameOnlyDineIn } from '@/domain/tables/nameOnlyDineIn';
import { tableQrSettingsFromUser, updateRestaurantTableQrSettings } from '@/domain/tables/qrSettings';
import { useTranslation } from '@/i18n';
import { explainFailure } from '@/server/http/errors';
import { useAuthStore } from '@/server/session/authStore';
import { BorderRadius, Colors, FontWeight, Frame, IconSize, Space, Type } from '@/theme';
import { useGuestTicketSwitch } from './useGuestTicketSwitch';

interface Props {
  /**
   * Passed on as `open`. The parts are children of the sheet and don't receive it, so none of them
   * reacts to opening or closing by itself.
   */
  visible: boolean;
  onClose: () => void;
  /** Whether the user may change the settings that hold for the whole restaurant. */
  canManageAutoAccept: boolean;
  /**
   * Replaces the standard title. Only a missing value falls back, so an empty string would be
   * shown as it is.
   */
  title?: string;
}

/** How guests' orders by QR code are accepted and printed, in the whole restaurant and on this device. */
export function QrOrderSettingsSheet({ visible, onClose, canManageAutoAccept, title }: Props) {
  const { t } = useTranslation();
  return (
    <BottomSheet open={visible} onClose={onClose} title={title ?? t.tableQrSettingsTitle}>
      <Guide />
      <Acceptance canManage={canManageAutoAccept} />
      <OrderingMode canManage={canManageAutoAccept} />
      <Tickets />
      <Text style={styles.heading}>GLOBAL / STORE QR</Text>
      <NameOnly canManage={canManageAutoAccept} />
      <View style={styles.foot}>
        <Icon name="settings-outline" size={IconSize.xs} color={Colors.textSecondary} />
        <Text style={styles.footText}>{t.tableQrSettingsPrinterHint}</Text>
      </View>
    </BottomSheet>
  );
}

function Guide() {
  const { t } = useTranslation();
  return (
    <View style={styles.guide}>
      <Text style={styles.guideTitle}>{t.tableQrSettingsGuideTitle}</Text>
      <GuideStep n={1} text={t.tableQrSettingsGuideStep1} />
      <GuideStep n={2} text={t.tableQrSettingsGuideStep2} />
      <GuideStep n={3} text={t.tableQrSettingsGuideStep3} />
    </View>
  );
}

/**
 * The number is given by the caller and not derived from the position, so moving or adding a step
 * means renumbering by hand.
 */
function GuideStep({ n, text }: { n: number; text: string }) {
  return (
    <View style={styles.step}>
      <Text style={styles.number}>{n}</Text>
      <Text style={styles.stepText}>{text}</Text>
    </View>
  );
}

/**
 * The selector ignores the state it is given and reads the settings through the helper;
 * subscribing to the auth store is what makes it run again after a change. `useShallow` compares
 * the result field by field, so a new object with equal values causes no render.
 */
const useTableQrSettings = () => useAuthStore(useShallow(() => tableQrSettingsFromUser()));

/** The messages after a setting was saved or could not be saved. */
function useOutcomeTexts() {
  const { t } = useTranslation();
  // `failure` is spread as it is into a switch row or a `write` call, so its keys must match what
  // both of them expect. `done` is a function because its subtitle depends on what was saved.
  return {
    failure: {
      title: t.tableQrSettingsSaveFailedTitle,
      // A function and not a fixed text, since the message depends on the error that came back.
      failed: (error: unknown) => explainFailure(error, t.tableQrSettingsSaveFailedBody),
    },
    done: (subtitle: string) => ({ title: t.tableQrSettingsSavedTitle, subtitle }),
  };
}

function Acceptance({ canManage }: { canManage: boolean }) {
  const { t } = useTranslation();
  // The switch and its hint both follow the stored value, so the two can't contradict each other.
  const { autoAcceptTableQrOrders: isOn } = useTableQrSettings();
  const { failure, done } = useOutcomeTexts();
  return (
    <View style={styles.card}>
      <SavingSwitchRow
        {...failure}
        label={t.tableQrSettingsAutoAccept}
        hint={isOn ? t.tableQrSettingsAutoAcceptOn : t.tableQrSettingsAutoAcceptOff}
        value={isOn}
        disabled={!canManage}
        save={(autoAcceptTableQrOrders) => updateRestaurantTableQrSettings({ autoAcceptTableQrOrders })}
        done={(value) =>
          done(value ? t.tableQrSettingsSavedAutoAcceptOn : t.tableQrSettingsSavedAutoAcceptOff)
        }
      />
      {!canManage && <ManagersOnly />}
    </View>
  );
}

function OrderingMode({ canManage }: { canManage: boolean }) {
  const { t } = useTranslation();
  // The marked option is the stored mode, not the one last pressed. After a failed save the old
  // option is therefore still the selected one.
  const { qrOrderMode } = useTableQrSettings();
  // `busy` locks both options while a save is under way, so a second choice can't overtake the
  // first, and it also shows the spinner below them.
  const { busy, write } = useWrite();
  const { failure, done } = useOutcomeTexts();
  // `as const` keeps each `mode` as its exact literal instead of a plain string, so it can be
  // compared with `qrOrderMode` and sent in the body without a cast.
  const modes = [
    {
      mode: 'SINGLE_ORDER_PER_TABLE',
      label: t.tableQrSettingsModeSingle,
      hint: t.tableQrSettingsModeSingleHint,
      saved: t.tableQrSettingsModeSavedSingle,
    },
    {
      mode: 'SHARED_SEATING',
      label: t.tableQrSettingsModeShared,
      hint: t.tableQrSettingsModeSharedHint,
      saved: t.tableQrSettingsModeSavedShared,
    },
  ] as const;
  return (
    <View role="radiogroup" aria-label={t.tableQrSettingsModeTitle} style={styles.modes}>
      <Text style={styles.heading}>{t.tableQrSettingsModeTitle.toUpperCase()}</Text>
      {!canManage && <ManagersOnly />}
      {modes.map(({ mode, label, hint, saved }) => (
        <OptionRow
          key={mode}
          label={label}
          description={hint}
          selected={mode === qrOrderMode}
          disabled={!canManage || busy}
          onPress={() => {
            // Pressing the option that is already selected sends nothing and shows no message.
            if (mode === qrOrderMode) return;
            const body = { qrOrderMode: mode };
            // The outcome is reported through the texts passed along, so nobody waits for the
            // promise. `done` is built here already, because the pressed option fixes its
            // subtitle; the switch rows pass a function instead, as their value is known only
            // later.
            void write({ ...failure, body, send: updateRestaurantTableQrSettings, done: done(saved) });
          }}
        />
      ))}
      {busy && (
        <View style={styles.foot}>
          <ActivityIndicator size="small" color={Colors.primary} />
          <Text style={styles.footText}>{t.tableQrSettingsSavingMode}</Text>
        </View>
      )}
    </View>
  );
}

function Tickets() {
  const { t } = useTranslation();
  // `setOn` goes straight to the switch: unlike its neighbours, this part has no saving state or
  // outcome message, and it is locked only when there are no tickets.
  const { isOn, hasTickets, setOn } = useGuestTicketSwitch();
  // Missing tickets are checked first, because the on and off texts would mean nothing while the
  // switch can't be used.
  const hint = !hasTickets
    ? t.tablePrintKotDisabledBody
    : isOn
      ? t.tableQrSettingsInstantKotOn
      : t.tableQrSettingsInstantKotOff;
  return (
    <View style={styles.card}>
      <SwitchRow
        label={t.tableQrSettingsInstantKot}
        hint={hint}
        value={isOn}
        disabled={!hasTickets}
        onValueChange={setOn}
      />
    </View>
  );
}

function NameOnly({ canManage }: { canManage: boolean }) {
  const { t } = useTranslation();
  const { data, isError, refetch } = useNameOnlyDineIn();
  // Until the first answer arrives the switch reads as off, but it is also disabled through
  // `!data`, so this placeholder can't be changed.
  const isOn = data?.isOn ?? false;
  // Assumed to be offered while unknown; otherwise the note about enabling dine-in would flash up
  // during loading.
  const isOffered = data?.isOffered ?? true;
  // The retry view appears only when there is nothing to show. If a later refetch fails, the card
  // stays with the data it already has.
  if (isError && !data) return <RetryState title={t.loadFailed} onRetry={() => void refetch()} />;
  return (
    <View style={[styles.card, styles.marked]}>
      <SavingSwitchRow
        label="Dine-in by name only"
        hint={
          isOn
            ? 'On — Global QR guests order dine-in with just their name. No table asked; order does not occupy a table.'
            : 'Off — Global QR dine-in still asks for table number (current flow).'
        }
        value={isOn}
        disabled={!canManage || !isOffered || !data}
        save={saveNameOnlyDineIn}
        title="Save failed"
        failed="Could not save setting"
        done={(value) => ({
          title: 'Saved',
          subtitle: value
            ? 'Global QR dine-in by name only is on — no table asked.'
            : 'Global QR dine-in will ask for table number again.',
        })}
      />
      {!canManage && <ManagersOnly />}
      {canManage && !isOffered && (
        <Text style={styles.note}>Enable Dine in under Online Ordering first.</Text>
      )}
    </View>
  );
}

function ManagersOnly() {
  const { t } = useTranslation();
  return <Text style={styles.note}>{t.tableQrSettingsManagerOnly}</Text>;
}

/**
 * In `number`, `lineHeight` equals the height of 20 so that the digit sits in the middle of its
 * circle; change the three sizes together.
 */
const styles = StyleSheet.create({
  guide: { gap: Space[2], padding: Space[3], borderRadius: BorderRadius.md, backgroundColor: Colors.infoBg },
  guideTitle: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.primaryPressed },
  step: { flexDirection: 'row', gap: Space[2] },
  number: {
    ...Type.caption,
    width: 20,
    height: 20,
    lineHeight: 20,
    borderRadius: BorderRadius.full,
    textAlign: 'center',
    fontWeight: FontWeight.bold,
    backgroundColor: Colors.primary,
    color: Colors.textInverse,
  },
  stepText: { ...Type.label, flex: 1, color: Colors.textPrimary },
  card: { ...Frame.md, gap: Space[1], paddingVertical: Space[1], paddingHorizontal: Space[3] },
  marked: { borderColor: Colors.primary },
  modes: { gap: Space[2] },
  heading: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.textSecondary },
  note: { ...Type.label, paddingBottom: Space[1.5], color: Colors.badge.warning.text },
  foot: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  footText: { ...Type.label, flex: 1, color: Colors.textSecondary },
});
