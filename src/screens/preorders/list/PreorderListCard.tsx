/*
 * Adds a panel to the common order card when a pre-order has a next step or has something waiting
 * to be sent. PreorderListCard decides whether the panel is needed, and NextStep chooses between
 * hints and the button that completes the order. The order and its waiting steps come in as props,
 * while the write that is running is read through a hook. The card is memoized, so it is drawn
 * anew when a prop changes its identity.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon, type IconName } from '@/components/Icon';
import { useSteadyTaps } from '@/components/SteadyTaps';
import { isOrderPaidOnServer } from '@/domain/orders/rules/payment';
import type { PosOrder } from '@/domain/orders/types';
import type { WaitingSteps } from '@/domain/orders/waitingWrites';
import { isPreorderClosed, isPreorderDelivery } from '@/domain/preorders/placedPreOrders';
import { useTranslation } from '@/i18n';
import { OrderCard, type OrderSheet } from '@/screens/orders/card/OrderCard';
import { useRunningWrite } from '@/screens/orders/steps/useOrderWrites';
import { Box, Colors, FontWeight, IconSize, Space, Type } from '@/theme';
import { textOf } from '@/utils/serverValues';

interface Props {
  order: PosOrder;
  /** Steps that staff have taken and that wait for the network. */
  waiting: WaitingSteps | undefined;
  onOpen: (order: PosOrder, sheet: OrderSheet) => void;
  onComplete: (order: PosOrder) => void;
}

/** A placed pre-order. Once it is paid, the button that is left hands it over. */
export const PreorderListCard = memo(function PreorderListCard({
  order,
  waiting,
  onOpen,
  onComplete,
}: Props) {
  const { t } = useTranslation();
  // Picks the text of the note: a queued payment has its own, and any other waiting step gets the
  // general one.
  const isPaymentWaiting = waiting?.has('mark-paid');
  const isClosed = isPreorderClosed(order);
  // An unpaid pre-order that isn't a delivery has nothing to add here. An unpaid delivery does,
  // because NextStep shows a hint for it.
  const hasMore = !isClosed && (isOrderPaidOnServer(order) || isPreorderDelivery(order));
  // Either sign is enough: steps queued for this order, or the mark on the order itself.
  const isWaiting = waiting !== undefined || order.syncPending === true;
  // Leaves out the children altogether, so that the card gets no empty panel.
  if (!hasMore && !isWaiting) return <OrderCard order={order} onOpen={onOpen} />;
  return (
    <OrderCard order={order} onOpen={onOpen}>
      <View style={styles.panel}>
        {isWaiting && (
          <Note
            icon="cloud-offline-outline"
            text={
              isPaymentWaiting
                ? `${t.preordersPaymentQueued} · ${t.preordersPaymentQueuedSub}`
                : t.writeQueued
            }
          />
        )}
        {hasMore && <NextStep order={order} onComplete={onComplete} />}
      </View>
    </OrderCard>
  );
});

/**
 * A paid order that isn't a delivery gets the button. A delivery never does: it shows its hint,
 * and once paid a second note below that.
 */
function NextStep({ order, onComplete }: Pick<Props, 'order' | 'onComplete'>) {
  const { t } = useTranslation();
  // Any running write for the order disables the button, but only a completion shows as loading.
  const running = useRunningWrite(order);
  const isPaid = isOrderPaidOnServer(order);
  const isDelivery = isPreorderDelivery(order);
  // The guard is given the paid state and the id, the values that decide whether there is a button
  // and for which order.
  const steady = useSteadyTaps(String(isPaid), textOf(order._id));
  // Without an id there is no button, and neither is there one while the order itself is marked as
  // pending.
  const hasId = textOf(order._id) !== '';
  return (
    <>
      {isDelivery && <Note icon="bicycle-outline" text={t.preordersDeliveryHint} />}
      {hasId && isPaid && !isDelivery && !order.syncPending && (
        <Button
          variant="secondary"
          label={t.preordersCompleteAction}
          leftIcon={<Icon name="checkmark-circle-outline" size={IconSize.sm} color={Colors.primary} />}
          loading={running === 'completion'}
          disabled={!!running}
          onPress={steady(() => onComplete(order))}
        />
      )}
      {isPaid && isDelivery && <Note icon="checkmark-circle-outline" text={t.preordersPaidDeliveryNote} />}
    </>
  );
}

function Note({ icon, text }: { icon: IconName; text: string }) {
  return (
    <View style={styles.note}>
      <Icon name={icon} size={IconSize.sm} color={Colors.primary} />
      <Text style={styles.noteText}>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { gap: Space[2] },
  note: {
    ...Box.md,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[2],
    paddingVertical: Space[2],
    paddingHorizontal: Space[3],
  },
  noteText: { ...Type.label, flex: 1, fontWeight: FontWeight.regular, color: Colors.textMutedStrong },
});
