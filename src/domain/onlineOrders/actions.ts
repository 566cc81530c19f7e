import type { OrderStatusOptions } from '@/domain/orders/api';
import { isCustomerQrPendingAccept } from '@/domain/orders/rules/acceptance';
import { isWithoutTable } from '@/domain/orders/rules/channels';
import { pickAddOnPendingFlag, statusOrPending } from '@/domain/orders/rules/fields';
import { getOnlineOrderStage, type OnlineOrderStage } from '@/domain/orders/rules/onlineOrders';
import { isOrderPaidOnServer } from '@/domain/orders/rules/payment';
import type { PosOrder } from '@/domain/orders/types';

/** What staff do with an order that a guest placed. */
export type OnlineOrderAction = 'accept' | 'reject' | 'start-cooking' | 'packed' | 'cancel';

export interface ActionOptions extends Omit<OrderStatusOptions, 'skipOfflineQueue'> {
  idempotencyKey: string;
}

/** Hours later the rejected food may be on the table: a "no" is said now or not at all. */
export const isKeptForLater = (action: OnlineOrderAction) => action !== 'reject' && action !== 'cancel';

export interface NextAction {
  label: string;
  action: Exclude<OnlineOrderAction, 'cancel'>;
  tone: 'primary' | 'danger';
}

const REJECT: NextAction = { label: 'Reject', action: 'reject', tone: 'danger' };
const ANSWERS: readonly NextAction[] = [{ label: 'Accept', action: 'accept', tone: 'primary' }, REJECT];

const NEXT: Record<OnlineOrderStage, readonly NextAction[]> = {
  pending: ANSWERS,
  new: [{ label: 'Start Cooking', action: 'start-cooking', tone: 'primary' }],
  cooking: [{ label: 'Packed', action: 'packed', tone: 'primary' }],
  packed: [],
  cancelled: [],
};

/** Until it is packed, an order may be called off. At a table that is done by freeing it. */
export function nextActions(order: PosOrder): readonly NextAction[] {
  if (isCustomerQrPendingAccept(order)) return ANSWERS;
  const next = NEXT[getOnlineOrderStage(order)];
  return next.length > 0 && isWithoutTable(order) ? [...next, REJECT] : next;
}

/** The order itself runs; only what its guest wants to add waits for staff. */
export const isOnlyAdditionWaiting = (order: PosOrder): boolean =>
  pickAddOnPendingFlag(order) === true &&
  statusOrPending(order) !== 'pending' &&
  isCustomerQrPendingAccept(order);

const AFTER: Record<OnlineOrderAction, Partial<PosOrder>> = {
  accept: { status: 'confirmed', fulfillmentStage: 'accepted', sendToKitchen: true },
  'start-cooking': { status: 'preparing', fulfillmentStage: 'cooking' },
  packed: { status: 'completed', fulfillmentStage: 'packed' },
  reject: { status: 'cancelled', fulfillmentStage: 'cancelled' },
  cancel: { status: 'cancelled', fulfillmentStage: 'cancelled' },
};

/** The order as it is after the action, for as long as the server hasn't told. */
export function patchOrderAfterAction(order: PosOrder, action: OnlineOrderAction): PosOrder {
  // Its guests still sit there and have to pay.
  if (action === 'packed' && !isWithoutTable(order) && !isOrderPaidOnServer(order)) {
    return { ...order, ...AFTER.packed, status: 'served' };
  }
  if (!isOnlyAdditionWaiting(order) || !(action === 'accept' || action === 'reject')) {
    return { ...order, ...AFTER[action] };
  }
  const items = order.items?.flatMap(({ awaitingGuestQrAddonAccept, ...line }) =>
    awaitingGuestQrAddonAccept && action === 'reject' ? [] : [line],
  );
  return { ...order, items, guestQrAddOnPending: false };
}
