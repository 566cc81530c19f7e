import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon, type IconName } from '@/components/Icon';
import { isOrderPaidOnServer } from '@/domain/orders/rules/payment';
import type { PosOrder } from '@/domain/orders/types';
import { isPreorderClosed, isPreorderDelivery } from '@/domain/preorders/placedPreOrders';
import type { WaitingSteps } from '@/domain/preorders/waitingWrites';
import { useTranslation } from '@/i18n';
import { OrderCard, type OrderSheet } from '@/screens/orders/card/OrderCard';
import { BorderRadius, FontWeight, IconSize, Layout, Space, Type, useThemeColors } from '@/theme';
import { textOf } from '@/utils/serverValues';
import type { PreOrderWrite } from './usePreOrderWrites';

interface Props {
  order: PosOrder;
  /** What is on its way to the server. */
  running: PreOrderWrite | undefined;
  /** What was done with it and waits for the network. */
  waiting: WaitingSteps | undefined;
  onOpen: (order: PosOrder, sheet: OrderSheet) => void;
  onCollect: (order: PosOrder) => void;
  onComplete: (order: PosOrder) => void;
}

/** A placed pre-order, and what is left to do for it: to be paid, then to be handed over. */
export const PreorderListCard = memo(function PreorderListCard({ order, waiting, onOpen, ...next }: Props) {
  const { t } = useTranslation();
  const isPaymentWaiting = waiting?.has('mark-paid');
  return (
    <View style={styles.card}>
      <OrderCard order={order} onOpen={onOpen} />
      <View style={styles.panel}>
        {waiting && (
          <Note
            icon="cloud-offline-outline"
            text={
              isPaymentWaiting
                ? `${t.preordersPaymentQueued} · ${t.preordersPaymentQueuedSub}`
                : t.writeQueued
            }
          />
        )}
        {!isPreorderClosed(order) && <NextStep order={order} {...next} />}
      </View>
    </View>
  );
});

function NextStep({ order, running, onCollect, onComplete }: Omit<Props, 'waiting' | 'onOpen'>) {
  const { t } = useTranslation();
  const { textInverse, primary } = useThemeColors();
  const isPaid = isOrderPaidOnServer(order);
  const isDelivery = isPreorderDelivery(order);
  const hasId = textOf(order._id) !== '';
  return (
    <>
      {isDelivery && <Note icon="bicycle-outline" text={t.preordersDeliveryHint} />}
      {hasId && !isPaid && (
        <Button
          label={t.preordersCollectPayment}
          leftIcon={<Icon name="cash-outline" size={IconSize.sm} color={textInverse} />}
          loading={running === 'payment'}
          disabled={!!running}
          onPress={() => onCollect(order)}
          style={styles.button}
        />
      )}
      {hasId && isPaid && !isDelivery && (
        <Button
          variant="secondary"
          label={t.preordersCompleteAction}
          leftIcon={<Icon name="checkmark-circle-outline" size={IconSize.sm} color={primary} />}
          loading={running === 'completion'}
          disabled={!!running}
          onPress={() => onComplete(order)}
          style={styles.button}
        />
      )}
      {isPaid && isDelivery && <Note icon="checkmark-circle-outline" text={t.preordersPaidDeliveryNote} />}
    </>
  );
}

function Note({ icon, text }: { icon: IconName; text: string }) {
  const colors = useThemeColors();
  return (
    <View style={[styles.note, { backgroundColor: colors.surface, borderColor: colors.border }]}>
      <Icon name={icon} size={IconSize.sm} color={colors.primary} />
      <Text style={[styles.noteText, { color: colors.textMutedStrong }]}>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  // Its buttons stand nearer to it than the next card.
  card: { gap: Space[2], marginBottom: Space[2] },
  // Below one another on a phone, in one line on a tablet.
  panel: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', gap: Space[2] },
  button: { flexGrow: 1, flexBasis: 260, maxWidth: 480 },
  note: {
    flexDirection: 'row',
    flexGrow: 1,
    flexBasis: 260,
    alignItems: 'center',
    gap: Space[2],
    paddingVertical: Space[2],
    paddingHorizontal: Space[3],
    borderWidth: Layout.divider,
    borderRadius: BorderRadius.md,
  },
  noteText: { ...Type.label, flex: 1, fontWeight: FontWeight.regular },
});
