import { newestFirst } from '../core/store';
import { hourMs, minuteMs } from '../core/time';
import type { World } from '../core/world';
import { hasEnded, kitchenLines, linesBeyond, mergedLines, placeLabel } from '../orders/rules';
import type { Order, OrderLine } from '../orders/types';
import { claimOf } from './claims';
import type { KotType, PrintJob } from './types';

/** Nobody wants a ticket of food that was ordered so long ago. */
const staleMs = 4 * hourMs;

export const guestTicketKey = (orderId: string, kotType: KotType, version: number): string =>
  `qr-kot:${orderId}:${kotType === 'NEW' ? kotType : `${kotType}:${version}`}`;

/** Tickets of what guests ordered; the others are printed in a kitchen for what staff sent there. */
export const isGuestTicket = (job: PrintJob): boolean => job.dispatchKey.startsWith('qr-kot:');

export const isOpenTicket = (job: PrintJob) => job.state === 'PENDING' || job.state === 'FAILED';

/** The ticket came out of a printer, or is coming out of it at this moment. */
export const isOnPaper = (world: World, job: PrintJob): boolean =>
  job.state === 'PRINTED' ||
  (isOpenTicket(job) && claimOf(world, job.restaurantId, job.dispatchKey) !== undefined);

/** The tickets that still have to be printed, newest first. */
export function openTickets(world: World, restaurantId: string): PrintJob[] {
  const open = world.printJobs.all(restaurantId).filter(isOpenTicket);
  const isStale = (job: PrintJob) => world.now() - Date.parse(job.createdAt) > staleMs;
  for (const job of open.filter(isStale)) {
    world.printJobs.patch(job, { state: 'CLOSED', failureReason: 'STALE_JOB_EXPIRED' });
  }
  return newestFirst(open.filter(isOpenTicket));
}

/**
 * Dishes that were ordered and paid half an hour ago have been eaten, though no ticket was printed. A new printer must not
 * print them now.
 */
const eatenMs = 30 * minuteMs;

/** The open tickets that devices are to print. */
export const ticketsToPrint = (world: World, restaurantId: string): PrintJob[] =>
  openTickets(world, restaurantId).filter((job) => {
    const order = world.orders.find(restaurantId, job.orderId);
    const isOver = job.kotType !== 'CANCEL' && order !== undefined && hasEnded(order);
    return !isOver || world.now() - Date.parse(job.createdAt) <= eatenMs;
  });

const openGuestTickets = (world: World, { restaurantId, _id }: Order): PrintJob[] =>
  openTickets(world, restaurantId).filter(
    (job) => job.orderId === _id && isGuestTicket(job) && job.kotType !== 'CANCEL',
  );

/** Lines that other tickets of the order will print. Older add-on tickets that no device has claimed don't count. */
function linesOfOthers(world: World, order: Order, job: PrintJob): OrderLine[] {
  return openGuestTickets(world, order).flatMap((other) => {
    const claim = claimOf(world, job.restaurantId, other.dispatchKey);
    const isOlderAddOn = other.kotType === 'ADD' && other.version < job.version;
    if (other === job || (isOlderAddOn && !claim)) return [];
    return claim?.lines ?? other.ownItems;
  });
}

/** Keeps what the ticket holds now, until its device reports on it or loses the claim. */
export function fixLines(world: World, restaurantId: string, claimKey: string): void {
  const claim = claimOf(world, restaurantId, claimKey);
  const job = world.printJobs.all(restaurantId).find((one) => one.dispatchKey === claimKey);
  if (claim && job && !claim.lines) world.printClaims.patch(claim, { lines: ticketLines(world, job) });
}

/** What the ticket holds if it is printed now. */
export function ticketLines(world: World, job: PrintJob): OrderLine[] {
  const inPrint = claimOf(world, job.restaurantId, job.dispatchKey)?.lines;
  if (inPrint) return inPrint;
  const isOwnOnly = job.kotType !== 'ADD' || !isGuestTicket(job) || world.options.addOnJobItems === 'own';
  const order = world.orders.find(job.restaurantId, job.orderId);
  if (isOwnOnly || !order) return job.ownItems;
  // A device leaves older add-on tickets out when there is a newer one, so the newer one holds their lines too.
  const known = mergedLines(order.lastPrintedItems, linesOfOthers(world, order, job));
  return linesBeyond(kitchenLines(order), known);
}

export interface NewTicket
  extends Pick<PrintJob, 'kotType' | 'dispatchKey' | 'version' | 'kotPrinter' | 'kotPrinted'> {
  lines: OrderLine[];
  actorUserId: string | null;
  /** When its dishes were ordered; by default now. */
  createdAt?: string;
}

/** One ticket for each key, ever: a known key gives the ticket that is there. */
export function queueTicket(world: World, order: Order, ticket: NewTicket): PrintJob {
  const { restaurantId } = order;
  const { kotType, dispatchKey, version, lines, actorUserId, createdAt, kotPrinter, kotPrinted } = ticket;
  const known = world.printJobs.all(restaurantId).find((job) => job.dispatchKey === dispatchKey);
  return (
    known ??
    world.printJobs.insert({
      restaurantId,
      orderId: order._id,
      orderNumber: order.orderNumber,
      kotType,
      dispatchKey,
      version,
      extensionNo: version - 1,
      tableName: placeLabel(order),
      customerName: order.customerName,
      kotPrinter,
      kotPrinted,
      ownItems: lines,
      retryCount: 0,
      failureReason: null,
      state: 'PENDING',
      actorUserId,
      repeatsSent: 0,
      ...(createdAt && { createdAt }),
    })
  );
}

/**
 * Takes off the order's tickets what nobody wants any more, for good: a guest may order the same dish again, and that gets
 * a ticket of its own. `dropped`: lines that no ticket has printed. Tickets that hold nothing then are closed.
 */
export function trimTickets(world: World, order: Order, dropped: OrderLine[]): void {
  const wanted = kitchenLines(order);
  let excess = dropped;
  for (const job of openTickets(world, order.restaurantId)) {
    if (job.orderId !== order._id || job.kotType === 'CANCEL') continue;
    const isShared = isGuestTicket(job) && !isOnPaper(world, job);
    const unwanted = isShared ? excess : linesBeyond(job.ownItems, wanted);
    const ownItems = linesBeyond(job.ownItems, unwanted);
    if (isShared) excess = linesBeyond(excess, job.ownItems);
    world.printJobs.patch(job, ownItems.length > 0 ? { ownItems } : { state: 'CLOSED' });
  }
}

/** Lines that came out of a printer, or are coming out of it at this moment. */
export function linesOnPaper(world: World, order: Order): OrderLine[] {
  const inPrint = openGuestTickets(world, order).filter((job) =>
    claimOf(world, order.restaurantId, job.dispatchKey),
  );
  return mergedLines(order.lastPrintedItems, ...inPrint.map((job) => ticketLines(world, job)));
}

export function ticketView(world: World, job: PrintJob) {
  const isClaimed = claimOf(world, job.restaurantId, job.dispatchKey) !== undefined;
  const { _id, orderId, orderNumber, kotType, dispatchKey, version, tableName, customerName } = job;
  return {
    _id,
    orderId,
    orderNumber,
    kotType,
    dispatchKey,
    version,
    tableName,
    customerName,
    kotPrinter: job.kotPrinter,
    kotPrinted: job.kotPrinted,
    createdAt: job.createdAt,
    retryCount: job.retryCount,
    failureReason: job.failureReason,
    status: isClaimed ? 'PROCESSING' : job.state,
    payload: {
      kotType,
      dispatchKey,
      items: ticketLines(world, job),
      orderVersion: version,
      version,
      extensionNo: job.extensionNo,
      customerName,
      tableName,
    },
  };
}
