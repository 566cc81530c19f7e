import { showToastDone, takeToastBack } from '@/domain/notifications/toastStore';
import { followUnheardAcceptance } from '@/domain/onlineOrders/kot';
import { isCustomerQrPendingAccept, isPaidAndWaiting } from '@/domain/orders/rules/acceptance';
import { statusOf } from '@/domain/orders/rules/fields';
import { acceptOrderOfGuest, changeOrderStatus } from '@/domain/orders/statusChange';
import type { PosOrder } from '@/domain/orders/types';
import { followTicketsAhead, printQrOrderKotOnAccept } from '@/domain/printing/tickets';
import { acceptGuestOrder } from '@/domain/tables/dineIn/dineInActions';
import { fetchOrder, hydrateOrderIfSparse } from '@/domain/tables/runningOrder';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import type { MessageKey } from '@/i18n/translations';
import { dialogs } from '@/platform/dialogs';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { hasInternet } from '@/server/offline/internet';
import { entityId } from '@/utils/ids';
import { explainRefusal } from './explainRefusal';
import { owedToGuest } from './orderTexts';
import {
  goToTable,
  guestOrderIdOf,
  hasOtherOrders,
  listedOrder,
  mayTakeLinesAlong,
  nameOf,
  type TableInHand,
} from './tableInHand';
import { isKitchenPrinterReady } from './tableTickets';

/** What staff have to accept or reject: a guest's new order, or dishes that the guest adds to a running one. */
export type Question = 'order' | 'addition' | null;

function questionOf(order: PosOrder | null): Question {
  if (!order || !isCustomerQrPendingAccept(order)) return null;
  // Some lists hold only the order's id. Without a status it counts as new.
  return ['', 'pending'].includes(statusOf(order)) ? 'order' : 'addition';
}

export const waitsForStaff = (table: TableInHand): Question =>
  questionOf(listedOrder(table, guestOrderIdOf(table)));

/** Accepts the guest's order. With `printFirst`, only after its ticket is printed in the kitchen. */
export async function acceptGuestQrOrderFromTable(table: TableInHand, printFirst: boolean): Promise<void> {
  const orderId = guestOrderIdOf(table);
  if (!orderId) return;
  void triggerHaptic('medium');
  const t = currentTexts();
  const { tableId, tableName } = nameOf(table);
  let order = await hydrateOrderIfSparse(listedOrder(table, orderId) ?? { _id: orderId });
  if (!order.items?.length) {
    await dialogs.alert(t.tableAlertLoadFailTitle, t.tableAlertLoadFailBody);
    return;
  }
  const isPaid = isPaidAndWaiting(order);
  if (!isPaid && !(await mayTakeLinesAlong(tableId, orderId))) return;
  // For added dishes the ticket is printed by itself after the acceptance.
  if (printFirst && questionOf(order) === 'order') {
    const printed = await printBeforeAccepting(order);
    if (!printed) return;
    // The ticket includes what the guest has added meanwhile, so the order must too.
    if (questionOf(printed) === 'order') order = printed;
  }
  const isAddition = questionOf(order) === 'addition';
  const isUnheard = !hasInternet();
  const accept = () => {
    if (isAddition && isUnheard) void followUnheardAcceptance([order]);
    return acceptOrderOfGuest(order, tableId);
  };

  const accepted = formatMsg(isPaid ? t.tableToastPaidAccepted : t.tableToastQrAcceptedSubtitle, {
    table: tableName,
  });
  const result = await acceptGuestOrder({ tableId, tableName, order, accept }, () => {
    if (!isPaid) goToTable('order');
    tellAccepted(accepted);
  });
  // The ticket is printed already, but the order could not be accepted. If it has ended, the kitchen must not cook
  // it.
  if (result?.outcome === 'failed') void followTicketsAhead(orderId);
  // The device may notice only by this that there is no internet.
  if (isAddition && !isUnheard && result?.outcome === 'queued') void followUnheardAcceptance([order]);
  if (result === null) await dialogs.alert(t.tableAlertLoadFailTitle, t.tableAlertLoadFailBody);
  else if (result.outcome === 'queued') tellAccepted(`${accepted} · ${t.dineQueuedGenSubtitle}`);
  else if (result.outcome === 'failed') await tellNotAccepted(result.error);
}

export function tellNotAccepted(error: unknown): Promise<void> {
  const t = currentTexts();
  takeToastBack(t.tableToastQrAcceptedTitle);
  return dialogs.alert(t.tableAlertAcceptFailTitle, explainRefusal(error, t.tableAlertAcceptFailBody));
}

/** Resolves with the order as it is on the ticket; null when there is none. */
async function printBeforeAccepting(order: PosOrder): Promise<PosOrder | null> {
  const t = currentTexts();
  if (!(await isKitchenPrinterReady())) return null;
  for (;;) {
    const printed = await printQrOrderKotOnAccept(entityId(order), order).catch(() => null);
    if (printed) return printed;
    const buttons = [{ text: t.tableRetry }, { text: t.cancel, style: 'cancel' }] as const;
    const answer = await dialogs.choose(t.tableToastKotFailedTitle, t.tableKotAcceptPrintFailedBody, buttons);
    if (answer !== 0) return null;
  }
}

const tellAccepted = (subtitle: string) =>
  showToastDone({ title: currentTexts().tableToastQrAcceptedTitle, subtitle });

/** The guest reads this text. */
export const REJECT_REASONS: readonly { code: string; text: MessageKey }[] = [
  { code: 'KITCHEN_BUSY', text: 'tableQrReasonKitchenBusy' },
  { code: 'MENU_UNAVAILABLE', text: 'tableQrReasonMenuUnavailable' },
  { code: 'TABLE_ISSUE', text: 'tableQrReasonTableIssue' },
  { code: 'STAFF_REJECT', text: 'tableQrReasonStaffGeneric' },
];

/** Rejects the guest's order or added dishes. True if it worked, so that the sheet can close. */
export async function rejectGuestQrOrder(table: TableInHand, reasonCode: string): Promise<boolean> {
  const id = guestOrderIdOf(table);
  if (!id) return false;
  void triggerHaptic('light');
  const t = currentTexts();
  const { tableId, tableName } = nameOf(table);
  const question = waitsForStaff(table);
  let owed = '';
  try {
    // Another tablet may have accepted the order a moment ago. Rejecting it now would cancel dishes that are being
    // cooked.
    const order = await fetchOrder(id);
    owed = owedToGuest(order, t);
    if (!question || questionOf(order) !== question) {
      await dialogs.alert(t.tableAlertRejectFailTitle, t.tableAlertAnsweredBody);
      return false;
    }
    await changeOrderStatus({
      id,
      status: 'cancelled',
      tableId,
      qrRejectionReason: reasonCode,
      idempotencyKey: `qr-reject:${id}`,
      // Never queued for later: hours later another tablet may have accepted the order, and the food may be on the
      // table.
      skipOfflineQueue: true,
    });
  } catch (error) {
    await dialogs.alert(t.tableAlertRejectFailTitle, explainRefusal(error, t.tableAlertRejectFailBody));
    return false;
  }
  void followTicketsAhead(id);
  const stays = hasOtherOrders(table) ? t.tableToastOthersStay : t.tableToastQrRejectedSubtitle;
  const text = question === 'addition' ? t.tableToastAdditionRejectedSubtitle : stays;
  const subtitle = owed || formatMsg(text, { table: tableName });
  showToastDone({ title: t.tableToastQrRejectedTitle, subtitle });
  return true;
}
