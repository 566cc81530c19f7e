/*
 * Draws one row of a customer's history. The `kind` of the entry decides the form: a section
 * heading, a hint where there is nothing to list, an event or an order. Events have a coloured bar
 * at the left and orders a box with the amount at the right, so the two can be told apart in a
 * mixed list.
 */
import { StyleSheet, Text, View } from 'react-native';
import { SectionTitle } from '@/components/SectionTitle';
import type { CrmEvent, CrmOrder } from '@/domain/customers/types';
import { Box, Colors, FontWeight, Layout, Space, Type } from '@/theme';
import { formatWholeRupees } from '@/utils/money';
import { inWords } from '../CustomerCard';
import { dateOf, momentOf } from './dates';
import type { HistoryEntry } from './historyRows';

export function HistoryRow({ row }: { row: HistoryEntry }) {
  // The order of these checks matters to the types: once heading and hint are ruled out, what
  // isn't an event has an `order`.
  if (row.kind === 'heading') return <SectionTitle>{row.text}</SectionTitle>;
  if (row.kind === 'nothing') return <Text style={styles.hint}>{row.text}</Text>;
  return row.kind === 'event' ? <EventRow event={row.event} /> : <OrderRow order={row.order} />;
}

const EventRow = ({ event: { title, createdAt, type } }: { event: CrmEvent }) => (
  <View style={styles.event}>
    <Text style={styles.title}>{title}</Text>
    <Text style={styles.hint}>{`${momentOf(createdAt)} · ${inWords(type)}`}</Text>
  </View>
);

function OrderRow({ order }: { order: CrmOrder }) {
  const { id, orderNumber, date, orderType, tableNumber, paymentMethod, amount } = order;
  // Empty parts are filtered out before joining, so no separator stands alone: an order at table 4
  // without a payment method ends in "T4". An order without a number is titled by the last six
  // characters of its id, "d4e5f6" for "a1b2c3d4e5f6".
  const details = [dateOf(date), orderType, tableNumber && `T${tableNumber}`, paymentMethod];
  return (
    <View style={styles.order}>
      <View style={styles.texts}>
        <Text style={styles.title}>{orderNumber || id.slice(-6)}</Text>
        <Text style={styles.hint}>{details.filter(Boolean).join(' · ')}</Text>
      </View>
      <Text style={styles.amount}>{formatWholeRupees(amount)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  title: { ...Type.bodyMd, color: Colors.textPrimary },
  hint: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  event: { gap: Space[0.5], paddingLeft: Space[3], borderLeftWidth: 3, borderColor: Colors.primary },
  order: {
    ...Box.md,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    paddingVertical: Space[3],
    paddingHorizontal: Layout.cardPadding,
  },
  texts: { flex: 1, gap: Space[0.5] },
  amount: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
});
