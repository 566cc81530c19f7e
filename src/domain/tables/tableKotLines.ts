import type { CartLine, PosOrder } from '@/domain/orders/types';
import { isServerId } from '@/utils/ids';
import { textOf } from '@/utils/serverValues';
import { acceptedLines, rowOf, writesOf } from './dineIn/dineInRows';
import { useDineInStore } from './dineIn/dineInStore';
import { fetchOrder } from './runningOrder';

interface TicketOf {
  tableId: string;
  /** Also "local:…", of an order that the server doesn't have yet. */
  orderId: string;
  /** The order, where the caller has it. */
  order?: PosOrder | null;
}

/**
 * The lines of a table's order for a kitchen ticket, equal ones added up: of this very order, never of another one at the
 * table. Empty when they can't be had.
 */
export async function resolveKotLinesForTableOrder({
  tableId,
  orderId,
  order,
}: TicketOf): Promise<CartLine[]> {
  const state = useDineInStore.getState();
  const row = rowOf(state, tableId);
  const shown = row.orderId === orderId ? grouped(row.sentItems) : [];
  const known = grouped(acceptedLines(order ?? {}));
  // While lines wait for the server, only this device has the whole order.
  const isAhead = writesOf(state, orderId).length > 0;
  const lines = (isAhead ? [shown, known] : [known, shown]).find(({ length }) => length > 0);
  if (lines) return lines;
  const fetched = isServerId(orderId) && (await fetchOrder(orderId).catch(() => null));
  return fetched ? grouped(acceptedLines(fetched)) : [];
}

/** The kitchen note of the order. Staff may have changed the guest's, or emptied it. */
export function kotNoteForTableOrder({ tableId, orderId, order }: TicketOf): string | undefined {
  const row = rowOf(useDineInStore.getState(), tableId);
  return row.orderId === orderId ? row.customerNotes : order?.customerNotes;
}

/** Adds up the lines that a cook reads as the same dish: by name and notes. */
function grouped(lines: readonly CartLine[]): CartLine[] {
  const groups = new Map<string, CartLine>();
  for (const line of lines) {
    const key = [line.menuItem.name, line.notes].map((text) => textOf(text).toLowerCase()).join('|');
    const known = groups.get(key);
    groups.set(key, {
      ...(known ?? line),
      quantity: (known?.quantity ?? 0) + (Number(line.quantity) || 0),
    });
  }
  return [...groups.values()].filter(({ quantity }) => quantity > 0);
}
