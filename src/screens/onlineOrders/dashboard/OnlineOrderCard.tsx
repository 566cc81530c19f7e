/*
 * Draws one online order as a card: its badges and amount, its guest, what the guest asks for, the
 * buttons for the next step, and the print buttons. The order comes in from the list and is only
 * read here. Opening details or payment goes up through `onOpen`, and marking through
 * `onToggleSelect`, while `StageActions` and `Papers` start their own work. The sole state is in
 * `Papers`, for the print that is running. Values from the server pass through helpers such as
 * `textOf` and `listOf`, so that an absent one leaves out a line or shows a default.
 */
import { memo, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Badge } from '@/components/Badge';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { isOnlyAdditionWaiting, nextActions } from '@/domain/onlineOrders/actions';
import { printOnlineOrderKotWithFeedback } from '@/domain/onlineOrders/kot';
import { orderMessengerDisplayId } from '@/domain/orders/orderMessenger';
import { countOfItems } from '@/domain/orders/rules/cartLines';
import { pendingCustomerOrderRequest } from '@/domain/orders/rules/changeRequests';
import { notesOf } from '@/domain/orders/rules/notes';
import type { PosOrder } from '@/domain/orders/types';
import { printOrderBillWithFeedback } from '@/domain/printing/orderBill';
import { formatMsg, useTranslation } from '@/i18n';
import type { OrderSheet } from '@/screens/orders/card/OrderCard';
import { appointmentOf, linesOf, paymentBadge } from '@/screens/orders/card/orderFace';
import { UnpaidSteps } from '@/screens/orders/steps/UnpaidSteps';
import { Box, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';
import { formatWholeRupees } from '@/utils/money';
import { listOf, membersOf, textOf } from '@/utils/serverValues';
import { CustomerRequest } from './CustomerRequest';
import { channelLabel, statusBadge } from './orderFace';
import { StageActions } from './StageActions';
import { TimeAgo } from './TimeAgo';

interface Props {
  order: PosOrder;
  /** From `useOrderSheets`. */
  onOpen: (order: PosOrder, sheet: OrderSheet) => void;
  /** Selected for a change of several orders. */
  selected: boolean;
  /** Given while orders are being selected. */
  onToggleSelect?: (order: PosOrder) => void;
}

/**
 * `memo` compares the props by identity, so a changed order has to arrive as a new object. One
 * that was changed in place would leave the old card on screen.
 */
export const OnlineOrderCard = memo(function OnlineOrderCard(props: Props) {
  const { order, onOpen, selected, onToggleSelect } = props;
  const request = pendingCustomerOrderRequest(order);
  // `useSelection` keeps its marks when selecting is switched off. `selected` alone can therefore
  // still be true, and the border must also wait for `onToggleSelect`.
  const isMarked = selected && !!onToggleSelect;
  // The action buttons stand beside the pressable texts, not inside them, so a press on one
  // doesn't open the details too. `canReject` is read from the same `nextActions` that
  // `StageActions` draws, which keeps both in agreement about rejecting.
  return (
    <View style={[styles.card, isMarked && { borderColor: Colors.primary }]}>
      <View style={styles.head}>
        {onToggleSelect && <Marker order={order} isMarked={selected} onPress={() => onToggleSelect(order)} />}
        <Pressable accessibilityRole="button" onPress={() => onOpen(order, 'details')} style={styles.texts}>
          <Title order={order} />
          <Guest order={order} />
        </Pressable>
      </View>
      {request && <CustomerRequest order={order} request={request} />}
      <StageActions order={order} />
      <UnpaidSteps
        order={order}
        onPay={() => onOpen(order, 'payment')}
        canReject={nextActions(order).some(({ action }) => action === 'reject')}
      />
      <Papers order={order} />
    </View>
  );
});

/**
 * Holds no state: a press goes up to the selection, and the new mark comes back as `isMarked`. The
 * label names the order, since a screen reader would otherwise read the same checkbox on each
 * card.
 */
function Marker({ order, isMarked, onPress }: { order: PosOrder; isMarked: boolean; onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={formatMsg(t.onlineOrderSelected, { order: orderMessengerDisplayId(order) })}
      aria-checked={isMarked}
      hitSlop={Space[2]}
      onPress={onPress}
      style={styles.marker}
    >
      <Icon
        name={isMarked ? 'checkbox' : 'square-outline'}
        size={IconSize.md}
        color={isMarked ? Colors.primary : Colors.textSecondary}
      />
    </Pressable>
  );
}

/**
 * The badges take the free width and wrap, so the amount keeps its place on the right however many
 * there are. A total that is missing or not a number becomes NaN, and `|| 0` shows it as zero.
 */
function Title({ order }: { order: PosOrder }) {
  const { label, variant } = statusBadge(order);
  const payment = paymentBadge(order);
  // Read as unknown, so the value has to go through `textOf` before it can serve as a label.
  const { orderPriority } = order as { orderPriority?: unknown };
  // An empty text counts as NORMAL and gets no badge. Another word, say HIGH, is shown as it is in
  // a warning badge.
  const priority = textOf(orderPriority) || 'NORMAL';
  return (
    <View style={styles.title}>
      <View style={styles.badges}>
        <Text style={styles.number}>{orderMessengerDisplayId(order)}</Text>
        <Badge variant="info" label={channelLabel(order)} />
        <Badge variant={variant} label={label} />
        {payment && <Badge {...payment} />}
        {priority !== 'NORMAL' && <Badge variant="warning" label={priority} />}
      </View>
      <Text style={styles.number}>{formatWholeRupees(Number(order.totalAmount) || 0)}</Text>
    </View>
  );
}

function Guest({ order }: { order: PosOrder }) {
  const { t } = useTranslation();
  const { customerPhone, createdAt, table, items } = order;
  // Drawn below without a line limit, unlike the name, so that an allergy on the last line is not
  // cut off.
  const notes = notesOf(order);
  // A table called 5 is shown as T5. T5, t5 or Terrace stays as it is, because only the first
  // letter is tested, in either case.
  const tableNumber = textOf(membersOf(table).tableNumber);
  const appointment = appointmentOf(order).join(' · ');
  // Dishes are named only when the addition is all that waits; otherwise the list is empty and the
  // warning is left out. A line of two with a note reads "2 × Kheer (no cashew)". `notes` must be
  // a text: an empty one drops the brackets, but undefined would be printed as a word.
  const added = isOnlyAdditionWaiting(order)
    ? linesOf(order).filter(({ waitsForStaff }) => waitsForStaff)
    : [];
  // Texts are tested with `!== ''` or a ternary. `text && <Text>` would leave an empty string
  // outside a `Text`, which React Native may refuse.
  return (
    <>
      <Text numberOfLines={1} style={[Type.bodyMd, { color: Colors.textPrimary }]}>
        {textOf(order.customerName) || 'Guest'}
      </Text>
      {appointment !== '' && <Text style={[styles.table, { color: Colors.textPrimary }]}>{appointment}</Text>}
      {customerPhone ? (
        <Text style={[Type.label, { color: Colors.textSecondary }]}>{customerPhone}</Text>
      ) : null}
      <View style={styles.line}>
        <Text style={styles.meta}>
          {countOfItems(listOf(items).length)} · <TimeAgo time={createdAt} />
        </Text>
        {tableNumber ? (
          <Text style={[styles.table, { color: Colors.textMutedStrong }]}>
            {/^t/i.test(tableNumber) ? tableNumber : `T${tableNumber}`}
          </Text>
        ) : null}
      </View>
      {notes !== '' && <Text style={[Type.label, { color: Colors.textMutedStrong }]}>{notes}</Text>}
      {added.length > 0 && (
        <Text style={[styles.table, { color: Colors.badge.warning.text }]}>
          {t.onlineAdditionWaits}{' '}
          {added
            .map(({ quantity, name, notes }) => `${quantity} × ${name}${notes && ` (${notes})`}`)
            .join(', ')}
        </Text>
      )}
    </>
  );
}

/**
 * Each print reports its start and end through `onPrinting`. There are two flags so that the
 * spinner shows on the button that was pressed while the other one is blocked. They belong to this
 * card, so other cards can still print.
 */
function Papers({ order }: { order: PosOrder }) {
  const [isKot, setKot] = useState(false);
  const [isBill, setBill] = useState(false);
  return (
    <View style={styles.buttons}>
      <Button
        size="sm"
        variant="ghost"
        label="Print KOT"
        leftIcon={<Icon name="restaurant-outline" size={IconSize.xs} color={Colors.textPrimary} />}
        loading={isKot}
        disabled={isBill}
        onPress={() => void printOnlineOrderKotWithFeedback(order, { onPrinting: setKot })}
        style={styles.button}
      />
      <Button
        size="sm"
        variant="ghost"
        label="Print Bill"
        leftIcon={<Icon name="receipt-outline" size={IconSize.xs} color={Colors.textPrimary} />}
        loading={isBill}
        disabled={isKot}
        onPress={() => void printOrderBillWithFeedback(order, { onPrinting: setBill })}
        style={styles.button}
      />
    </View>
  );
}

/**
 * `flexGrow` on both card and head gives spare height to the head, so a card stretched beyond its
 * content keeps its buttons at the bottom edge.
 */
const styles = StyleSheet.create({
  card: { ...Box.lg, flexGrow: 1, gap: Space[3], padding: Layout.cardPadding },
  head: { flexDirection: 'row', gap: Space[3], flexGrow: 1 },
  marker: { alignSelf: 'flex-start' },
  texts: { flex: 1, gap: Space[0.5] },
  title: { flexDirection: 'row', alignItems: 'flex-start', gap: Space[2], marginBottom: Space[1] },
  badges: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: Space[1.5] },
  number: { ...Type.bodyLg, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  line: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  meta: { ...Type.label, flex: 1, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  table: { ...Type.label, fontWeight: FontWeight.bold },
  buttons: { flexDirection: 'row', gap: Space[2] },
  button: { flex: 1 },
});
