import { hasTicketPrinter, isForThisDevice } from './deviceRules';
import { addOnKeyPrefix, isManualTicket } from './dispatchKeys';
import { guardedPrint } from './guardedPrint';
import { LocalPrintStore } from './localPrintStore';
import { isQrKotPrintInFlight } from './printGates';
import { fetchPendingPrintJobByDispatchKey } from './printJobs';
import { buildGuaranteedQrKotPayload } from './requestCompletion';
import { readTicketRequest } from './ticketRequest';
import type {
  PrintAnswer,
  QrKotDispatchKey,
  QrKotPrintPayload,
  ServerPrintJob,
  TicketRequest,
} from './types';

/** Milliseconds from the start; one attempt more is made at once. */
const ADD_ON_DELAYS = [500, 1_500, 4_000, 8_000, 15_000, 25_000, 50_000, 90_000];
const DELAYS = [1_000, 3_000, 8_000, 15_000, 30_000, 60_000];

/** What is still to come of each ticket's escalation. */
const escalations = new Map<QrKotDispatchKey, ReturnType<typeof setTimeout>[]>();

/** Prints a ticket through all guards. When that fails and nothing tries it again yet, an escalation does. */
export async function runQrKotPrintDetailed(payload: QrKotPrintPayload): Promise<PrintAnswer> {
  const ticket = readTicketRequest(payload);
  const { answer, escalation } = await guardedPrint(ticket);
  if (answer === 'printed') cancelQrKotEscalation(ticket.dispatchKey);
  else if (escalation && !escalations.has(ticket.dispatchKey)) {
    escalateQrKotPrint(ticket, ticket.dispatchKey, escalation);
  }
  return answer;
}

export const runQrKotPrint = async (payload: QrKotPrintPayload): Promise<boolean> =>
  (await runQrKotPrintDetailed(payload)) === 'printed';

/** Prints a ticket of the server's list. */
export async function printGuaranteedQrKotJobDetailed(job: ServerPrintJob): Promise<PrintAnswer> {
  const ticket = await buildGuaranteedQrKotPayload(job);
  return ticket ? runQrKotPrintDetailed({ ...ticket, reason: 'guaranteed_print_job_poll' }) : 'failed';
}

/**
 * Tries a ticket again, now and then ever more seldom, until it is printed or the last attempt has run; the poll goes on
 * after that. A running escalation of the ticket starts anew.
 */
export function escalateQrKotPrint(
  payload: QrKotPrintPayload,
  dispatchKey: QrKotDispatchKey,
  reason = 'orderAddOn',
): void {
  const key = dispatchKey.trim();
  const ticket = { ...readTicketRequest(payload), dispatchKey: key };
  // Who asked for a reprint has been told that it failed, and asks again: two of them would come out.
  if (!key || isManualTicket(key) || !isForThisDevice(ticket)) return;
  cancelQrKotEscalation(key);

  const delays = ticket.kotType === 'ADD' ? ADD_ON_DELAYS : DELAYS;
  const timers = delays.map((delayMs) =>
    setTimeout(() => {
      if (delayMs === delays.at(-1)) escalations.delete(key);
      void attemptKotRecovery(ticket, reason);
    }, delayMs),
  );
  escalations.set(key, timers);
  void attemptKotRecovery(ticket, reason);
}

async function attemptKotRecovery(ticket: TicketRequest, reason: string): Promise<void> {
  const { dispatchKey, printJobId, force } = ticket;
  if (!hasTicketPrinter() || isQrKotPrintInFlight(dispatchKey)) return;
  if (!isForThisDevice(ticket) || (await LocalPrintStore.isPrinted(dispatchKey))) {
    return cancelQrKotEscalation(dispatchKey);
  }
  const job = await fetchPendingPrintJobByDispatchKey(dispatchKey);
  // Another device has printed it, or nobody wants it any more.
  if (job === null && printJobId) return cancelQrKotEscalation(dispatchKey);

  const request = job ? await buildGuaranteedQrKotPayload(job) : ticket;
  // These attempts are the escalation, so their failures start no other.
  const outcome =
    request &&
    (await guardedPrint({
      ...request,
      force,
      reason: `kot_escalation_${reason}`,
      isAttempt: true,
    }));
  if (outcome?.answer === 'printed') cancelQrKotEscalation(dispatchKey);
}

/** An attempt that is under way runs to its end. */
export function cancelQrKotEscalation(key: QrKotDispatchKey): void {
  for (const timer of escalations.get(key.trim()) ?? []) clearTimeout(timer);
  escalations.delete(key.trim());
}

/** Leaves an order's additions, except one, to the poll. */
export function cancelQrKotEscalationsForOrder(orderId: string, sparedKey = ''): void {
  const prefix = addOnKeyPrefix(orderId.trim());
  for (const key of [...escalations.keys()]) {
    if (key.startsWith(prefix) && key !== sparedKey.trim()) cancelQrKotEscalation(key);
  }
}
