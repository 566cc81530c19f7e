import { isRecord } from '@/utils/serverValues';
import type { PosOrder } from './types';

/** The orders of a list's reply body, whatever they are wrapped in. */
export function readOrderList(body: unknown): PosOrder[] {
  const list = isRecord(body) ? (body.data ?? body.orders) : body;
  return Array.isArray(list) ? list.filter(isRecord) : [];
}

/** The order that a write's reply body carries; null when it has none. */
export function readOrder(body: unknown): PosOrder | null {
  const order = isRecord(body) ? (body.data ?? body.order) : null;
  return isRecord(order) ? order : null;
}

/** The same for a creation, whose reply may also be the bare order. */
export function readCreatedOrder(body: unknown): PosOrder | null {
  return readOrder(body) ?? (isRecord(body) && body._id ? body : null);
}
