import type { PosOrder } from '@/domain/orders/types';
import { textOf } from '@/utils/serverValues';
import { isCustomerQrPendingAccept } from './acceptance';
import { isWithoutTable } from './channels';
import { createdByLooksUnassigned, statusOf } from './fields';
import { isOrderPaidOnServer } from './payment';

/* Orders that aren't ended with a table's bill: staff take the payment, and cancel them, on the order's own card. */

const hasEndedUnsold = (order: PosOrder) =>
  ['cancelled', 'canceled'].includes(statusOf(order)) ||
  ['CANCELLED', 'NO_SHOW'].includes(textOf(order.preOrderStatus).toUpperCase());

/** Also after the order was handed over. Not while it waits for an answer: staff may still reject it. */
export const canCollectPayment = (order: PosOrder): boolean =>
  textOf(order._id) !== '' &&
  isWithoutTable(order) &&
  !hasEndedUnsold(order) &&
  !isOrderPaidOnServer(order) &&
  !isCustomerQrPendingAccept(order);

/** Staff let the customer pay later. */
export const isOnCredit = (order: PosOrder): boolean =>
  canCollectPayment(order) && !createdByLooksUnassigned(order);

/** Also once it is packed: the customer may never come. Not before the server has it. */
export const canCallOff = (order: PosOrder): boolean => canCollectPayment(order) && !order.syncPending;
