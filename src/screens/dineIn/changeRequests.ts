import { showToastDone } from '@/domain/notifications/toastStore';
import { answerCustomerRequest as sendAnswer } from '@/domain/onlineOrders/changes';
import type { CustomerOrderRequest, PosOrder } from '@/domain/orders/types';
import { refreshTableOrder } from '@/domain/tables/dineIn/dineInFollow';
import { isRunningOrder } from '@/domain/tables/dineIn/dineInRows';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { fetchOrder } from '@/domain/tables/runningOrder';
import { currentTexts } from '@/i18n/currentTexts';
import { dialogs } from '@/platform/dialogs';
import { getServerMessage } from '@/server/http';
import { isServerId } from '@/utils/ids';

/**
 * Loads the table's order from the server and shows it at the table, with the guests' own orders and their requests
 * for changes. If the order has ended, the table is freed. Null if there is no order or the server doesn't answer.
 */
export async function readTableOrder(tableId: string): Promise<PosOrder | null> {
  const { tableOrders, activeTableName, loadExistingOrder, releaseTableSessionForPaidOrder } =
    useDineInStore.getState();
  const orderId = tableOrders[tableId]?.orderId;
  if (!isServerId(orderId)) return null;
  const order = await fetchOrder(orderId).catch(() => null);
  if (!order) return null;
  if (isRunningOrder(order)) loadExistingOrder(tableId, activeTableName, order);
  else releaseTableSessionForPaidOrder(tableId, orderId);
  return order;
}

/** Accepts or rejects a guest's request for a change. True if it worked: the table then shows the new order. */
export async function answerCustomerRequest(
  { tableId, orderId, request }: { tableId: string; orderId: string; request: CustomerOrderRequest },
  action: 'accept' | 'reject',
): Promise<boolean> {
  const isAccepted = action === 'accept';
  try {
    await sendAnswer({ _id: orderId }, request.requestId, action);
  } catch (error) {
    await dialogs.alert(
      isAccepted ? 'Accept failed' : 'Reject failed',
      getServerMessage(error) || 'Could not update the customer request.',
    );
    return false;
  }
  if (!isAccepted) showToastDone({ title: 'Customer request rejected' });
  else if (request.type === 'cancel') showToastDone({ title: currentTexts().tableToastOrderCancelledTitle });
  else showToastDone({ title: 'Customer changes accepted', subtitle: 'Revised KOT sent to kitchen' });
  await refreshTableOrder(tableId);
  return true;
}
