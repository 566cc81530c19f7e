import { billAdditions, keepAcceptance, unbillAdditions } from '@/domain/orders/acceptedDishes';
import { orderAPI } from '@/domain/orders/api';
import { readOrder } from '@/domain/orders/replies';
import { waitsAtTable } from '@/domain/orders/rules/acceptance';
import { tableIdFromOrderRow } from '@/domain/orders/rules/channels';
import { createdAtMs, pickAddOnPendingFlag, statusOf } from '@/domain/orders/rules/fields';
import type { PosOrder } from '@/domain/orders/types';
import { devWarn } from '@/platform/telemetry';
import { describeError } from '@/server/http';
import { isOfflineQueuedError } from '@/server/http/errors';
import { forgetAfter } from '@/server/session/lifetimes';
import { serverNow } from '@/server/session/serverClock';
import { entityId } from '@/utils/ids';
import { whenTablesAreRead } from './dineIn/dineInStorage';
import { useDineInStore } from './dineIn/dineInStore';
import { isAutoAcceptTableQrEnabled, mayAcceptUnasked } from './qrSettings';
import { fetchOrder } from './runningOrder';

/**
 * Accepts a guest's order, and what the guest wants to add to it. Every device sends the same key, so it happens once. What is
 * added is on the bill at once, for on a slow line guests pay before the server has answered, and stays there unless it is
 * refused. Resolves with the accepted order, as far as the server tells it.
 */
export async function sendGuestQrAcceptance(
  order: PosOrder,
  occasion: 'qr-auto-accept' | 'qr-bill-accept',
): Promise<PosOrder | null> {
  const id = entityId(order);
  await billAdditions(order);
  try {
    const { data } = await orderAPI.updateOrderStatus(id, 'confirmed', {
      idempotencyKey: `${occasion}:${id}`,
      acceptGuestQrAddOns: pickAddOnPendingFlag(order) === true,
    });
    return readOrder(data);
  } catch (error) {
    await (isOfflineQueuedError(error) ? keepAcceptance(order) : unbillAdditions(order));
    throw error;
  }
}

const LONGEST_WAIT_MS = 30 * 60_000;

/** The orders that the server didn't let this device accept by itself: staff answer them, or read why they can't. */
const refused = new Set<string>();

/** To be called when the server may think otherwise by now. */
export const forgetRefusedGuests = () => refused.clear();
forgetAfter('session', forgetRefusedGuests);

/** When the guest asked for what nobody has accepted yet; 0 when that can't be told. */
export function waitingSinceMs(order: PosOrder): number {
  const added = (order.qrOrderSegments ?? [])
    .filter(({ pendingAccept }) => pendingAccept)
    .map(({ createdAt }) => Date.parse(createdAt ?? '') || 0);
  if (statusOf(order) === 'pending') return Math.max(createdAtMs(order), ...added);
  return Math.max(0, ...added) || Date.parse(order.updatedAt ?? '') || 0;
}

/**
 * Whether the restaurant accepts what the guest has ordered without asking staff. Only at its tables: whoever orders from
 * elsewhere may be joking, and the server follows a setting of its own for him. One who has waited for too long may have left,
 * and nobody would eat what is cooked.
 */
export function isAcceptedByItself(order: PosOrder): boolean {
  if (!isAutoAcceptTableQrEnabled() || !waitsAtTable(order) || refused.has(entityId(order))) return false;
  const sinceMs = waitingSinceMs(order);
  return sinceMs === 0 || serverNow() - sinceMs <= LONGEST_WAIT_MS;
}

/**
 * Accepts a guest's order at a table where the restaurant does so by itself. Never rejects: an order that stays waiting is
 * left to staff.
 */
export async function autoAcceptGuestQrOrderIfEnabled(order: PosOrder): Promise<void> {
  if (!isAutoAcceptTableQrEnabled() || !waitsAtTable(order)) return;
  try {
    await syncAcceptedGuestQrIntoDineInStore((await sendGuestQrAcceptance(order, 'qr-auto-accept')) ?? order);
  } catch (error) {
    devWarn('[GuestQR] Auto-accept failed:', describeError(error));
    // The device sends it once the line is back.
    if (isOfflineQueuedError(error)) return;
    // Another device may have been faster, or the answer got lost.
    const now = await fetchOrder(entityId(order)).catch(() => null);
    if (waitsAtTable(now ?? order)) refused.add(entityId(order));
  }
}

const accepting = new Map<string, Promise<void>>();

export async function autoAcceptAllPendingGuestQrOrders(orders: readonly PosOrder[]): Promise<void> {
  const waiting = orders.filter(isAcceptedByItself);
  if (waiting.length === 0 || !(await mayAcceptUnasked())) return;
  await Promise.all(
    waiting.map((order) => {
      const id = entityId(order);
      const accept = () => autoAcceptGuestQrOrderIfEnabled(order).finally(() => accepting.delete(id));
      const acceptance = accepting.get(id) ?? accept();
      accepting.set(id, acceptance);
      return acceptance;
    }),
  );
}

/** An accepted order shows on its table, if nothing else does. */
export async function syncAcceptedGuestQrIntoDineInStore(order: PosOrder, tableId?: string): Promise<void> {
  const id = tableId || tableIdFromOrderRow(order);
  if (!id || !order.items?.length || !(await whenTablesAreRead())) return;
  const { activeTableId, activeTableName, loadExistingOrder } = useDineInStore.getState();
  loadExistingOrder(id, (activeTableId === id && activeTableName) || 'Table', order);
}
