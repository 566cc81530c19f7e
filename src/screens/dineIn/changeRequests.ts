import { showToastDone } from '@/domain/notifications/toastStore';
import { answerCustomerRequest as sendAnswer } from '@/domain/onlineOrders/changes';
import { orderAPI } from '@/domain/orders/api';
import type { PosOrder } from '@/domain/orders/types';
import { refreshTableOrder } from '@/domain/tables/dineIn/dineInFollow';
import { isRunningOrder } from '@/domain/tables/dineIn/dineInRows';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { dialogs } from '@/platform/dialogs';
import { getServerMessage, withPosAuthRetry } from '@/server/http';
import { isServerId } from '@/utils/ids';
import { isRecord, unwrapData } from '@/utils/serverValues';

/**
 * The table's order as the server has it now, which the table shows then: with what guests ordered in which turn, and what
 * they ask to change. One that has ended leaves its table. Null when there is none, or the server doesn't tell.
 */
export async function readTableOrder(tableId: string): Promise<PosOrder | null> {
  const { tableOrders, activeTableName, loadExistingOrder, releaseTableSessionForPaidOrder } =
    useDineInStore.getState();
  const orderId = tableOrders[tableId]?.orderId;
  if (!isServerId(orderId)) return null;
  try {
    const { data } = await withPosAuthRetry(() => orderAPI.getOrder(orderId));
    const order = unwrapData<PosOrder>(data);
    if (!isRecord(order)) return null;
    if (isRunningOrder(order)) loadExistingOrder(tableId, activeTableName, order);
    else releaseTableSessionForPaidOrder(tableId, orderId);
    return order;
  } catch {
    return null;
  }
}

/** Answers what a guest asks to change. True when it is done: the table shows the order as it is then. */
export async function answerCustomerRequest(
  { tableId, orderId, requestId }: { tableId: string; orderId: string; requestId: string },
  action: 'accept' | 'reject',
): Promise<boolean> {
  const isAccepted = action === 'accept';
  try {
    await sendAnswer({ _id: orderId }, requestId, action);
  } catch (error) {
    await dialogs.alert(
      isAccepted ? 'Accept failed' : 'Reject failed',
      getServerMessage(error) || 'Could not update the customer request.',
    );
    return false;
  }
  showToastDone(
    isAccepted
      ? { title: 'Customer changes accepted', subtitle: 'Revised KOT sent to kitchen' }
      : { title: 'Customer request rejected' },
  );
  await refreshTableOrder(tableId);
  return true;
}
