/*
 * Shows the button that starts the payment of an order, as long as canCollectPayment allows it. A
 * tap only calls onPress. The write itself runs elsewhere and is read back by the order's id: a
 * payment shows as loading, and a write of another kind disables the button too.
 */
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { useSteadyTaps } from '@/components/SteadyTaps';
import { canCollectPayment } from '@/domain/orders/rules/withoutTable';
import type { PosOrder } from '@/domain/orders/types';
import { useTranslation } from '@/i18n';
import { IconSize, useThemeColors } from '@/theme';
import { entityId } from '@/utils/ids';
import { useRunningWrite } from './useOrderWrites';

/** For an order that no table's bill ends. */
export function CollectPayment({ order, onPress }: { order: PosOrder; onPress: () => void }) {
  const { t } = useTranslation();
  const { textInverse } = useThemeColors();
  const running = useRunningWrite(order);
  const isOffered = canCollectPayment(order);
  const steady = useSteadyTaps(String(isOffered), entityId(order));
  // Must stay below the hooks: React needs the same hooks in each render, also when the offer
  // ends.
  if (!isOffered) return null;
  return (
    <Button
      label={t.preordersCollectPayment}
      leftIcon={<Icon name="cash-outline" size={IconSize.sm} color={textInverse} />}
      loading={running === 'payment'}
      disabled={!!running}
      onPress={steady(onPress)}
    />
  );
}
