/*
 * Lists the orders of one table inside its tile, each with guest name, order label and amount,
 * coloured by whether it still waits to be accepted. Only as many orders as fit are drawn; a line
 * below counts the rest, and a sum closes the stack when there are several orders. Names, labels
 * and amounts come from the shared order texts, so missing values get the same fallbacks here as
 * elsewhere.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { isCustomerQrPendingAccept } from '@/domain/orders/rules/acceptance';
import type { PosOrder } from '@/domain/orders/types';
import { orderIdOf } from '@/domain/tables/tableStatus';
import { formatMsg, useTranslation } from '@/i18n';
import { BorderRadius, Colors, FontWeight, Space, Type } from '@/theme';
import { formatWholeRupees } from '@/utils/money';
import { formatTableOrderPreviewLabel, orderPreviewCustomerName, orderPreviewTotal } from '../orderTexts';

interface Props {
  orders: readonly PosOrder[];
  /** How many orders fit on the tile. */
  room: number;
}

/** The guests at a shared table, each with an order of his own. */
export function GuestOrderStack({ orders, room }: Props) {
  const { t } = useTranslation();
  // Zero or negative when all orders fit, which hides the line: five orders with room for three
  // give 2, two orders give -1.
  const more = orders.length - room;
  // Covers the orders that aren't drawn as well. Each amount is rounded before it is added, so the
  // sum matches the amounts shown: 100.4 and 100.4 give 200, not 201.
  const total = orders.reduce((sum, order) => sum + orderPreviewTotal(order), 0);
  return (
    <View style={styles.stack}>
      {orders.slice(0, room).map((order) => (
        <GuestOrder key={orderIdOf(order)} order={order} />
      ))}
      {more > 0 && <Text style={styles.more}>{formatMsg(t.tableQrOrdersMore, { n: more })}</Text>}
      {orders.length > 1 && total > 0 && (
        <View style={styles.total}>
          <Icon name="receipt-outline" size={16} />
          <Text style={styles.amount}>{formatWholeRupees(total)}</Text>
        </View>
      )}
    </View>
  );
}

function GuestOrder({ order }: { order: PosOrder }) {
  const { t } = useTranslation();
  const waits = isCustomerQrPendingAccept(order);
  const total = orderPreviewTotal(order);
  // One colour for icon, name and label, so that a waiting order stands out as a whole against its
  // tinted background.
  const ink = waits ? '#7C2D12' : Colors.textMutedStrong;
  // Waiting is shown only by colour and icon, so the spoken form of this label has the state added
  // in words.
  const label = formatTableOrderPreviewLabel(order);
  return (
    <View style={[styles.order, waits && styles.waiting]}>
      <Icon name={waits ? 'hourglass' : 'person'} size={16} color={ink} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={[styles.guest, { color: ink }]}>
          {orderPreviewCustomerName(order, t)}
        </Text>
        <Text
          accessibilityLabel={waits ? `${label} · ${t.tablePendingShort}` : label}
          style={[styles.label, { color: ink }]}
        >
          {label}
        </Text>
      </View>
      {total > 0 && <Text style={styles.amount}>{formatWholeRupees(total)}</Text>}
    </View>
  );
}

const styles = StyleSheet.create({
  stack: { gap: Space[1] },
  order: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[1.5],
    paddingVertical: Space[0.5],
    paddingHorizontal: Space[1.5],
    borderRadius: BorderRadius.sm,
  },
  waiting: { backgroundColor: '#FED7AA' },
  texts: { flex: 1 },
  guest: { ...Type.label, fontWeight: FontWeight.bold },
  label: Type.caption,
  more: { ...Type.caption, color: Colors.textMutedStrong },
  total: { flexDirection: 'row', alignItems: 'center', gap: Space[1.5], paddingHorizontal: Space[1.5] },
  amount: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.textPrimary },
});
