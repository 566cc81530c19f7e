/*
 * Fills the picker with a waiting message and rows of grey placeholder tiles, in as many columns
 * as the real floor will have. It loads nothing itself and depends only on the column count.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Bone, usePulse } from '@/components/Bone';
import { useTranslation } from '@/i18n';
import { Colors, FontWeight, Frame, Space, Type } from '@/theme';

/**
 * A fixed number, whatever the window's height: the page hides its overflow, so rows that don't
 * fit are cut off.
 */
const ROWS = 5;

/** Grey tiles, while the tables are loaded for the first time. */
export function TablePickerLoadingGrid({ columns }: { columns: number }) {
  const { t } = useTranslation();
  // One pulse is shared by all the bones, so they fade in step.
  const pulse = usePulse();
  return (
    <View style={styles.page}>
      <Text style={styles.message}>{t.tableLoadingPleaseWait}</Text>
      <Text style={styles.hint}>{t.tableLoadingHint}</Text>
      {Array.from({ length: ROWS }, (_, row) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike.
        <View key={row} style={styles.row}>
          {Array.from({ length: columns }, (_tile, column) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike.
            <View key={column} style={styles.tile}>
              <Bone pulse={pulse} width="60%" height={20} />
              <Bone pulse={pulse} width="45%" height={28} />
              <Bone pulse={pulse} width="70%" height={12} />
            </View>
          ))}
        </View>
      ))}
    </View>
  );
}

/**
 * Gaps, side padding and tile frame repeat those of the real list, so the columns stay in place
 * when the tables arrive.
 */
const styles = StyleSheet.create({
  page: { flex: 1, gap: Space[2.5], paddingHorizontal: Space[4], overflow: 'hidden' },
  message: { ...Type.bodyLg, fontWeight: FontWeight.bold, textAlign: 'center', color: Colors.textPrimary },
  hint: { ...Type.label, textAlign: 'center', color: Colors.textSecondary },
  row: { flexDirection: 'row', gap: Space[2.5] },
  tile: { ...Frame.md, flex: 1, gap: Space[3], padding: Space[3] },
});
