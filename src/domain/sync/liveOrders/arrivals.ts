import { maybeAutoPrintOnlineOrderKot } from '@/domain/onlineOrders/kot';
import { getMergedOrdersFromQueryCache } from '@/domain/orders/cachedOrderCounts';
import { isOlderCopy } from '@/domain/orders/cachedOrders';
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
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { entityId } from '@/utils/ids';
import { pause } from '@/utils/pause';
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

/** True when nobody has to be asked, and the server has accepted the order, or what was added to it. */
async function acceptIfAutomatic(order: PosOrder): Promise<boolean> {
  if (!waitsAtTable(order) || !(await mayAcceptUnasked()) || !isAcceptedByItself(order)) return false;
  await autoAcceptAllPendingGuestQrOrders([order]);
  return isAcceptedByItself(order);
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
  const orderId = entityId(order);
  if (!isNewWait(isAddition ? `${orderId} ${additionOf(order)}` : orderId)) return false;
  // An addition has the id of an order that was announced long ago. It goes by the key of its ticket, so that the ticket
  // isn't announced once more.
  const key = isAddition ? buildQrKotDispatchKey(orderId, 'ADD', order.version) : orderId;
  alertWaiters(key);
  if (isAddition) announceAddition(order, key);
  else callWaiters(order);
  void tellUnlessAccepted(key, order);
  return true;
}

/** The number of the newest addition that waits. The order's own version also changes when staff add a dish. */
function additionOf({ qrOrderSegments = [], version }: PosOrder): number | undefined {
  const waiting = qrOrderSegments.filter(({ pendingAccept }) => pendingAccept);
  return Math.max(0, ...waiting.map((segment) => Number(segment.version) || 0)) || version;
}

/** On a slow line the guest doesn't wait until the server has said whether his order is accepted by itself. */
const ANSWER_MS = 1_000;

async function tellUnlessAccepted(key: string, order: PosOrder): Promise<void> {
  const accepts = acceptIfAutomatic(order);
  const asKnown = pause(ANSWER_MS).then(() => isAcceptedByItself(order));
  if ((await Promise.race([accepts, asKnown])) && (await accepts)) return;
  if (isStillWaiting(order)) tellGuestWaits(key, order);
}

/** Another device may have accepted it since. */
function isStillWaiting(order: PosOrder): boolean {
  const known = getMergedOrdersFromQueryCache(getQueryClient()).find(
    (other) => entityId(other) === entityId(order),
  );
  return !known || !order.updatedAt || isOlderCopy(known, order) || waitsAtTable(known);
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
