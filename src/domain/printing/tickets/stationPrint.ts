import { guardedPrint } from './guardedPrint';
import { OUTCOMES } from './outcomes';
import { expectPrintJobs, triggerImmediatePendingPrintJobs } from './queueManager';
import type { QrKotPrintPayload } from './types';

/** People who have sold at a till that prints on this device's printer. */
const sellersHere = new Set<string>();

/**
 * Prints what staff have sent to this device's station, from the event that tells of it. `seller`: whose counter sale it is;
 * '' for a table, where the same person may stand without a printer.
 */
export async function printStationTicket(
  ticket: QrKotPrintPayload & { dispatchKey: string },
  seller: string,
): Promise<void> {
  const { dispatchKey, printJobId } = ticket;
  if (!printJobId || sellersHere.has(seller)) {
    triggerImmediatePendingPrintJobs('kitchen_new_order_socket', { dispatchKey });
    return;
  }
  const outcome = await guardedPrint({ ...ticket, kotPrinter: null });
  if (outcome === OUTCOMES.sendersTurn && seller) sellersHere.add(seller);
  if (outcome.answer !== 'printed') expectPrintJobs();
}
