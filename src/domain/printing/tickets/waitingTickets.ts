import type { PosOrderItem } from '@/domain/orders/types';
import { isGuestTicket } from './dispatchKeys';
import { LocalPrintStore } from './localPrintStore';
import { containsLines } from './orderLines';
import {
  claimPrintJobOnBackend,
  fetchPendingPrintJobs,
  releasePrintJobClaim,
  reportPrinted,
} from './printJobs';
import { POLL_REPORT } from './ticketRequest';
import type { QrKotDispatchKey, ServerPrintJob } from './types';

/**
 * Tickets that somebody prints by hand, or has printed. If this device was about to print one by itself, between two tries
 * at a printer that is just being switched on, it gives up.
 */
export const takenByHand = new Set<QrKotDispatchKey>();

/**
 * Prints dishes of an order by hand. Tickets that would bring the same dishes by themselves, as soon as the printer is on
 * again, are held meanwhile and count as printed with it, or the kitchen would cook them twice.
 */
export async function printInPlaceOfWaiting(
  orderId: string,
  items: readonly PosOrderItem[],
  print: () => Promise<boolean>,
): Promise<boolean> {
  const jobs = await fetchPendingPrintJobs({ orderId }).catch(() => []);
  const covered = jobs.filter(
    (job) =>
      job.id &&
      isGuestTicket(job.dispatchKey) &&
      job.kotType !== 'CANCEL' &&
      job.items !== null &&
      containsLines(items, job.items),
  );
  const held: ServerPrintJob[] = [];
  await Promise.all(
    covered.map(async (job) => {
      takenByHand.add(job.dispatchKey);
      // Without an answer the ticket may be free. It is held all the same: then at least this device doesn't print it twice.
      if ((await claimPrintJobOnBackend(job.id, job.dispatchKey)) === false) {
        takenByHand.delete(job.dispatchKey);
        return;
      }
      await LocalPrintStore.markPrinting(job.dispatchKey, job.id, { failures: job.retryCount });
      held.push(job);
    }),
  );
  const isPrinted = await print();
  await Promise.all(held.map((job) => (isPrinted ? settle(job) : letGo(job))));
  return isPrinted;
}

async function settle({ id, dispatchKey }: ServerPrintJob): Promise<void> {
  await LocalPrintStore.markPrinted(dispatchKey, id);
  await reportPrinted(id, POLL_REPORT);
}

async function letGo({ id, dispatchKey }: ServerPrintJob): Promise<void> {
  takenByHand.delete(dispatchKey);
  await LocalPrintStore.markFailed(dispatchKey, 'reprint_failed', id);
  await releasePrintJobClaim(dispatchKey);
}
