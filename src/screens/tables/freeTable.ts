import { showToastDone, showToastFailure } from '@/domain/notifications/toastStore';
import { countUnits, isLine } from '@/domain/orders/rules/cartLines';
import { ticketNamesOf } from '@/domain/orders/rules/ticketNames';
import type { CartLine } from '@/domain/orders/types';
import { type DineInKotRequest, printDineInKotAsync } from '@/domain/printing/dineInPrinting';
import { hasTicketPrinter } from '@/domain/printing/tickets/deviceRules';
import { freeOrder } from '@/domain/tables/dineIn/dineInActions';
import { isOnlyTyped } from '@/domain/tables/dineIn/dineInOverlay';
import { awaitsFirstAcceptance, isRunningOrder, linesOfOrder } from '@/domain/tables/dineIn/dineInRows';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { waitingLines } from '@/domain/tables/dineIn/dineInWrites';
import { countedDishes } from '@/domain/tables/guestAdditions';
import { fetchOrder } from '@/domain/tables/runningOrder';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { dialogs } from '@/platform/dialogs';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { userConfirms } from '@/platform/userConfirms';
import { isServerReached } from '@/server/offline/askServer';
import { withPatience } from '@/server/offline/patience';
import { isServerId } from '@/utils/ids';
import { explainRefusal } from './explainRefusal';
import { formatTableOrderPreviewLabel } from './orderTexts';
import {
  hasOtherOrders,
  listedOrder,
  nameOf,
  runningOrderIdOf,
  type TableInHand,
  tellOrderEnded,
} from './tableInHand';

/**
 * Frees a table without a bill, after staff have confirmed it. `onFreed` is called as soon as the table is free on
 * this device, so that the sheet can close.
 */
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
  if (!(await staffConfirm(table, meantId, question))) return;
  // While the question was open, the guests may have paid at another device and new ones may have sat down.
  if (!chosenOrderId && isServerId(meantId) && shownId() && shownId() !== meantId) {
    tellOrderEnded(tableName);
    return;
  }

  const cooked = ticketOf(table, meantId);
  const freeing = freeOrder(tableId, { chosenOrderId, listedOrderId }, () => {
    onFreed();
    showToastDone(done);
  });
  // A dead line may take half a minute to fail.
  const isHeard = await withPatience(freeing).then(
    ({ outcome }) => outcome !== 'queued',
    () => false,
  );
  if (!isHeard) await callBack(cooked);
  const result = await freeing;
  if (result.outcome !== 'failed') return;
  await dialogs.alert(t.tableAlertFreeFailTitle, explainRefusal(result.error, t.tableAlertFreeFailBody));
}

/** What the kitchen has of the order. */
function ticketOf(table: TableInHand, orderId: string | null): DineInKotRequest {
  const { tableId, tableName } = nameOf(table);
  const { tableOrders, writes } = useDineInStore.getState();
  const row = tableOrders[tableId];
  const order = listedOrder(table, orderId ?? '') ?? { _id: orderId ?? '' };
  const names = (row?.orderId === orderId && row?.ticketNames) || ticketNamesOf(order);
  // Those whose ticket is just being printed name its printer.
  const unheard = writes.filter(
    (write) => write.kind === 'lines' && !write.body.kotPrinted && !write.body.kotPrinter,
  );
  const known = linesAdded(waitingLines({ writes: unheard }, orderId), linesShown(table, orderId));
  return { ...names, tableName, lines: awaitsFirstAcceptance(order) ? [] : known };
}

/** The server has the kitchen told, but without a line it hears of the table too late: the dishes would be cooked. */
async function callBack(cooked: DineInKotRequest): Promise<void> {
  if (cooked.lines.length === 0 || (await isServerReached())) return;
  const ticket = { ...cooked, isCancelled: true, kotTrigger: 'manual', asksOthers: false } as const;
  if (hasTicketPrinter() && (await printDineInKotAsync(ticket)).success) return;
  showToastFailure({ title: currentTexts().kitchenUnawareTitle, subtitle: cooked.tableName });
}

/**
 * If a colleague has sent more dishes while the question was open, asks again: the kitchen is cooking them already. An order
 * that was paid meanwhile has freed its table itself.
 */
async function staffConfirm(table: TableInHand, orderId: string | null, question: string): Promise<boolean> {
  const t = currentTexts();
  const answers = { cancel: t.cancel, destructive: t.tableFreeTable };
  let known = linesShown(table, orderId);
  for (let text = question; ; ) {
    if (!(await userConfirms(t.tableFreeConfirmTitle, text, answers))) return false;
    const order = isServerId(orderId) && (await withPatience(fetchOrder(orderId)).catch(() => null));
    if (order && !isRunningOrder(order)) {
      tellOrderEnded(nameOf(table).tableName);
      return false;
    }
    const lines = order ? linesOfOrder(order) : known;
    if (countUnits(lines) <= countUnits(known)) return true;
    const dishes = countedDishes(linesAdded(known, lines));
    text = formatMsg(t.tableFreeMoreBody, { table: nameOf(table).tableName, dishes });
    known = lines;
  }
}

/** The order's lines as staff see them when they tap. */
function linesShown(table: TableInHand, orderId: string | null): CartLine[] {
  const row = useDineInStore.getState().tableOrders[nameOf(table).tableId];
  return row?.orderId === orderId ? row.sentItems : linesOfOrder(listedOrder(table, orderId ?? '') ?? {});
}

const linesAdded = (before: readonly CartLine[], now: readonly CartLine[]): CartLine[] =>
  now
    .map((line) => ({ ...line, quantity: line.quantity - countUnits(before.filter(isLine(line))) }))
    .filter(({ quantity }) => quantity > 0);

/** If several guests at the table have their own orders, only this order is cancelled and the table isn't free yet. */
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
