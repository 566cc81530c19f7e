import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { PaymentSelector } from '@/components/PaymentSelector';
import type { CheckoutPaymentMethod } from '@/domain/checkout/types';
import type { PosOrder } from '@/domain/orders/types';
import { fulfillmentTypeLabel } from '@/domain/preorders/fulfillment';
import { useTranslation } from '@/i18n';
import { Space } from '@/theme';
import { formatWholeRupees } from '@/utils/money';
import { formatDecimal } from '@/utils/serverValues';

interface Props {
  /** Whose payment is taken; undefined closes the sheet. */
  order: PosOrder | undefined;
  onClose: () => void;
  onConfirm: (order: PosOrder, method: CheckoutPaymentMethod) => void;
}

export function PaymentSheet({ order, onClose, onConfirm }: Props) {
  const { t } = useTranslation();
  const [method, setMethod] = useState<CheckoutPaymentMethod>('cash');
  const [shownFor, setShownFor] = useState<PosOrder>();
  if (order !== shownFor) {
    setShownFor(order);
    if (order) setMethod('cash');
  }
  const type = fulfillmentTypeLabel(order?.preOrderFulfillmentType);
  return (
    <BottomSheet
      centred
      open={!!order}
      onClose={onClose}
      title={t.preordersCollectPayment}
      subtitle={`${type} · ${formatWholeRupees(formatDecimal(order?.totalAmount))}`}
      footer={
        <View style={styles.buttons}>
          <Button variant="ghost" label={t.cancel} onPress={onClose} style={styles.button} />
          <Button
            label={t.preordersConfirmPayment}
            disabled={method === 'pay_later'}
            onPress={() => {
              if (!order) return;
              onClose();
              onConfirm(order, method);
            }}
            style={styles.button}
          />
        </View>
      }
    >
      <PaymentSelector selected={method} onSelect={setMethod} />
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: Space[2] },
  button: { flex: 1 },
});
