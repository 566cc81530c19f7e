/*
 * Prints a table's kitchen ticket, records in the store whether it reached paper, and alerts staff
 * if nobody else has it covered. Tickets left over from an earlier run go through the same
 * printing, but only after staff have confirmed each one. The store must have been read from
 * storage before such tickets are looked for.
 */
import { ticketNamesOf } from '@/domain/orders/rules/ticketNames';
import { isNativeAvailable } from '@/domain/printers/bridge';
import { resolveKitchenAddress } from '@/domain/printers/choice';
import { printDineInKotAsync } from '@/domain/printing/dineInPrinting';
import { noteJoinedTicket } from '@/domain/printing/printedTickets';
import { isPrintedAtStations } from '@/domain/printing/stationTickets';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { findLeftTicket, finishTicket, noteTableTicket } from '@/domain/tables/dineIn/dineInActions';
import { localOrderId } from '@/domain/tables/dineIn/dineInRows';
import { whenTablesAreRead } from '@/domain/tables/dineIn/dineInStorage';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import type { TableTicket } from '@/domain/tables/dineIn/dineInTypes';
import { countedDishes } from '@/domain/tables/guestAdditions';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { dialogs } from '@/platform/dialogs';
import { userConfirms } from '@/platform/userConfirms';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { onServerClock } from '@/server/session/serverClock';
import { formatDeviceTime } from '@/utils/timeFormatter';

/** Resolves when the ticket is printed, or staff have been told that it may not be. */
export async function printTableTicket(ticket: TableTicket): Promise<void> {
  const { key, lines, tableName, orderId, ticketNames, customerName, customerNotes } = ticket;
  // A ticket that has no names of its own yet gets them from its order id.
  const names = ticketNames ?? ticketNamesOf({ _id: orderId });
  const { success, isOnPaper } = await printDineInKotAsync({
    lines,
    tableName,
    ...names,
    ticketKey: key,
    isFirst: orderId === localOrderId(key),
    orderedAt: onServerClock(ticket.sentAtMs),
    customerName: customerName.trim() || undefined,
    customerNotes: customerNotes.trim() || undefined,
  });
  // Recorded before any of the returns below. Only an explicit true counts as printed; an
  // undefined isOnPaper is stored as false.
  noteTableTicket({ key }, { isPrinted: isOnPaper === true });
  const { tickets } = useDineInStore.getState();
  // The ticket is looked up again, because its names in the store may have changed while the
  // printer was awaited. If its order key now differs from the one just printed with, the ticket
  // is noted under the new key.
  const orderKey = tickets.find((one) => one.key === key)?.ticketNames?.orderKey;
  if (orderKey && orderKey !== names.orderKey) void noteJoinedTicket(key, orderKey);
  const { kotEnabled, printKotOnOrderSave } = usePosSettingsStore.getState();
  // No alert if printing succeeded, if either setting turns these tickets off, or if the native
  // bridge is missing.
  if (success || !kotEnabled || !printKotOnOrderSave || !isNativeAvailable()) return;
  // Whoever has a printer must know that it fails, whatever the stations print or show.
  const isAnswered = () =>
    !useDineInStore.getState().writes.some((write) => write.key === key && !write.refusal);
  const hasPrinter = !!resolveKitchenAddress();
  // Asked only when no kitchen printer is set up. A write that was refused counts as answered too,
  // so isAnswered is false only while one with this key is still open.
  if (!hasPrinter && (await isPrintedAtStations(ticket, isAnswered))) return;
  const t = currentTexts();
  const body = hasPrinter ? t.dineKotPrintBody : formatMsg(t.dineKotNoPrinterBody, { table: tableName });
  await dialogs.alert(t.dineKotPrintTitle, body);
}

/**
 * Shared by all callers: a second call while a question is open returns at once, so staff aren't
 * asked twice about the same ticket.
 */
let isAsking = false;

/** For tickets that waited for the printer when the app was closed: asks staff about each whether to print it. */
export async function askAboutLeftTickets(): Promise<void> {
  if (isAsking) return;
  isAsking = true;
  try {
    await whenTablesAreRead();
    // Searches anew after each answer instead of walking a fixed list, so it relies on
    // finishTicket to take the ticket out of the search. Otherwise the same question would come
    // back.
    for (let ticket = findLeftTicket(); ticket; ticket = findLeftTicket()) {
      const t = currentTexts();
      const { tableName: table, lines: items, sentAtMs } = ticket;
      const values = { table, time: formatDeviceTime(sentAtMs), dishes: countedDishes(items) };
      const answers = { cancel: t.saleLeftSkip, confirm: t.saleLeftPrint };
      const isWanted = await userConfirms(t.dineKotPrintTitle, formatMsg(t.dineKotLeftBody, values), answers);
      // Signing out closes the question as if it were cancelled. That is no answer: the ticket must stay.
      if (!AuthSessionManager.isAuthenticated()) return;
      // A ticket that staff decline is finished as well, with a step that prints nothing.
      await finishTicket(ticket, isWanted ? printTableTicket : () => undefined);
    }
  } finally {
    // Also reached by the return after signing out and by errors; without it, no later call could
    // ask again.
    isAsking = false;
  }
}
