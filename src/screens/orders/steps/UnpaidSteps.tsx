import { StyleSheet, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { useSteadyTaps } from '@/components/SteadyTaps';
import { canCallOff, canCollectPayment } from '@/domain/orders/rules/withoutTable';
import type { PosOrder } from '@/domain/orders/types';
import { useTranslation } from '@/i18n';
import { Colors, IconSize, Space } from '@/theme';
import { entityId } from '@/utils/ids';
import { callOffOrder, useRunningWrite } from './useOrderWrites';

/** Buttons to take the payment or cancel the order. Orders at tables don't have them: they end with the table's bill. */
export function UnpaidSteps({ order, onPay }: { order: PosOrder; onPay: () => void }) {
  const isOffered = canCollectPayment(order);
  return isOffered ? <Steps order={order} onPay={onPay} /> : null;
}

function Steps({ order, onPay }: { order: PosOrder; onPay: () => void }) {
  const { t } = useTranslation();
  const running = useRunningWrite(order);
  const steady = useSteadyTaps('unpaid', entityId(order));
  return (
    <View style={styles.buttons}>
      {canCallOff(order) && (
        <Button
          variant="ghost"
          label={t.orderCallOff}
          loading={running === 'cancellation'}
          disabled={!!running}
          onPress={steady(() => void callOffOrder(order))}
          style={styles.callOff}
        />
      )}
      <Button
        label={t.preordersCollectPayment}
        leftIcon={<Icon name="cash-outline" size={IconSize.sm} color={Colors.textInverse} />}
        loading={running === 'payment'}
        disabled={!!running}
        onPress={steady(onPay)}
        style={styles.pay}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: Space[2] },
  callOff: { flex: 2 },
  pay: { flex: 3 },
});
