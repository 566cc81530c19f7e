import { onBtPrinterReconnect } from '@/domain/printers/bridge';
import { appState } from '@/platform/appState';
import { network } from '@/platform/network';
import { devWarn } from '@/platform/telemetry';
import { hasInternet } from '@/server/offline/internet';
import { getSocket } from '@/server/realtime/socket';
import { hasTicketPrinter, isForThisDevice, isKotPrintingOn } from './deviceRules';
import { addVersionFromDispatchKey } from './dispatchKeys';
import { guardedPrint } from './guardedPrint';
import { LocalPrintStore } from './localPrintStore';
import { containsLines } from './orderLines';
import { fetchPendingPrintJobs, type PrintJobFilter, reportPrinted } from './printJobs';
import { buildGuaranteedQrKotPayload } from './requestCompletion';
import { hasSendersPrinter, noteServerAway } from './samePrinter';
import { POLL_REPORT } from './ticketRequest';
import { followTicketsAhead, isFreeOfTicketsAhead } from './ticketsAhead';
import type { ServerPrintJob } from './types';

/*
 * Asks the server again and again for tickets that nobody has printed: what push messages and sockets miss, a dead app
 * left behind or a printer refused comes out here.
 */

const FAST_MS = 5_000;
const NORMAL_MS = 15_000;
const IDLE_MS = 60_000;
const STARTUP_RETRIES_MS = [2_000, 5_000, 10_000];
const MAX_KOT_PRINTS_PER_BACKGROUND_POLL = 2;

/** Jobs that ended for these reasons don't have to be printed by anybody. */
const SETTLED = ['SUPERSEDED_BY_NEWER_ADD', 'STALE_JOB_EXPIRED', 'STAFF_LOCAL_KOT'];

interface Call {
  reason: string;
  filter: PrintJobFilter;
}

let isPolling = false;
/** The last call that came during a poll: it is made after it. */
let remembered: Call | null = null;
let idlePolls = 0;
let hasFoundWork = true;
/** Ends the loop; null when it isn't running. */
let stop: (() => void) | null = null;
let nextPoll: ReturnType<typeof setTimeout> | undefined;
let nextPollAt = 0;

/** Whether somebody waits for particular tickets. All of them are printed then, otherwise only a few in each poll. */
export function isTargetedKotPoll(reason: string, filter: PrintJobFilter = {}): boolean {
  return (
    Boolean(filter.dispatchKey || filter.orderId) || /immediate|orderAddOn|fcm|notification/i.test(reason)
  );
}

const isAddOn = (job: ServerPrintJob) =>
  job.kotType === 'ADD' && job.orderId !== '' && addVersionFromDispatchKey(job.dispatchKey) > 0;

const byVersion = (a: ServerPrintJob, b: ServerPrintJob) =>
  addVersionFromDispatchKey(a.dispatchKey) - addVersionFromDispatchKey(b.dispatchKey);

const isNewerAddOn = (job: ServerPrintJob, older: ServerPrintJob) =>
  isAddOn(job) && isAddOn(older) && job.orderId === older.orderId && byVersion(older, job) < 0;

/**
 * Newest first, so that a guest who has just ordered doesn't wait behind a backlog; an order's additions in turn. One whose
 * dishes are all on a newer ticket too comes last: once that is printed, nothing is left on it.
 */
function inPrintOrder(jobs: readonly ServerPrintJob[]): ServerPrintJob[] {
  const createdAt = (job: ServerPrintJob) => Date.parse(job.createdAt) || 0;
  const sorted = [...jobs].sort((a, b) => createdAt(b) - createdAt(a));
  const isSuperseded = (older: ServerPrintJob) =>
    jobs.some(
      (job) => isNewerAddOn(job, older) && job.items && older.items && containsLines(job.items, older.items),
    );
  const superseded = new Set(jobs.filter(isSuperseded));
  const addOns = sorted
    .filter(isAddOn)
    .sort((a, b) => Number(superseded.has(a)) - Number(superseded.has(b)) || byVersion(a, b));
  return sorted.map((job) => {
    if (!isAddOn(job)) return job;
    const next = addOns.findIndex(({ orderId }) => orderId === job.orderId);
    return addOns.splice(next, 1)[0] ?? job;
  });
}

const matches = (job: ServerPrintJob, { dispatchKey, orderId }: PrintJobFilter) =>
  dispatchKey ? job.dispatchKey === dispatchKey.trim() : !orderId || job.orderId === orderId.trim();

async function poll({ reason, filter }: Call): Promise<void> {
  // While the server is away, one request is enough to find out that it is back.
  if (filter.orderId || hasInternet()) await followTicketsAhead(filter.orderId);
  const isTargeted = isTargetedKotPoll(reason, filter);
  const jobs = (await fetchPendingPrintJobs(filter)).filter(
    (job) => job.id && !SETTLED.includes(job.failureReason) && matches(job, filter) && isForThisDevice(job),
  );
  if (!isTargeted) {
    hasFoundWork = jobs.length > 0;
    idlePolls = hasFoundWork ? 0 : idlePolls + 1;
  }

  const unprinted: ServerPrintJob[] = [];
  for (const job of inPrintOrder(jobs)) {
    if (!(await isFreeOfTicketsAhead(job))) continue;
    // First the printed tickets whose report got lost: their claims run out, and then other devices would print them too.
    if (await LocalPrintStore.isPrinted(job.dispatchKey)) void reportPrinted(job.id, POLL_REPORT);
    else unprinted.push(job);
  }

  let printed = 0;
  for (const job of unprinted) {
    if (!isTargeted && printed === MAX_KOT_PRINTS_PER_BACKGROUND_POLL) return;
    const ticket = await buildGuaranteedQrKotPayload(job);
    if (!ticket) continue;
    const printing = guardedPrint(ticket);
    // Mostly its sender has printed it: on a slow line, finding that out would hold up those that nobody else prints.
    if (hasSendersPrinter(ticket)) continue;
    if ((await printing).answer === 'printed') printed += 1;
  }
}

const canDevicePrintKot = () => isKotPrintingOn() && hasTicketPrinter();

/** Prints what waits for this device. During a poll the call is only remembered. */
export async function processPendingPrintJobs(reason = 'manual', filter: PrintJobFilter = {}): Promise<void> {
  if (isPolling) {
    remembered = { reason, filter };
    return;
  }
  if (!canDevicePrintKot()) return;
  isPolling = true;
  try {
    await poll({ reason, filter });
  } catch (error) {
    noteServerAway();
    devWarn('The print jobs could not be read', error);
  } finally {
    isPolling = false;
  }
  const next = remembered;
  remembered = null;
  if (next) void processPendingPrintJobs(next.reason, next.filter);
}

/** A ticket has not come out, or is about to be listed: the next polls come quickly. */
export function expectPrintJobs(): void {
  idlePolls = 0;
  hasFoundWork = true;
  if (stop && nextPollAt > Date.now() + FAST_MS) scheduleNextPoll(FAST_MS);
}

/** Prints what waits for this device at once, and quickly what comes after it. */
export function triggerImmediatePendingPrintJobs(reason: string, filter: PrintJobFilter = {}): void {
  expectPrintJobs();
  void processPendingPrintJobs(reason, filter);
}

function nextPrintPollIntervalMs(): number {
  if (!getSocket().connected || hasFoundWork) return FAST_MS;
  return idlePolls >= 2 ? IDLE_MS : NORMAL_MS;
}

function scheduleNextPoll(delayMs: number): void {
  clearTimeout(nextPoll);
  nextPollAt = Date.now() + delayMs;
  const loop = stop;
  nextPoll = setTimeout(async () => {
    await processPendingPrintJobs(`interval_${delayMs}ms`);
    if (stop === loop && loop) scheduleNextPoll(nextPrintPollIntervalMs());
  }, delayMs);
}

/** Runs from sign-in to sign-out. */
export function startPrintQueueManager(): void {
  if (stop) return;
  idlePolls = 0;
  hasFoundWork = true;
  const retries = STARTUP_RETRIES_MS.map((delayMs) =>
    setTimeout(() => void processPendingPrintJobs('startup_recovery_retry'), delayMs),
  );
  const subscriptions = [
    appState.subscribe((state) => {
      if (state === 'active') triggerImmediatePendingPrintJobs('app_active');
    }),
    network.subscribe(({ isConnected }) => {
      if (isConnected !== false) triggerImmediatePendingPrintJobs('network_reconnect');
    }),
    onBtPrinterReconnect(() => triggerImmediatePendingPrintJobs('bt_reconnect')).remove,
  ];
  stop = () => {
    clearTimeout(nextPoll);
    retries.forEach(clearTimeout);
    for (const unsubscribe of subscriptions) unsubscribe();
  };
  scheduleNextPoll(FAST_MS);
  void processPendingPrintJobs('startup_recovery');
}

/** A poll that is under way runs to its end. */
export function stopPrintQueueManager(): void {
  stop?.();
  stop = null;
}

export const isPrintQueueManagerRunning = (): boolean => stop !== null;
