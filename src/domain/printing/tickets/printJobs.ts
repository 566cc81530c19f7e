import { givenName } from '@/domain/orders/rules/printableNames';
import { getNativeDeviceId } from '@/platform/deviceId';
import { apiClient, apiPath } from '@/server/http';
import { askAgainIfLost } from '@/server/http/askAgainIfLost';
import { getAuthCancelEpoch } from '@/server/session/cancelTokens';
import { entityId } from '@/utils/ids';
import { pause } from '@/utils/pause';
import { isRecord, readText, textOf, type UnknownRecord } from '@/utils/serverValues';
import { succeeds } from '@/utils/succeeds';
import { buildQrKotDispatchKey, isManualTicket, ticketKindOf } from './dispatchKeys';
import type { JobReport, QrKotDispatchKey, ServerPrintJob } from './types';

/*
 * The server's list of tickets to print, and the claims by which only one device prints each of them. Without a network
 * these requests fail: none of them is of use later.
 */

const DIRECT = { __skipOfflineQueue: true };
const PAGE = 50;
const RELEASE_TRIES = 3;
const RELEASE_PAUSE_MS = 400;

export interface PrintJobFilter {
  dispatchKey?: QrKotDispatchKey;
  orderId?: string;
}

function readPrintJob(record: UnknownRecord): ServerPrintJob {
  const payload = isRecord(record.payload) ? record.payload : {};
  const orderId = textOf(record.orderId);
  const kotType = ticketKindOf(record.kotType ?? payload.kotType);
  const version = Number(record.version ?? payload.orderVersion ?? payload.version) || 0;
  return {
    id: entityId(record).trim(),
    orderId,
    orderNumber: textOf(record.orderNumber),
    kotType,
    dispatchKey:
      readText(record.dispatchKey) ||
      readText(payload.dispatchKey) ||
      (orderId && buildQrKotDispatchKey(orderId, kotType, version || undefined)),
    version,
    extensionNo: Number(payload.extensionNo) || 0,
    tableName: textOf(record.tableName ?? payload.tableName),
    customerName: givenName(payload.customerName ?? record.customerName),
    kotPrinter: textOf(record.kotPrinter),
    kotPrinted: record.kotPrinted === true,
    isClaimed: record.status === 'PROCESSING',
    items: Array.isArray(payload.items) ? payload.items : null,
    createdAt: textOf(record.createdAt),
    retryCount: Math.max(0, Number(record.retryCount) || 0),
    failureReason: textOf(record.failureReason),
    session: getAuthCancelEpoch(),
  };
}

/** The tickets that still have to be printed, at most 50. Rejects when the server can't be asked. */
export async function fetchPendingPrintJobs(filter: PrintJobFilter = {}): Promise<ServerPrintJob[]> {
  const dispatchKey = filter.dispatchKey?.trim() || undefined;
  const orderId = filter.orderId?.trim() || undefined;
  const params = { limit: PAGE, dispatchKey, orderId };
  const { data: body } = await askAgainIfLost((timeout) =>
    apiClient.get('/print-jobs/pending', { params, timeout, __goesAtOnce: true, ...DIRECT }),
  );
  const jobs = isRecord(body) && Array.isArray(body.data) ? body.data : [];
  return jobs.filter(isRecord).map(readPrintJob);
}

/** Null when the job isn't pending any more, or the server can't be asked. */
export async function fetchPendingPrintJobById(id: string, orderId?: string): Promise<ServerPrintJob | null> {
  if (!id.trim()) return null;
  const jobs = await fetchPendingPrintJobs({ orderId }).catch(() => []);
  return jobs.find((job) => job.id === id.trim()) ?? null;
}

/** The same by the ticket's key. Rejects when the server can't be asked. */
export async function fetchPendingPrintJobByDispatchKey(
  key: QrKotDispatchKey,
): Promise<ServerPrintJob | null> {
  const dispatchKey = key.trim();
  if (!dispatchKey) return null;
  const jobs = await fetchPendingPrintJobs({ dispatchKey });
  return jobs.find((job) => job.dispatchKey === dispatchKey) ?? null;
}

/**
 * Asks the server for the ticket. False: another device has it, or has printed it. Undefined when the server can't be asked.
 * A ticket without a key, or a reprint, needs no claim: no other device knows of it.
 */
export async function claimPrintJobOnBackend(
  printJobId: string,
  dispatchKey: QrKotDispatchKey,
): Promise<boolean | undefined> {
  const claimKey = dispatchKey.trim() || printJobId.trim();
  if (!claimKey || isManualTicket(claimKey)) return true;
  try {
    const deviceId = await getNativeDeviceId();
    const { data } = await askAgainIfLost((timeout) =>
      apiClient.post('/print-jobs/claim-key', { claimKey, deviceId }, { timeout, ...DIRECT }),
    );
    return data?.claimed === true;
  } catch {
    return undefined;
  }
}

/** Lets other devices print the ticket. Given up after three tries: the claim then runs out by itself. */
export async function releasePrintJobClaim(key: string): Promise<void> {
  const claimKey = key.trim();
  if (!claimKey || isManualTicket(claimKey)) return;
  for (let attempt = 1; attempt <= RELEASE_TRIES; attempt += 1) {
    try {
      const deviceId = await getNativeDeviceId();
      await apiClient.post('/print-jobs/release-key', { claimKey, deviceId }, DIRECT);
      return;
    } catch {
      if (attempt < RELEASE_TRIES) await pause(RELEASE_PAUSE_MS);
    }
  }
}

/** By job: those on their way, and those that the server has. Lists and events that were sent before still name the job. */
const reports = new Map<string, Promise<unknown>>();

/** If the report gets lost, the job stays pending. The next poll finds that its ticket was printed, and reports it again. */
export function reportPrinted(printJobId: string, { printerChannel }: JobReport): Promise<unknown> {
  const send = (timeout: number) =>
    apiClient.post(apiPath`/print-jobs/${printJobId}/success`, { printerChannel }, { timeout, ...DIRECT });
  const report = reports.get(printJobId) ?? askAgainIfLost(send).catch(() => reports.delete(printJobId));
  reports.set(printJobId, report);
  return report;
}

/**
 * Lets other devices print a ticket that this one has claimed and could not print. The report of a failure frees the claim
 * too, whoever holds it. So it must not follow a release: another device may have claimed the ticket by then, and a third
 * one would print it as well.
 */
export async function handBackTicket(
  { printJobId, dispatchKey }: { printJobId: string; dispatchKey: QrKotDispatchKey },
  { failureReason, retryCount = 0 }: JobReport,
): Promise<void> {
  const isReported =
    printJobId !== '' &&
    (await succeeds(
      apiClient.post(apiPath`/print-jobs/${printJobId}/fail`, { retryCount, failureReason }, DIRECT),
    ));
  if (!isReported) await releasePrintJobClaim(dispatchKey || printJobId);
}

/**
 * Closes a job on which nothing is left to print. Only for the device that has claimed it: until then the server may move
 * dishes back to it.
 */
export async function reportSuperseded(
  printJobId: string,
  { retryCount = 0 }: Pick<JobReport, 'retryCount'>,
): Promise<void> {
  const failure = { retryCount, failureReason: 'SUPERSEDED_BY_NEWER_ADD' };
  await apiClient.post(apiPath`/print-jobs/${printJobId}/fail`, failure, DIRECT).catch(() => undefined);
}

export interface RemotePrintRequest {
  orderId: string;
  kotType?: string;
  reason?: string;
  items?: readonly unknown[];
  version?: number;
}

/** Asks the server to have another device print a ticket; true when it has taken the job. Nothing calls it. */
export async function requestRemotePrintFallback(request: RemotePrintRequest): Promise<boolean> {
  const { orderId, kotType = 'NEW', reason = 'remote_print_fallback', items = [], version } = request;
  if (!orderId) return false;
  const body = { orderId, kotType, reason, ...(items.length > 0 && { items }), ...(version && { version }) };
  const options = { timeout: 15_000, ...DIRECT };
  const reply = await apiClient.post('/print-jobs/enqueue-fallback', body, options).catch(() => null);
  return reply?.data?.success === true;
}
