import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Badge } from '@/components/Badge';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { orderMessengerDisplayId, orderMessengerTableLabel } from '@/domain/orders/orderMessenger';
import { destinationOf } from '@/domain/orders/rules/destination';
import { notesOf } from '@/domain/orders/rules/notes';
import { soldSize } from '@/domain/orders/rules/printableNames';
import type { PosOrder, PosOrderItem } from '@/domain/orders/types';
import { printOrderBillWithFeedback } from '@/domain/printing/orderBill';
import { formatMsg, useTranslation } from '@/i18n';
import { serverNow } from '@/server/session/serverClock';
import { Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';
import { formatIndianNumber, formatWholeRupees } from '@/utils/money';
import { formatDecimal, isRecord, listOf, textOf } from '@/utils/serverValues';
import { formatAbsolute } from '@/utils/timeFormatter';
import { amountsOf, appointmentOf, paymentBadge, sourceLabel } from './card/orderFace';

interface Props {
  visible: boolean;
  /** The caller may clear it while the sheet slides away. */
  order: PosOrder | null | undefined;
  onClose: () => void;
}

export function OrderDetailSheet({ visible, order, onClose }: Props) {
  const { t } = useTranslation();
  const [isPrinting, setPrinting] = useState(false);
  const notes = order ? notesOf(order) : '';
  const amounts = order ? amountsOf(order).map(({ text }) => text) : [];
  return (
    <BottomSheet
      open={visible && !!order}
      onClose={onClose}
      maxHeight={0.82}
      title={order ? orderMessengerTableLabel(order) || `Order ${orderMessengerDisplayId(order)}` : ''}
      subtitle={order ? summaryOf(order) : ''}
      footer={
        <View style={styles.buttons}>
          <Button
            label={t.orderPrintBill}
            leftIcon={<Icon name="print-outline" size={IconSize.sm} color={Colors.textInverse} />}
            loading={isPrinting}
            onPress={() => order && void printOrderBillWithFeedback(order, { onPrinting: setPrinting })}
            style={styles.button}
          />
          <Button label={t.orderDetailDone} variant="ghost" onPress={onClose} style={styles.button} />
        </View>
      }
    >
      <View>
        {order && <Head order={order} />}
        {notes !== '' && <Text style={styles.notes}>{notes}</Text>}
        {listOf<PosOrderItem>(order?.items).map((line, place) => (
          <Line key={line._id ?? place} line={line} />
        ))}
        {amounts.length > 0 && <Text style={styles.amounts}>{amounts.join(' · ')}</Text>}
      </View>
    </BottomSheet>
  );
}

/** Whether it is paid, when it is due, and where it goes. */
function Head({ order }: { order: PosOrder }) {
  const payment = paymentBadge(order);
  const appointment = appointmentOf(order).join(' · ');
  return (
    <View style={styles.head}>
      {payment && <Badge {...payment} />}
      {appointment !== '' && <Text style={styles.due}>{appointment}</Text>}
      {destinationOf(order).map(({ title, text }) => (
        <Text key={title} selectable style={[Type.bodyMd, { color: Colors.textPrimary }]}>
          {title} {text}
        </Text>
      ))}
    </View>
  );
}

const summaryOf = (order: PosOrder) =>
  [
    sourceLabel(order),
    formatAbsolute(order.createdAt, { includeTime: true, now: serverNow() }),
    formatWholeRupees(formatDecimal(order.totalAmount)),
  ].join(' · ');

function Line({ line }: { line: PosOrderItem }) {
  const { t } = useTranslation();
  const dish = isRecord(line.menuItem) ? line.menuItem : undefined;
  const quantity = formatDecimal(line.quantity ?? line.qty);
  const price = formatDecimal(line.price ?? dish?.price);
  const notes = textOf(line.notes);
  return (
    <View style={styles.line}>
      <View style={styles.texts}>
        <Text style={[Type.bodyMd, { color: Colors.textPrimary }]}>
          {(dish?.name || line.snapshotName || line.name || 'Item') + soldSize(dish?.name, line.snapshotName)}
        </Text>
        <Text style={[Type.label, { color: Colors.textSecondary }]}>
          {price > 0
            ? formatMsg(t.orderDetailLineQtyUnit, { qty: quantity, unit: formatIndianNumber(price) })
            : `×${quantity}`}
        </Text>
        {notes !== '' && <Text style={styles.lineNotes}>{notes}</Text>}
        {line.awaitingGuestQrAddonAccept && (
          // The line isn't part of the order's total yet.
          <Text style={[Type.caption, { color: Colors.badge.warning.text }]}>{t.orderQrPendingBadge}</Text>
        )}
      </View>
      <Text style={styles.total}>{formatWholeRupees(quantity * price)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: Space[3] },
  button: { flex: 1 },
  head: { alignItems: 'flex-start', gap: Space[1], paddingBottom: Space[2] },
  due: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  notes: { ...Type.bodyMd, fontWeight: FontWeight.bold, paddingBottom: Space[2], color: Colors.textPrimary },
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    paddingVertical: Space[2.5],
    borderBottomWidth: Layout.divider,
    borderColor: Colors.divider,
  },
  texts: { flex: 1 },
  lineNotes: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  amounts: { ...Type.label, paddingTop: Space[2.5], color: Colors.textSecondary, textAlign: 'right' },
  total: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
});
