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

interface Props {
  order: PosOrder;
  onPay: () => void;
  /** Another button beside these cancels the order. */
  canReject?: boolean;
}

/** Buttons to take the payment or cancel the order. Orders at tables don't have them: they end with the table's bill. */
export const UnpaidSteps = (props: Props) => (canCollectPayment(props.order) ? <Steps {...props} /> : null);

function Steps({ order, onPay, canReject = false }: Props) {
  const { t } = useTranslation();
  const running = useRunningWrite(order);
  const callsOff = !canReject && canCallOff(order);
  // The order's other buttons go once it is packed, and these come to their place.
  const steady = useSteadyTaps(`unpaid ${callsOff}`, entityId(order));
  return (
    <View style={styles.buttons}>
      {callsOff && (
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
  // Less padding than usual: both labels then keep to one line on a phone.
  callOff: { flexGrow: 2, flexShrink: 1, paddingHorizontal: Space[2] },
  pay: { flexGrow: 3, flexShrink: 1, paddingHorizontal: Space[2] },
});
