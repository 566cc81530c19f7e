/*
 * Asks staff how an order is paid and passes the order with the chosen method to onConfirm; it
 * sends nothing itself. SheetFor gets the order and isSameOrder, which tells it whether a new
 * object is still the same order. That way the method held in Payment outlives an update, such as
 * a waiting sale that gets its id from the server.
 */
import { useState } from 'react';
import { BottomSheet } from '@/components/BottomSheet';
import { DialogButtons } from '@/components/DialogButtons';
import { PaymentSelector } from '@/components/PaymentSelector';
import { SheetFor, type SheetState } from '@/components/SheetFor';
import { useSteadyTaps } from '@/components/SteadyTaps';
import type { CheckoutPaymentMethod } from '@/domain/checkout/types';
import { orderMessengerCustomerName, orderMessengerDisplayId } from '@/domain/orders/orderMessenger';
import { isPreOrder, isSameOrder } from '@/domain/orders/rules/fields';
import type { PosOrder } from '@/domain/orders/types';
import { fulfillmentTypeLabel } from '@/domain/preorders/fulfillment';
import { useTranslation } from '@/i18n';
import { formatRupees } from '@/utils/money';
import { formatDecimal } from '@/utils/serverValues';

interface Props {
  /** The order to be paid; undefined closes the sheet. */
  order: PosOrder | undefined;
  onClose: () => void;
  onConfirm: (order: PosOrder, method: CheckoutPaymentMethod) => void;
}

export const PaymentSheet = ({ order, ...rest }: Props) => (
  <SheetFor subject={order} isSame={isSameOrder}>
    {(asked, sheet) => <Payment {...rest} {...sheet} order={asked} />}
  </SheetFor>
);

function Payment({ order, onClose, onConfirm, ...sheet }: Props & SheetState & { order: PosOrder }) {
  const { t } = useTranslation();
  // Cash is preset, so the sheet can be confirmed at once. Choosing "pay_later" disables the
  // button, as no money would be taken.
  const [method, setMethod] = useState<CheckoutPaymentMethod>('cash');
  const steady = useSteadyTaps(String(order.totalAmount));
  // A pre-order is named by how the guest gets it, other orders by their display id. An empty part
  // drops out of the subtitle together with its dot.
  const kind = isPreOrder(order)
    ? fulfillmentTypeLabel(order.preOrderFulfillmentType)
    : orderMessengerDisplayId(order);
  const name = orderMessengerCustomerName(order);
  return (
    <BottomSheet
      centred
      {...sheet}
      onClose={onClose}
      title={t.preordersCollectPayment}
      subtitle={[kind, name, formatRupees(formatDecimal(order.totalAmount))].filter(Boolean).join(' · ')}
      footer={
        <DialogButtons
          label={t.preordersConfirmPayment}
          cancel={t.cancel}
          disabled={method === 'pay_later'}
          onCancel={onClose}
          onSubmit={steady(() => {
            // Closes without waiting for the payment, so its result has to be told outside this
            // sheet.
            onClose();
            onConfirm(order, method);
          })}
        />
      }
    >
      <PaymentSelector selected={method} onSelect={setMethod} />
    </BottomSheet>
  );
}
