import { showToastDone } from '@/domain/notifications/toastStore';
import { isGuestTableQrChannel } from '@/domain/orders/rules/channels';
import { pickAddOnPendingFlag } from '@/domain/orders/rules/fields';
import { isNativeAvailable } from '@/domain/printers/bridge';
import { resolveKitchenAddress } from '@/domain/printers/choice';
import { printDineInKotAsync } from '@/domain/printing/dineInPrinting';
import { printQrOrderKotById } from '@/domain/printing/tickets';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { resolveKotLinesForTableOrder } from '@/domain/tables/tableKotLines';
import { currentTexts } from '@/i18n/currentTexts';
import { dialogs } from '@/platform/dialogs';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { guestOrderIdOf, listedOrder, nameOf, runningOrderIdOf, type TableInHand } from './tableInHand';

/* Kitchen tickets that staff ask for at a table. Each gives paper, also when the ticket was printed before. */

/** Tells the user when no ticket can come out. */
export async function isKitchenPrinterReady(): Promise<boolean> {
  const t = currentTexts();
  if (!usePosSettingsStore.getState().kotEnabled) {
    await dialogs.alert(t.tablePrintKotDisabledTitle, t.tablePrintKotDisabledBody);
    return false;
  }
  if (isNativeAvailable() && resolveKitchenAddress()) return true;
  await dialogs.alert(t.tableToastKotFailedTitle, t.tablePrintKotNoKitchenPrinter);
  return false;
}

async function tell(work: Promise<boolean>, printed: string): Promise<void> {
  const t = currentTexts();
  if (await work.catch(() => false)) {
    showToastDone({ title: t.tableToastKotPrintedTitle, subtitle: printed });
  } else {
    await dialogs.alert(t.tableToastKotFailedTitle, t.tableKotCheckPrinter);
  }
}

/**
 * Prints the ticket of a guest's order: staff choose between all of it and what was added last. `place` goes into the
 * print reports.
 */
export async function printGuestOrderTicket(
  orderId: string,
  place: 'occupied_sheet' | 'table_card' | 'table_qr_orders_sheet',
  canChooseAdded = true,
): Promise<void> {
  const t = currentTexts();
  const buttons = [
    { text: t.cancel, style: 'cancel' as const },
    { text: t.tablePrintKotFull },
    ...(canChooseAdded ? [{ text: t.tablePrintKotDelta }] : []),
  ];
  const answer = await dialogs.choose(t.tablePrintKotChooseTitle, t.tablePrintKotChooseBody, buttons);
  if (answer === 1) {
    const options = { mode: 'new', reason: `${place}_full` } as const;
    await tell(printQrOrderKotById(orderId, options), t.tableToastKotPrintedSubtitle);
  } else if (answer === 2) {
    const options = { mode: 'delta', reason: `${place}_delta` } as const;
    await tell(printQrOrderKotById(orderId, options), t.tablePrintKotDeltaPrinted);
  }
}

/** "Print KOT now" of a guest's order that waits for staff. */
export async function printGuestQrKotNow(table: TableInHand): Promise<void> {
  const orderId = guestOrderIdOf(table);
  if (!orderId || !(await isKitchenPrinterReady())) return;
  void triggerHaptic('light');
  const order = listedOrder(table, orderId);
  await printGuestOrderTicket(orderId, 'occupied_sheet', !(order && pickAddOnPendingFlag(order)));
}

/** "Print KOT" of a running order: everything that was ordered. */
export async function printRunningTableKot(table: TableInHand): Promise<void> {
  const t = currentTexts();
  const orderId = runningOrderIdOf(table);
  if (!orderId) {
    await dialogs.alert(t.tableToastKotFailedTitle, t.tableKotCheckPrinter);
    return;
  }
  if (!(await isKitchenPrinterReady())) return;
  void triggerHaptic('light');
  const { tableId, tableName } = nameOf(table);
  const order = listedOrder(table, orderId);
  const lines = await resolveKotLinesForTableOrder({ tableId, orderId, order });
  if (lines.length === 0) {
    await dialogs.alert(t.tableAlertLoadFailTitle, t.tableAlertLoadFailBody);
    return;
  }
  const ticket = { lines, tableName, orderLabel: orderId, customerNotes: order?.customerNotes };
  const printed = printDineInKotAsync({ ...ticket, kotTrigger: 'manual' }).then(({ success }) => success);
  await tell(printed, t.tableToastKotPrintedSubtitle);
}

/** The KOT button of a tile. */
export async function reprintKotFromTableCard(table: TableInHand): Promise<void> {
  const orderId = runningOrderIdOf(table);
  if (!isGuestTableQrChannel(listedOrder(table, orderId))) {
    await printRunningTableKot(table);
  } else if (await isKitchenPrinterReady()) {
    void triggerHaptic('light');
    await printGuestOrderTicket(orderId, 'table_card');
  }
}
