/*
 * Lists the amounts of a bill, one labelled row in rupees for each, for both the form and the
 * saved bill. Callers build the rows in the order in which they should appear. `balanceRows` adds
 * the balance: no row for an unpaid bill, otherwise a warning tone while the amount is above 0 and
 * a success tone at 0 or below.
 */
import { StyleSheet, Text, View } from 'react-native';
import { formatInr } from '@/domain/procurement/amounts';
import type { PaymentStatus } from '@/domain/procurement/types';
import { Box, Colors, FontWeight, Layout, Space, Type } from '@/theme';

export interface AmountRow {
  /**
   * Also the row's React key, so two rows of one list must not share a label.
   */
  label: string;
  /** Rupees. */
  amount: number;
  /**
   * Each tone is the name of an entry in `styles`, which is looked up by it; a new tone needs its
   * style there. "total" also draws the rule and makes the label bold, while the others change the
   * amount alone.
   */
  tone?: 'total' | 'warning' | 'success';
}

/** What is still owed. Of an unpaid bill that is the total, which stands above it already. */
export const balanceRows = (label: string, status: PaymentStatus, amount: number): AmountRow[] =>
  status === 'Unpaid' ? [] : [{ label, amount, tone: amount > 0 ? 'warning' : 'success' }];

/** What a bill is made of, a row for each; the total below a rule. */
export const AmountRows = ({ rows }: { rows: readonly AmountRow[] }) => (
  <View style={styles.card}>
    {rows.map(({ label, amount, tone }) => (
      <View key={label} style={[styles.row, tone === 'total' && styles.ruled]}>
        <Text style={[styles.label, tone === 'total' && styles.total]}>{label}</Text>
        <Text style={[styles.amount, tone && styles[tone]]}>₹{formatInr(amount)}</Text>
      </View>
    ))}
  </View>
);

/**
 * Tabular figures give the digits one width, so amounts in different rows line up.
 */
const styles = StyleSheet.create({
  card: { ...Box.lg, gap: Space[2], padding: Layout.cardPadding },
  row: { flexDirection: 'row', flexWrap: 'wrap', columnGap: Space[3] },
  ruled: { paddingTop: Space[2], borderTopWidth: Layout.divider, borderColor: Colors.divider },
  label: { ...Type.body, flexGrow: 1, color: Colors.textSecondary },
  amount: { ...Type.bodyMd, color: Colors.textPrimary, fontVariant: ['tabular-nums'] },
  total: { ...Type.bodyLg, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  warning: { fontWeight: FontWeight.bold, color: Colors.badge.warning.text },
  success: { fontWeight: FontWeight.bold, color: Colors.badge.success.text },
});
