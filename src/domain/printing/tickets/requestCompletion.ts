import { orderAPI } from '@/domain/orders/api';
import { textOf } from '@/domain/orders/rules/fields';
import type { PosOrder } from '@/domain/orders/types';
import { isRecord, unwrapData } from '@/utils/serverValues';
import { buildQrKotDispatchKey } from './dispatchKeys';
import { qrKotExtensionNo } from './guestSegments';
import { customerNameOf, itemsOfOrder, orderVersion, tableNameFromOrder } from './orderLines';
import { fetchPendingPrintJobByDispatchKey, fetchPendingPrintJobById } from './printJobs';
import { POLL_REPORT, printableLines, readTicketRequest } from './ticketRequest';
import type { QrKotPrintPayload, ServerPrintJob, TicketRequest } from './types';

/*
 * Requests to print often come without their lines: a push message has little room, an event may name only the order.
 * What is missing comes from the server, whose print job knows best what the ticket holds. A look-up that fails finds
 * nothing.
 */

export async function fetchOrder(orderId: string): Promise<PosOrder | null> {
  if (!orderId.trim()) return null;
  const body = await orderAPI.getOrder(orderId.trim()).then(
    ({ data }) => unwrapData(data),
    () => null,
  );
  return isRecord(body) ? (body as PosOrder) : null;
}

/** The request that a server's print job stands for; null when there is nothing on it, or nobody knows what. */
export async function buildGuaranteedQrKotPayload(job: ServerPrintJob): Promise<TicketRequest | null> {
  if (!job.orderId) return null;
  const order = job.items?.length ? null : await fetchOrder(job.orderId);
  const items = order ? itemsOfOrder(order, job.kotType, job.version) : job.items;
  const request = readTicketRequest({
    ...job,
    printJobId: job.id,
    orderNumber: job.orderNumber || order?.orderNumber,
    extensionNo: job.extensionNo || (qrKotExtensionNo(job.kotType, job.version) ?? undefined),
    customerName: job.customerName || customerNameOf(order),
    tableName: job.tableName || (order ? tableNameFromOrder(order) : ''),
    lines: items ?? [],
    report: { ...POLL_REPORT, retryCount: job.retryCount },
  });
  return request.lines.length > 0 ? request : null;
}

/** Fills in what the request lacks, from the first source that has lines; without any it comes back as it was. */
export async function enrichQrKotPayloadIfNeeded(payload: QrKotPrintPayload): Promise<TicketRequest> {
  const request = readTicketRequest(payload);
  if (request.lines.length > 0) return { ...request, dispatchKey: keyOf(request) };

  const added = request.kotType === 'ADD' ? printableLines(request.addOnItems) : [];
  if (added.length > 0) return { ...request, dispatchKey: keyOf(request), lines: added };

  const { printJobId, orderId, dispatchKey, reason } = request;
  const job =
    (await fetchPendingPrintJobById(printJobId, orderId)) ??
    (await fetchPendingPrintJobByDispatchKey(dispatchKey));
  const built = job && (await buildGuaranteedQrKotPayload(job));
  if (built) return { ...request, ...withoutBlanks(built), reason };

  const order = await fetchOrder(orderId);
  return (order && fromOrder(request, order)) ?? request;
}

function fromOrder(request: TicketRequest, order: PosOrder): TicketRequest | null {
  const version = request.version || orderVersion(order);
  const lines = printableLines(itemsOfOrder(order, request.kotType, version));
  if (lines.length === 0) return null;
  return {
    ...request,
    version,
    dispatchKey: keyOf({ ...request, version }),
    tableName: request.tableName || tableNameFromOrder(order),
    customerName: request.customerName || customerNameOf(order),
    orderNumber: request.orderNumber || textOf(order.orderNumber),
    lines,
  };
}

/** The key that the server gives the same ticket; '' when that can't be told. */
function keyOf({ dispatchKey, orderId, kotType, version }: TicketRequest): string {
  const isKnown = orderId !== '' && (kotType === 'NEW' || version > 0);
  return dispatchKey || (isKnown ? buildQrKotDispatchKey(orderId, kotType, version) : '');
}

const withoutBlanks = (request: TicketRequest): Partial<TicketRequest> =>
  Object.fromEntries(Object.entries(request).filter(([, value]) => value));

/** The guest's name for the ticket; '' when it has none. Reads the order only when neither argument knows it. */
export async function resolveQrKotCustomerName(
  { customerName, orderId }: { customerName?: string; orderId?: string },
  order?: PosOrder | null,
): Promise<string> {
  return textOf(customerName) || customerNameOf(order ?? (await fetchOrder(textOf(orderId))));
}
