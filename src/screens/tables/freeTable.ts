import { showToastDone } from '@/domain/notifications/toastStore';
import { freeOrder } from '@/domain/tables/dineIn/dineInActions';
import { isOnlyTyped } from '@/domain/tables/dineIn/dineInOverlay';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { dialogs } from '@/platform/dialogs';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { userConfirms } from '@/platform/userConfirms';
import { getServerMessage, sanitizeUserFacingError } from '@/server/http';
import { isServerId } from '@/utils/ids';
import { formatTableOrderPreviewLabel } from './orderTexts';
import {
  hasOtherOrders,
  listedOrder,
  nameOf,
  runningOrderIdOf,
  type TableInHand,
  tellOrderEnded,
} from './tableInHand';

/** Asks, and frees a table without a bill. `onFreed` runs as soon as the table is free here: the sheet closes. */
export async function freeTableWithoutBill(table: TableInHand, onFreed: () => void): Promise<void> {
  void triggerHaptic('light');
  const t = currentTexts();
  const { tableId, tableName } = nameOf(table);
  const { chosenOrderId } = table;
  const runningId = runningOrderIdOf(table);
  const listedOrderId = isOnlyTyped(runningId) ? null : runningId;
  const shownId = () => useDineInStore.getState().tableOrders[tableId]?.orderId;
  const meantId = chosenOrderId || shownId() || listedOrderId;

  const { question, done } = textsOf(table, runningId);
  const answers = { cancel: t.cancel, destructive: t.tableFreeTable };
  if (!(await userConfirms(t.tableFreeConfirmTitle, question, answers))) return;
  // While the question stood there, the guests may have paid elsewhere and others sat down.
  if (!chosenOrderId && isServerId(meantId) && shownId() && shownId() !== meantId) {
    tellOrderEnded(tableName);
    return;
  }

  const result = await freeOrder(tableId, { chosenOrderId, listedOrderId }, () => {
    onFreed();
    showToastDone(done);
  });
  if (result.outcome !== 'failed') return;
  const reason =
    getServerMessage(result.error) || sanitizeUserFacingError(result.error, t.tableAlertFreeFailBody);
  await dialogs.alert(t.tableAlertFreeFailTitle, reason);
}

/** Where several guests have an order each, one that goes frees no table. */
function textsOf(table: TableInHand, orderId: string) {
  const t = currentTexts();
  const names = {
    table: nameOf(table).tableName,
    order: formatTableOrderPreviewLabel(listedOrder(table, orderId) ?? { _id: orderId }),
  };
  const [question, title, subtitle] = hasOtherOrders(table)
    ? [t.tableFreeOneConfirmBody, t.tableToastOrderCancelledTitle, t.tableToastOthersStay]
    : [t.tableFreeConfirmBody, t.tableToastTableFreedTitle, t.tableToastTableFreedSubtitle];
  return { question: formatMsg(question, names), done: { title, subtitle: formatMsg(subtitle, names) } };
}
