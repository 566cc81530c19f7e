import { isCustomerQrPendingAccept } from '@/domain/orders/rules/acceptance';
import type { PosOrder } from '@/domain/orders/types';
import { isOfflineQueuedError } from '@/server/http';
import { withPatience } from '@/server/offline/patience';
import { type WriteOutcome, writeOutcome } from '@/server/offline/writeOutcome';
import { entityId, isServerId } from '@/utils/ids';
import { beginTap, confirmTableOrder } from './dineIn/dineInActions';
import { awaitsFirstAcceptance, linesOfOrder, rowOf } from './dineIn/dineInRows';
import { noteRestaurant, whenTablesAreRead } from './dineIn/dineInStorage';
import { useDineInStore } from './dineIn/dineInStore';
import {
  autoAcceptGuestQrOrderIfEnabled,
  isAcceptedByItself,
  sendGuestQrAcceptance,
} from './guestQrAcceptance';
import { isSharedSeatingQrMode } from './qrSettings';
import { fetchRunningTableOrder, fetchTableOrderById, hydrateOrderIfSparse } from './runningOrder';

interface Preparation {
  tableId: string;
  tableName?: string;
  businessDate?: string | null;
  /** The order to bill, when it is known. */
  preferredOrderId?: string | null;
  /** The user has just asked for the bill. Otherwise the table goes on showing what it shows. */
  byTap?: boolean;
  /**
   * Also accept what a guest has ordered and nobody has accepted yet: it is cooked and billed. When missing, only where the
   * restaurant accepts orders by itself.
   */
  accepts?: boolean;
  /** Called when what staff accept waits for the network: until then the server tells no kitchen of it. */
  onUnheard?: (order: PosOrder) => void;
}

/**
 * Finds the order that a table's bill is about and shows it on the table. Where the restaurant accepts guests' orders by
 * itself, or staff have said so, it is accepted. Resolves with its id, null when there is none to show. Rejects when the
 * server can't be asked, or refuses what staff accept.
 */
export async function ensureGuestQrOrderReadyForBilling({
  tableId,
  tableName = 'Table',
  businessDate,
  preferredOrderId,
  byTap = false,
  accepts: isAsked,
  onUnheard,
}: Preparation): Promise<string | null> {
  if (!tableId) return null;
  const isSameRestaurant = noteRestaurant();
  const isWanted = byTap ? beginTap() : () => false;
  if (!(await whenTablesAreRead())) return null;
  const order = await findOrderToBill(tableId, preferredOrderId?.trim() ?? '', businessDate);
  const accepts = isAsked ?? (byTap && order !== null && isAcceptedByItself(order));
  if (!order || (!accepts && awaitsFirstAcceptance(order))) return null;
  const accepted =
    accepts && isCustomerQrPendingAccept(order) ? await acceptForBilling(order, onUnheard) : order;
  const complete = await hydrateOrderIfSparse(accepted);
  if (!isSameRestaurant() || linesOfOrder(complete).length === 0) return null;
  const { loadExistingOrder } = useDineInStore.getState();
  const isShown = loadExistingOrder(tableId, tableName, complete, { byTap: isWanted() });
  return isShown ? entityId(complete) : null;
}

async function findOrderToBill(
  tableId: string,
  preferredId: string,
  businessDate: string | null | undefined,
): Promise<PosOrder | null> {
  const preferred = isServerId(preferredId) ? await fetchTableOrderById(preferredId) : null;
  if (preferred?.items?.length) return preferred;
  // At a shared table every guest has an order of his own: another guest's order can't stand in for it.
  if (isServerId(preferredId) && isSharedSeatingQrMode()) return null;
  return preferred ?? fetchRunningTableOrder(tableId, businessDate);
}

/**
 * Accepts a guest's order for its bill. Where the restaurant accepts orders by itself, an order that can't be accepted now
 * is billed all the same. Where staff accept it, they hear of a refusal.
 */
async function acceptForBilling(order: PosOrder, onUnheard: Preparation['onUnheard']): Promise<PosOrder> {
  if (isAcceptedByItself(order)) {
    await autoAcceptGuestQrOrderIfEnabled(order);
  } else {
    const accepted = await sendGuestQrAcceptance(order, 'qr-bill-accept').catch((error) => {
      if (!isOfflineQueuedError(error)) throw error;
      onUnheard?.(order);
      return order;
    });
    if (accepted) return accepted;
  }
  return (await fetchTableOrderById(entityId(order))) ?? order;
}

/**
 * The server's id of the order that the user wants to bill; null when the table has none. Takes 4 s at most: what comes later
 * shows on the table all the same.
 */
export async function resolveBillOrderId(
  table: Omit<Preparation, 'preferredOrderId' | 'byTap' | 'accepts' | 'onUnheard'>,
): Promise<WriteOutcome<string | null>> {
  const { sentItems, orderId } = rowOf(useDineInStore.getState(), table.tableId);
  if (sentItems.length > 0) return confirmTableOrder(table.tableId);
  const preparation = ensureGuestQrOrderReadyForBilling({ ...table, preferredOrderId: orderId, byTap: true });
  return writeOutcome(withPatience(preparation));
}
