import type { PosOrder } from '@/domain/orders/types';
import { orderWithinHoursAgo } from './search';
import { isWaitingOrder } from './tabs';
import { isOnCredit } from './withoutTable';

const DAY_HOURS = 24;
/** How long lists keep an order that still waits for an answer or for money. */
export const WEEK_HOURS = 168;
/** Regular customers pay at the end of the month, and some days later. */
const CREDIT_HOURS = 40 * DAY_HOURS;

/** Made in the last hours, or made ahead for a later time than these began. */
export const isOfLastHours = (order: PosOrder, hours: number): boolean =>
  orderWithinHoursAgo(order, hours) ||
  (!!order.scheduledAt && orderWithinHoursAgo({ createdAt: order.scheduledAt }, hours));

/**
 * A list of a whole day also has older orders that still wait for an answer or for money: staff would find them nowhere
 * else.
 */
export const isListedFor = (order: PosOrder, hours: number): boolean =>
  isOfLastHours(order, hours) ||
  (hours >= DAY_HOURS &&
    isWaitingOrder(order) &&
    orderWithinHoursAgo(order, isOnCredit(order) ? CREDIT_HOURS : WEEK_HOURS));
