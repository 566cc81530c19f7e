import { maybeAutoPrintOnlineOrderKot } from '@/domain/onlineOrders/kot';
import { isCustomerQrPendingAccept, waitsAtTable } from '@/domain/orders/rules/acceptance';
import {
  inferGlobalQrOrder,
  isOnlineCustomerChannelOrder,
  shouldPlayQrOrderVoice,
} from '@/domain/orders/rules/channels';
import {
  pickAddOnPendingFlag,
  pickCustomerTableQrFlag,
  pickSendToKitchen,
  statusOf,
} from '@/domain/orders/rules/fields';
import type { PosOrder } from '@/domain/orders/types';
import { buildQrKotDispatchKey, triggerImmediatePendingPrintJobs } from '@/domain/printing/tickets';
import {
  autoAcceptAllPendingGuestQrOrders,
  isAcceptedByItself,
  syncAcceptedGuestQrIntoDineInStore,
} from '@/domain/tables/guestQrAcceptance';
import { mayAcceptUnasked } from '@/domain/tables/qrSettings';
import { tableNumberFromOrder } from '@/domain/voice/kotVoiceMessage';
import { entityId } from '@/utils/ids';
import { isRecord } from '@/utils/serverValues';
import { handleOrderUpdated } from './changes';
import { firstTime } from './firstTime';
import { alertWaiters, callWaiters, callWaitersToAddition, tellGuestWaits, tellOnlineOrder } from './notices';
import { refreshOrdersSoon } from './refresh';
import { showNewOrder } from './shownOrders';

/* Several events tell of a new order: whichever comes first alerts staff. */

const isNewArrival = firstTime();
const isNewWait = firstTime();

export function handleOrderCreated(payload: unknown): void {
  const order = payload as PosOrder;
  if (!isRecord(payload) || !entityId(order)) {
    refreshOrdersSoon();
    return;
  }
  showNewOrder(order);

  const orderId = entityId(order);
  const isGlobal = inferGlobalQrOrder(order);
  if (statusOf(order) === 'confirmed') {
    const isFromTable = pickCustomerTableQrFlag(order) === true;
    if (isFromTable) void syncAcceptedGuestQrIntoDineInStore(order);
    if (isFromTable || (isGlobal && pickSendToKitchen(order) !== false)) {
      triggerImmediatePendingPrintJobs('orderCreated_confirmed_qr', { orderId });
    }
  }
  if (shouldPlayQrOrderVoice(order)) callWaiters(order);
  if (isGlobal) notifyOnlineOrderArrival(order);
  if (isCustomerQrPendingAccept(order)) void acceptIfAutomatic(order);
  else if (isOnlineCustomerChannelOrder(order)) void maybeAutoPrintOnlineOrderKot(order);
}

/** True when nobody has to be asked: the order, or what was added to it, is being accepted. */
async function acceptIfAutomatic(order: PosOrder): Promise<boolean> {
  if (!waitsAtTable(order) || !(await mayAcceptUnasked()) || !isAcceptedByItself(order)) return false;
  // Not awaited: an event brings the accepted order.
  void autoAcceptAllPendingGuestQrOrders([order]);
  return true;
}

function notifyOnlineOrderArrival(order: PosOrder): void {
  const orderId = entityId(order);
  if (!isNewArrival(orderId)) return;
  alertWaiters(orderId);
  callWaiters(order);
  tellOnlineOrder(order);
}

/** An order from the restaurant's own site or its code for everybody, bare or as {order}. */
export function handleGlobalQrOrderCreated(payload: unknown): void {
  const order = ((isRecord(payload) && payload.order) || payload) as PosOrder;
  handleOrderCreated(order);
  const orderId = entityId(order);
  if (!orderId) return;
  notifyOnlineOrderArrival(order);
  if (pickSendToKitchen(order) === false || ['cancelled', 'canceled'].includes(statusOf(order))) return;
  triggerImmediatePendingPrintJobs('globalQrOrderCreated', { orderId });
  void maybeAutoPrintOnlineOrderKot(order);
}

/** A guest's table order, or what was added to one, waits for staff. */
export function handleGuestTableQrAwaitingAcceptance(payload: unknown): void {
  handleOrderUpdated(payload);
  const order = payload as PosOrder;
  if (entityId(order) && !callToTable(order)) void acceptIfAutomatic(order);
}

/** False when staff have been called to it before. */
function callToTable(order: PosOrder): boolean {
  const isAddition = pickAddOnPendingFlag(order) === true;
  // An addition has the id of an order that was announced long ago. It goes by the key of its ticket, so that the ticket
  // isn't announced once more.
  const orderId = entityId(order);
  const key = isAddition ? buildQrKotDispatchKey(orderId, 'ADD', order.version) : orderId;
  if (!isNewWait(key)) return false;
  alertWaiters(key);
  if (isAddition) announceAddition(order, key);
  else callWaiters(order);
  void acceptIfAutomatic(order).then((accepts) => {
    if (!accepts) tellGuestWaits(key, order);
  });
  return true;
}

/** For a waiting order of which a list tells: the device may have missed the event. */
export function callToListedGuest(order: PosOrder): void {
  if (waitsAtTable(order)) callToTable(order);
  else notifyOnlineOrderArrival(order);
}

const announceAddition = (order: PosOrder, key: string) =>
  callWaitersToAddition({
    orderId: entityId(order),
    dispatchKey: key,
    tableName: tableNumberFromOrder(order),
    addOnItems: order.items?.filter((line) => line.awaitingGuestQrAddonAccept),
  });
