import { showToastDone } from '@/domain/notifications/toastStore';
import { isGuestTableQrChannel } from '@/domain/orders/rules/channels';
import { pickAddOnPendingFlag, statusOf } from '@/domain/orders/rules/fields';
import { newsIn } from '@/domain/orders/rules/notes';
import { ticketNamesOf } from '@/domain/orders/rules/ticketNames';
import type { PosOrder } from '@/domain/orders/types';
import { printDineInKotAsync } from '@/domain/printing/dineInPrinting';
import { guestPaperNotice } from '@/domain/printing/printedTickets';
import { isGuestQrAutoPrintKotEnabled, printQrOrderKotById } from '@/domain/printing/tickets';
import { hasTicketPrinter } from '@/domain/printing/tickets/deviceRules';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { noteTableTicket } from '@/domain/tables/dineIn/dineInActions';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { kotNoteForTableOrder, resolveKotLinesForTableOrder } from '@/domain/tables/tableKotLines';
import { currentTexts } from '@/i18n/currentTexts';
import { dialogs } from '@/platform/dialogs';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { isServerId } from '@/utils/ids';
import { guestOrderIdOf, listedOrder, nameOf, runningOrderIdOf, type TableInHand } from './tableInHand';

/* Kitchen tickets that staff ask for at a table. They are always printed, even if they were before. */

/** If no ticket can be printed, tells the user why. */
export async function isKitchenPrinterReady(): Promise<boolean> {
  const t = currentTexts();
  if (!usePosSettingsStore.getState().kotEnabled) {
    await dialogs.alert(t.tablePrintKotDisabledTitle, t.tablePrintKotDisabledBody);
    return false;
  }
  if (hasTicketPrinter()) return true;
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
 * Prints a guest's order, or only the dishes added last: staff choose. `shown`: the order as the screen knows it. `place` is
 * noted in the print reports.
 */
export async function printGuestOrderTicket(
  orderId: string,
  shown: PosOrder | null,
  place: 'occupied_sheet' | 'table_card' | 'table_qr_orders_sheet',
  offered: readonly ('new' | 'delta')[] = ['new', 'delta'],
): Promise<void> {
  if (!(await isKitchenPrinterReady())) return;
  void triggerHaptic('light');
  const t = currentTexts();
  const choices = [
    { mode: 'new', text: t.tablePrintKotFull, printed: t.tableToastKotPrintedSubtitle },
    { mode: 'delta', text: t.tablePrintKotDelta, printed: t.tablePrintKotDeltaPrinted },
  ] as const;
  const shownChoices = choices.filter(({ mode }) => offered.includes(mode));
  const answer = await dialogs.choose(t.tablePrintKotChooseTitle, t.tablePrintKotChooseBody, [
    { text: t.cancel, style: 'cancel' },
    ...shownChoices.map(({ text }) => ({ text })),
  ]);
  const chosen = shownChoices[answer - 1];
  if (!chosen) return;
  const { mode, printed } = chosen;
  const reason = `${place}_${mode === 'new' ? 'full' : 'delta'}`;
  await tell(printQrOrderKotById(orderId, { mode, reason, shown }), printed);
}

/** "Print KOT now" for an order that isn't accepted yet. No second ticket comes when it is. */
export async function printGuestQrKotNow(table: TableInHand): Promise<void> {
  const orderId = guestOrderIdOf(table);
  if (!orderId) return;
  const order = listedOrder(table, orderId);
  const isAddition = order && pickAddOnPendingFlag(order) && statusOf(order) !== 'pending';
  await printGuestOrderTicket(orderId, order, 'occupied_sheet', [isAddition ? 'delta' : 'new']);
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
  const customerNotes = kotNoteForTableOrder({ tableId, orderId, order });
  const shown = useDineInStore.getState().tableOrders[tableId];
  const ofRow = shown?.orderId === orderId ? shown : undefined;
  const names = ofRow?.ticketNames ?? ticketNamesOf(order ?? { _id: orderId });
  const isNoteNew = newsIn(ofRow?.customerNotes, ofRow?.orderNotes) !== '';
  const isGuests = isGuestTableQrChannel(order);
  const notice = isGuests ? await guestPaperNotice() : '';
  const ticket = { ...names, lines, tableName, orderedAt: order?.createdAt, customerNotes, notice };
  // An order that the server doesn't have yet is on no other device's paper.
  const asksOthers = !notice && isServerId(orderId);
  const isReprint = isGuests ? isGuestQrAutoPrintKotEnabled() : undefined;
  const request = { ...ticket, isNoteNew, kotTrigger: 'manual', asksOthers, isReprint } as const;
  const printed = printDineInKotAsync(request).then(({ success }) => {
    if (success) noteTableTicket({ orderId }, { isPrinted: true });
    return success;
  });
  await tell(printed, t.tableToastKotPrintedSubtitle);
}

/** The KOT button of a tile. */
export async function reprintKotFromTableCard(table: TableInHand): Promise<void> {
  const orderId = runningOrderIdOf(table);
  const order = listedOrder(table, orderId);
  if (isGuestTableQrChannel(order)) await printGuestOrderTicket(orderId, order, 'table_card');
  else await printRunningTableKot(table);
}
