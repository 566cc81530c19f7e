import type { World } from '../core/world';
import { isGuestTicket, ticketLines } from './tickets';
import type { PrintJob } from './types';

/** A push service takes no larger message. */
const maxPushBytes = 3500;

interface Announcement {
  /** The ticket was announced before and still nobody printed it. */
  isRepeat?: boolean;
}

/** Tells every device of a ticket, by socket and by push message. */
export function announceTicket(world: World, job: PrintJob, { isRepeat = false }: Announcement = {}): void {
  const { restaurantId, _id, orderId, orderNumber, kotType, dispatchKey, version, extensionNo } = job;
  const { tableName, customerName, actorUserId } = job;
  const lines = ticketLines(world, job);
  const payload = {
    orderId,
    orderNumber,
    dispatchKey,
    printJobId: _id,
    kotType,
    tableName,
    customerName,
    lines,
    ...(kotType === 'ADD' && { addOnItems: lines }),
    version,
    extensionNo,
    ...(actorUserId && { actorUserId }),
    ...(isRepeat && { reason: 'renotify', deliveryMode: 'retry', suppressUserAlert: true }),
  };
  if (!isRepeat) world.events.toRestaurant(restaurantId, 'kotPrintRequested', payload);
  world.events.toRestaurant(restaurantId, 'qrKotJobReady', payload);

  // A station's own tickets need no push message: its cook has the board open.
  if (!isGuestTicket(job)) return;
  const kotPayload = JSON.stringify(payload);
  world.push.send(restaurantId, {
    type: 'QR_ORDER',
    orderEvent: kotType === 'ADD' ? 'QR_ORDER_ADD_ITEMS' : 'QR_ORDER_CREATED',
    orderId,
    printJobId: _id,
    dispatchKey,
    kotType,
    tableName,
    customerName,
    orderVersion: String(version),
    extensionNo: String(extensionNo),
    ...(Buffer.byteLength(kotPayload) <= maxPushBytes && { kotPayload }),
    ...(isRepeat && { suppressUserAlert: 'true', deliveryMode: 'retry' }),
  });
}
