import { orderAPI } from '@/domain/orders/api';
import { statusOf } from '@/domain/orders/rules/fields';
import type { PosOrder, PosOrderItem } from '@/domain/orders/types';
import { askAgainIfLost } from '@/server/http/askAgainIfLost';
import { getHttpStatus, isRefusal } from '@/server/http/errors';
import { isRecord, textOf, unwrapData } from '@/utils/serverValues';
import { buildQrKotDispatchKey, isManualTicket } from './dispatchKeys';
import { addOnOf, qrKotExtensionNo } from './guestSegments';
import { withHead } from './orderHead';
import { itemsOfOrder, orderVersion } from './orderLines';
import { fetchPendingPrintJobByDispatchKey, fetchPendingPrintJobById, reportSuperseded } from './printJobs';
import { BROKEN_OFF, POLL_REPORT, printableLines, readTicketRequest } from './ticketRequest';
import type { QrKotPrintPayload, ServerPrintJob, TicketRequest } from './types';

/*
 * Requests to print often come without their lines: a push message has little room, an event may name only the order.
 * What is missing comes from the server, whose print job knows best what the ticket holds. A look-up that fails finds
 * nothing.
 */

/** Null when the restaurant has no such order, undefined when the server can't tell. */
export async function fetchOrder(orderId: string): Promise<PosOrder | null | undefined> {
  if (!orderId.trim()) return null;
  try {
    const { data } = await askAgainIfLost((timeout) =>
      orderAPI.getOrder(orderId.trim(), { timeout, __goesAtOnce: true }),
    );
    const order = unwrapData(data);
    return isRecord(order) ? (order as PosOrder) : null;
  } catch (error) {
    return isRefusal(error) ? null : undefined;
  }
}

/** The request that a server's print job stands for, as far as the job tells. */
export const ticketOfJob = (job: ServerPrintJob, items = job.items): TicketRequest =>
  readTicketRequest({
    ...job,
    printJobId: job.id,
    extensionNo: job.extensionNo || (qrKotExtensionNo(job.kotType, job.version) ?? undefined),
    lines: items ?? [],
    report: { ...POLL_REPORT, retryCount: job.retryCount },
  });

/** The same with all that its order tells; null when there is nothing on it, or nobody knows what. */
export async function buildGuaranteedQrKotPayload(job: ServerPrintJob): Promise<TicketRequest | null> {
  if (!job.orderId) return null;
  const order = job.items?.length ? null : await fetchOrder(job.orderId);
  const items = order ? itemsOfOrder(order, job.kotType, job.version) : job.items;
  const request = withHead(ticketOfJob(job, items), order);
  return request.lines.length > 0 ? request : null;
}

/** Fills in what the request lacks, from the first source that has lines; without any it comes back as it was. */
export async function enrichQrKotPayloadIfNeeded(payload: QrKotPrintPayload): Promise<TicketRequest> {
  const request = readTicketRequest(payload);
  if (request.lines.length > 0) return { ...request, dispatchKey: keyOf(request) };

  const added = request.kotType === 'ADD' ? printableLines(request.addOnItems) : [];
  if (added.length > 0) return { ...request, dispatchKey: keyOf(request), lines: added };

  const { printJobId, orderId, dispatchKey } = request;
  const job =
    (await fetchPendingPrintJobById(printJobId, orderId)) ??
    (await fetchPendingPrintJobByDispatchKey(dispatchKey).catch(() => null));
  const built = job && (await buildGuaranteedQrKotPayload(job));
  if (built) return { ...request, ...withoutBlanks(built) };

  const order = await fetchOrder(orderId);
  return (order && fromOrder(request, order)) ?? request;
}

function fromOrder(request: TicketRequest, order: PosOrder): TicketRequest | null {
  const version = request.version || orderVersion(order);
  const lines = printableLines(itemsOfOrder(order, request.kotType, version));
  if (lines.length === 0) return null;
  return withHead({ ...request, version, dispatchKey: keyOf({ ...request, version }), lines }, order);
}

/** The key that the server gives the same ticket; '' when that can't be told. */
function keyOf({ dispatchKey, orderId, kotType, version }: TicketRequest): string {
  const isKnown = orderId !== '' && (kotType === 'NEW' || version > 0);
  return dispatchKey || (isKnown ? buildQrKotDispatchKey(orderId, kotType, version) : '');
}

const withoutBlanks = (request: TicketRequest): Partial<TicketRequest> =>
  Object.fromEntries(Object.entries(request).filter(([, value]) => value));

/**
 * Printed when the guest's note could not be read. The ticket doesn't wait for it, but the note may tell of an allergy, so
 * the kitchen must know that it is missing.
 */
const UNKNOWN_NOTE = 'GUEST NOTE NOT LOADED - CHECK THE ORDER';

const MAY_BE_COOKED = 'MAY BE COOKED - CHECK THE ORDER';

/** A cook who marks an order ready sooner than this after it came has hardly seen it. */
const UNSEEN_MS = 60_000;

/**
 * While the ticket waited for its printer, its dishes may have been cooked from the kitchen's board: on paper they would be
 * cooked again. An order's first dishes are left out then. An addition is printed with a warning: it may have come the
 * moment before the cook's tap, which counts for all dishes of the order, and the server doesn't tell when that was.
 */
function itemsLeft({ items, kotType, createdAt }: ServerPrintJob, order: PosOrder | null | undefined) {
  const ready = order?.items?.filter((line) => line._id && statusOf(line) === 'ready');
  const ids = new Set(ready?.map(({ _id }) => _id));
  const isCooked = ({ _id }: PosOrderItem) => ids.has(_id);
  const isSeen = Date.parse(textOf(order?.updatedAt)) - Date.parse(createdAt) > UNSEEN_MS;
  const left = kotType === 'NEW' && isSeen ? items?.filter((line) => !isCooked(line)) : items;
  return { items: left, notice: left?.some(isCooked) ? MAY_BE_COOKED : '' };
}

/** What the server knows of a ticket. */
export interface Findings {
  /** Null: it is settled, or has no job. Undefined: the server doesn't tell. */
  job: ServerPrintJob | null | undefined;
  /** The same of its order. Null also when nothing is missing that it could tell. */
  order: PosOrder | null | undefined;
  isServerThere: boolean;
}

export async function findJob(dispatchKey: string): Promise<Pick<Findings, 'job' | 'isServerThere'>> {
  if (isManualTicket(dispatchKey)) return { job: null, isServerThere: true };
  try {
    return { job: await fetchPendingPrintJobByDispatchKey(dispatchKey), isServerThere: true };
  } catch (error) {
    return { job: undefined, isServerThere: getHttpStatus(error) !== null };
  }
}

export async function findTicket({ dispatchKey, orderId, customerNotes }: TicketRequest): Promise<Findings> {
  const isOrderKnown = customerNotes !== null;
  const [found, order] = await Promise.all([findJob(dispatchKey), isOrderKnown ? null : fetchOrder(orderId)]);
  return { ...found, order };
}

/**
 * The ticket as the server has it now that it is claimed; null when it isn't to be printed, or not now. It may have been
 * settled since it was announced. And until tickets are claimed, dishes of several additions can move between them: printed
 * as announced, some would come twice and others never. Staff who ask for a ticket get it without the server too.
 */
export async function completeClaimed(
  ticket: TicketRequest,
  found?: Findings,
): Promise<TicketRequest | null> {
  const { printJobId, force } = ticket;
  const isOrderKnown = ticket.customerNotes !== null;
  const { job, order, isServerThere } = found ?? (await findTicket(ticket));
  // A server that can't be reached wouldn't hear of the paper either, and would have another device print the ticket some
  // minutes later. One that answers, and only can't list its jobs, is no reason to wait: that may last all evening.
  if (!isServerThere && !force) return null;
  const { items, notice } = job && !force ? itemsLeft(job, order) : { items: job?.items, notice: '' };
  // Its "CANCELLED" ticket has come out by now, or is about to: cooks would take this one for news.
  const isCancelled = !force && ticket.kotType !== 'CANCEL' && statusOf(order ?? {}) === 'cancelled';
  if (job && (isCancelled || items?.length === 0)) void reportSuperseded(job.id, job);
  if (isCancelled) return null;
  const lines = items ? printableLines(items) : ticket.lines;
  if (lines.length === 0) return null;
  // A ticket that was settled is printed only for somebody who asks for it, and only in its own restaurant.
  const isSettled = job === null && printJobId !== '';
  if (isSettled && (!force || (!isOrderKnown && order === null))) return null;
  // The guest's order, or addition, tells when he ordered. The job is younger: it is made when staff accept.
  const ordered = { NEW: order, ADD: addOnOf(order, ticket.version), CANCEL: null }[ticket.kotType];
  const orderedAt = ticket.orderedAt || textOf(ordered?.createdAt) || textOf(job?.createdAt);
  const isWhole = ticket.isWhole && !job?.items;
  const report = {
    ...ticket.report,
    ...(job && { retryCount: job.retryCount }),
    ...(job?.failureReason === BROKEN_OFF && { failureReason: BROKEN_OFF }),
  };
  const known = { ...ticket, orderedAt, lines, isWhole, report, notice: notice || ticket.notice };
  const complete = withHead(known, order);
  const unreadNotes = order === undefined ? (ticket.toldNotes ?? UNKNOWN_NOTE) : '';
  return { ...complete, customerNotes: complete.customerNotes ?? unreadNotes };
}
