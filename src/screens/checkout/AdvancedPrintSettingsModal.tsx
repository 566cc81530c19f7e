/*
 * Lets staff choose at checkout whether the kitchen ticket or the bill prints first, and how many
 * seconds lie between them. The values are read from the settings store and each change is written
 * straight back to it, so the sheet holds no draft. A sentence below the controls puts the current
 * choice into words, and a link leads on to the full settings.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { ChipRow } from '@/components/ChipRow';
import { Icon } from '@/components/Icon';
import { Segments } from '@/components/Segments';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { Colors, FontWeight, IconSize, Space, Type } from '@/theme';
import { fullPrintOrder } from './printWords';

/**
 * The store keeps this choice as a boolean: 'kitchen' stands for `printKotBeforeBill` being true,
 * 'bill' for false. The keys are used only in this sheet.
 */
const FIRST = [
  { key: 'kitchen', label: 'Kitchen first' },
  { key: 'bill', label: 'Bill first' },
] as const;

/**
 * The value stays a number of seconds and only the label is text: 5 becomes `{ value: 5, label:
 * '5s' }`. With 0 there is no pause.
 */
const DELAYS = [0, 1, 2, 3, 5, 10].map((seconds) => ({ value: seconds, label: `${seconds}s` }));

interface Props {
  /**
   * The caller owns this flag; the sheet can only ask to be closed through `onClose`.
   */
  visible: boolean;
  /**
   * Called by the sheet itself, by "Done" and by the link to the full settings. It has nothing to
   * save or undo.
   */
  onClose: () => void;
  /**
   * Called right after `onClose`, so the caller must expect both from a single tap.
   */
  onOpenFullSettings: () => void;
}

/** The order of ticket and bill, and the pause between them. Each tap is saved at once, for all later sales too. */
export function AdvancedPrintSettingsModal({ visible, onClose, onOpenFullSettings }: Props) {
  // There is no local copy of these values: a tap changes the store, and the store's new values
  // then move the controls and the sentence below them.
  const { printKotBeforeBill, kotBillDelaySeconds, setPrintKotBeforeBill, setKotBillDelaySeconds } =
    usePosSettingsStore();
  return (
    <BottomSheet
      open={visible}
      onClose={onClose}
      title="Advanced print settings"
      subtitle="KOT → Bill timing for this checkout flow"
      footer={<Button label="Done" onPress={onClose} />}
    >
      <Text style={styles.label}>PRINT SEQUENCE</Text>
      <Segments
        options={FIRST}
        value={printKotBeforeBill ? 'kitchen' : 'bill'}
        onChange={(first) => setPrintKotBeforeBill(first === 'kitchen')}
      />
      <Text style={styles.label}>DELAY BEFORE NEXT PRINT</Text>
      <ChipRow
        accessibilityLabel="Delay before next print"
        options={DELAYS}
        value={kotBillDelaySeconds}
        onChange={setKotBillDelaySeconds}
      />
      <View style={styles.row}>
        <Icon name="information-circle-outline" size={IconSize.sm} color={Colors.textSecondary} />
        <Text style={[Type.label, { color: Colors.textMutedStrong }]}>
          {fullPrintOrder({ printKotBeforeBill, kotBillDelaySeconds })}
        </Text>
      </View>
      <Pressable
        accessibilityRole="button"
        onPress={() => {
          // This sheet is told to close before the settings open, so that it isn't left standing
          // over them.
          onClose();
          onOpenFullSettings();
        }}
        style={({ pressed }) => [styles.row, pressed && styles.pressed]}
      >
        <Text style={[Type.label, { color: Colors.primaryPressed }]}>Open printing & billing settings</Text>
        <Icon name="open-outline" size={IconSize.xs} color={Colors.primaryPressed} />
      </Pressable>
    </BottomSheet>
  );
}

/**
 * `row` serves both the explanation and the link. Its minimum height of 44 gives the link enough
 * room for a finger.
 */
const styles = StyleSheet.create({
  label: { ...Type.caption, fontWeight: FontWeight.bold, letterSpacing: 0.4, color: Colors.textSecondary },
  row: { flexDirection: 'row', alignItems: 'center', gap: Space[2], minHeight: 44 },
  pressed: { opacity: 0.7 },
});
