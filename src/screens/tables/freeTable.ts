import { showToastSuccess } from '@/domain/notifications/toastStore';
import { freeOrder } from '@/domain/tables/dineInActions';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { dialogs } from '@/platform/dialogs';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { getServerMessage, sanitizeUserFacingError } from '@/server/http';
import { nameOf, runningOrderIdOf, type TableInHand } from './tableInHand';

/** Asks, and frees a table without a bill. `onFreed` runs as soon as the table is free here: the sheet closes. */
export async function freeTableWithoutBill(table: TableInHand, onFreed: () => void): Promise<void> {
  void triggerHaptic('light');
  const t = currentTexts();
  const { tableId, tableName } = nameOf(table);
  const { chosenOrderId } = table;
  const listedOrderId = runningOrderIdOf(table).startsWith('local:session:') ? null : runningOrderIdOf(table);

  const question = formatMsg(t.tableFreeConfirmBody, { table: tableName });
  const buttons = [
    { text: t.cancel, style: 'cancel' },
    { text: t.tableFreeTable, style: 'destructive' },
  ] as const;
  if ((await dialogs.choose(t.tableFreeConfirmTitle, question, buttons)) !== 1) return;

  const result = await freeOrder(tableId, { chosenOrderId, listedOrderId }, () => {
    onFreed();
    const subtitle = formatMsg(t.tableToastTableFreedSubtitle, { table: tableName });
    showToastSuccess({ title: t.tableToastTableFreedTitle, subtitle });
  });
  if (result.outcome !== 'failed') return;
  const reason =
    getServerMessage(result.error) || sanitizeUserFacingError(result.error, t.tableAlertFreeFailBody);
  await dialogs.alert(t.tableAlertFreeFailTitle, reason);
}
