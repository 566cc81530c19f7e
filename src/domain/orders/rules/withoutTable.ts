import type { PosOrder } from '@/domain/orders/types';
import { textOf } from '@/utils/serverValues';
import { isCustomerQrPendingAccept } from './acceptance';
import { isWithoutTable } from './channels';
import { createdByLooksUnassigned, statusOf } from './fields';
import { isOrderPaidOnServer } from './payment';

/* Orders that no table ends: staff take their money, and call them off, on their cards. */

const hasEndedUnsold = (order: PosOrder) =>
  ['cancelled', 'canceled'].includes(statusOf(order)) ||
  ['CANCELLED', 'NO_SHOW'].includes(textOf(order.preOrderStatus).toUpperCase());

/** Also once it was handed over. An order that waits for an answer may still be refused. */
export const canCollectPayment = (order: PosOrder): boolean =>
  textOf(order._id) !== '' &&
  isWithoutTable(order) &&
  !hasEndedUnsold(order) &&
  !isOrderPaidOnServer(order) &&
  !isCustomerQrPendingAccept(order);

/** Taken down by staff for somebody who doesn't come after all. */
export const canCallOff = (order: PosOrder): boolean =>
  canCollectPayment(order) && !createdByLooksUnassigned(order) && statusOf(order) !== 'completed';
