/*
 * Shows the save button of the receiving screen and, where the window has room, a summary of the
 * delivery above it. Counts, total and label come from the parent, and saving itself is left to
 * onSave.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { useKeyboardShown } from '@/components/useKeyboardShown';
import { useIsLowWindow } from '@/components/useTabletLayout';
import { formatCompactInr } from '@/domain/inventory/stockHealth';
import type { ReceivingWorkspaceStats } from '@/domain/procurement/arrivingGoods';
import { Colors, FontWeight, Space, Type } from '@/theme';
import type { ReceiveMode } from './typedGoods';

interface Props {
  stats: ReceivingWorkspaceStats;
  /**
   * Shown in bill mode only; in stock mode the number of items being received takes its place.
   */
  grandTotal: number;
  mode: ReceiveMode;
  saveLabel: string;
  saving: boolean;
  onSave: () => void;
}

export function ReceivingStickyFooter({ stats, grandTotal, mode, saveLabel, saving, onSave }: Props) {
  // With no line being received the button is disabled, whatever the mode, so onSave can't be
  // started from here for an empty delivery.
  const { receivingLines, pendingLines } = stats;
  // With the keyboard open, or held sideways, a phone has room for the summary or for a line of the order, not for both.
  const isKeyboardShown = useKeyboardShown();
  // The low-window hook must stay to the left of &&. Placed after the keyboard test it would be
  // skipped while the keyboard is open, and React needs the same hooks in the same order on each
  // drawing. The button stands outside this condition and stays within reach.
  const hasRoom = !useIsLowWindow() && !isKeyboardShown;
  return (
    <>
      {hasRoom && (
        <View style={styles.summary}>
          <View style={styles.texts}>
            <Text style={styles.title}>Receiving summary</Text>
            <Text style={styles.count}>
              {receivingLines} receiving · {pendingLines} pending
            </Text>
          </View>
          <Text style={styles.value}>
            {mode === 'bill' ? formatCompactInr(grandTotal) : `${receivingLines} items`}
          </Text>
        </View>
      )}
      <Button label={saveLabel} loading={saving} disabled={receivingLines === 0} onPress={onSave} />
    </>
  );
}

const styles = StyleSheet.create({
  summary: { flexDirection: 'row', alignItems: 'center', gap: Space[3] },
  texts: { flex: 1 },
  title: { ...Type.label, color: Colors.textSecondary },
  count: { ...Type.label, color: Colors.textPrimary },
  value: { ...Type.h3, fontWeight: FontWeight.bold, color: Colors.primary },
});
