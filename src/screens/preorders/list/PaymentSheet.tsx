/*
 * Asks how a pre-order is paid and reports the order with the chosen method. PaymentSheet turns an
 * order that may be undefined into a sheet through SheetFor, and Payment draws it and holds the
 * method. The payment itself is left to onConfirm.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { PaymentSelector } from '@/components/PaymentSelector';
import { SheetFor, type SheetState } from '@/components/SheetFor';
import { useSteadyTaps } from '@/components/SteadyTaps';
import type { CheckoutPaymentMethod } from '@/domain/checkout/types';
import type { PosOrder } from '@/domain/orders/types';
import { fulfillmentTypeLabel } from '@/domain/preorders/fulfillment';
import { useTranslation } from '@/i18n';
import { Space } from '@/theme';
import { formatRupees } from '@/utils/money';
import { formatDecimal } from '@/utils/serverValues';

interface Props {
  /** Whose payment is taken; undefined closes the sheet. */
  order: PosOrder | undefined;
  onClose: () => void;
  onConfirm: (order: PosOrder, method: CheckoutPaymentMethod) => void;
}

/**
 * Payment gets the order from SheetFor, not from the props, so it can count on having one.
 */
export const PaymentSheet = ({ order, ...rest }: Props) => (
  <SheetFor subject={order}>{(asked, sheet) => <Payment {...rest} {...sheet} order={asked} />}</SheetFor>
);

function Payment({ order, onClose, onConfirm, ...sheet }: Props & SheetState & { order: PosOrder }) {
  const { t } = useTranslation();
  // Cash is chosen from the start. The selector can also report 'pay_later', which takes no
  // payment now, so confirming is disabled for it.
  const [method, setMethod] = useState<CheckoutPaymentMethod>('cash');
  // The guard is given the total as text and wraps the confirm button only; Cancel works without
  // it.
  const steady = useSteadyTaps(String(order.totalAmount));
  const type = fulfillmentTypeLabel(order.preOrderFulfillmentType);
  return (
    <BottomSheet
      centred
      {...sheet}
      onClose={onClose}
      title={t.preordersCollectPayment}
      subtitle={`${type} · ${formatRupees(formatDecimal(order.totalAmount))}`}
      footer={
        <View style={styles.buttons}>
          <Button variant="ghost" label={t.cancel} onPress={onClose} style={styles.button} />
          <Button
            label={t.preordersConfirmPayment}
            disabled={method === 'pay_later'}
            onPress={steady(() => {
              // Closing first may clear the order in the caller. The handler still holds its own
              // order and method, so onConfirm gets both.
              onClose();
              onConfirm(order, method);
            })}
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
