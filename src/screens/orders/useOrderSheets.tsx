import { type ReactNode, useState } from 'react';
import { orderMessengerCustomerName, orderMessengerSubtitle } from '@/domain/orders/orderMessenger';
import { isSameOrder } from '@/domain/orders/rules/fields';
import type { PosOrder } from '@/domain/orders/types';
import { entityId } from '@/utils/ids';
import type { OrderSheet } from './card/OrderCard';
import { OrderChatSheet } from './OrderChatSheet';
import { OrderDetailSheet } from './OrderDetailSheet';
import { PaymentSheet } from './steps/PaymentSheet';
import { useOrderWrites } from './steps/useOrderWrites';

interface OrderSheets {
  /** Give it to each card as `onOpen`. */
  openOrder: (order: PosOrder, sheet: OrderSheet) => void;
  /** Draw them once, beside the list. */
  sheets: ReactNode;
}

/**
 * The sheets that open from the cards of a list. They are drawn outside the cards: if another device ends the order,
 * its card goes, but the sheet stays open and shows the order as it was last.
 */
export function useOrderSheets(orders: readonly PosOrder[]): OrderSheets {
  const [opened, setOpened] = useState<{ order: PosOrder; sheet: OrderSheet }>();
  const listed = opened && orders.find((order) => isSameOrder(order, opened.order));
  if (opened && listed && listed !== opened.order) setOpened({ ...opened, order: listed });

  const order = opened?.order;
  const close = () => setOpened(undefined);
  const { collect } = useOrderWrites();
  return {
    openOrder: (next, sheet) => setOpened({ order: next, sheet }),
    sheets: (
      <>
        <OrderDetailSheet visible={opened?.sheet === 'details'} order={order} onClose={close} />
        <PaymentSheet
          order={opened?.sheet === 'payment' ? order : undefined}
          onClose={close}
          onConfirm={collect}
        />
        <OrderChatSheet
          visible={opened?.sheet === 'chat'}
          orderId={entityId(order)}
          title={order ? orderMessengerSubtitle(order) : ''}
          customerName={order && orderMessengerCustomerName(order)}
          onClose={close}
        />
      </>
    ),
  };
}
