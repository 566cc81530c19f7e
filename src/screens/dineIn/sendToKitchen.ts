/*
 * Asks first whether the lines may go without paper, then hands them to `sendLines` with a
 * callback that closes the sheet, shows the first toast and prints the ticket. The outcome that
 * comes back picks the second message: confirmed, queued or failed. The callback also leaves the
 * ticket's sum in `amount`, which the queued case needs for its warning.
 */
import { useBillingSearchStore } from '@/domain/billing/billingSearchStore';
import { warnUnlessStored } from '@/domain/checkout/saleEnd';
import { showToastFailure, showToastSuccess } from '@/domain/notifications/toastStore';
import { sumDineInLines } from '@/domain/orders/rules/cartLines';
import { hasTicketPrinter } from '@/domain/printing/tickets/deviceRules';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { sendLines } from '@/domain/tables/dineIn/dineInActions';
import { scheduleDineInBackgroundSync } from '@/domain/tables/dineIn/dineInBackgroundSync';
import { areTablesStored } from '@/domain/tables/dineIn/dineInStorage';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import type { TableTicket } from '@/domain/tables/dineIn/dineInTypes';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { userConfirms } from '@/platform/userConfirms';
import type { Guest } from './billAndCollect';
import { printTableTicket } from './tableTickets';

/**
 * Sends a table's new lines to the kitchen. `onSent` is called as soon as they are stored on the device, so that the
 * sheet can close. All that follows is about this table, even if another one becomes active.
 */
export async function sendNewLinesToKitchen(
  tableId: string,
  typed: Guest,
  onSent: () => void,
): Promise<void> {
  const { tableOrders, activeTableId, activeTableName, setCustomerInfo } = useDineInStore.getState();
  // A table without a row or without new lines ends here, before staff feel or are asked anything.
  if (!tableOrders[tableId]?.items.length) return;
  void triggerHaptic('medium');
  if (!(await mayGoWithoutPaper())) return;

  const t = currentTexts();
  // The name comes from the state read before the question, so a table opened meanwhile can't lend
  // its name. If this table wasn't the active one, the general text stands in.
  const table = (activeTableId === tableId && activeTableName) || t.dineTableDefault;
  setCustomerInfo(tableId, typed);
  useBillingSearchStore.getState().clearSearch();
  let amount = 0;
  const tellAndPrint = (ticket: TableTicket) => {
    onSent();
    amount = sumDineInLines(ticket.lines);
    const count = ticket.lines.length;
    // Counts lines, not portions: 2 Dosa and 3 Chai give 2.
    const values = { count, items: count === 1 ? t.item : t.items, table };
    showToastSuccess({ title: t.dineToastSentKitchen, subtitle: formatMsg(t.dineToastSentSubtitle, values) });
    return printTableTicket(ticket);
  };
  const result = await sendLines(tableId, tellAndPrint, table);

  const about = { category: 'kot_events', priority: 'high' } as const;
  if (result?.outcome === 'saved') {
    const subtitle = formatMsg(t.dineToastConfirmedSubtitle, { table });
    showToastSuccess({ title: t.dineToastConfirmedTitle, subtitle, ...about });
  } else if (result?.outcome === 'queued') {
    // Staff who have just been warned that the device couldn't store the order must not read that
    // it is queued, so a warning ends the work here.
    if (await warnUnlessStored(amount, areTablesStored)) return;
    showToastSuccess({ title: t.dineQueuedTitle, subtitle: t.dineQueuedGenSubtitle, ...about });
  } else if (result) {
    // Any other outcome counts as failed and gets another sync pass; without a result nothing is
    // shown.
    const subtitle = formatMsg(t.dineToastSyncFailedSubtitle, { table });
    showToastFailure({ title: t.dineToastSyncFailedTitle, subtitle, category: 'kot_events' });
    scheduleDineInBackgroundSync(500);
  }
}

async function mayGoWithoutPaper(): Promise<boolean> {
  const { printerWarnings, kotEnabled, autoPrintKot } = usePosSettingsStore.getState();
  // Paper is missed only if all three settings are on; with any of them off, the lines go without
  // a question.
  const isExpected = printerWarnings && kotEnabled && autoPrintKot;
  if (!isExpected || hasTicketPrinter()) return true;
  return userConfirms(
    'Printer not connected',
    'KOT will not print — no kitchen printer is connected. Connect one in Settings → Printing and billing.',
    { cancel: 'Cancel', confirm: 'Send anyway' },
  );
}
