import type { MenuItem } from '@/domain/menu/types';
import type { CartLine, PosOrder, PosOrderItem } from '@/domain/orders/types';
import { entityId } from '@/utils/ids';
import { round2 } from '@/utils/money';
import { isRecord, listOf, readText, textOf } from '@/utils/serverValues';
import { withNotesOf } from './notes';
import { soldSize } from './printableNames';

/** True for the id of an order that the server doesn't have yet: none, or "local:" and the key of its creation. */
export function isLocalPlaceholderOrderId(orderId: string | null | undefined): boolean {
  return !orderId || String(orderId).startsWith('local:');
}

/**
 * The lines of a server's order as a table's running order holds them. "pendingGuestQrAddon" gives only what a guest
 * has added and staff have not accepted yet, when there is such an addition.
 */
export function cartLinesFromOrderPayload(
  order: PosOrder | null | undefined,
  mode: 'all' | 'pendingGuestQrAddon' = 'all',
): CartLine[] {
  const lines = Array.isArray(order?.items) ? order.items : [];
  const added =
    mode === 'pendingGuestQrAddon' && order?.guestQrAddOnPending === true
      ? lines.filter((line) => line.awaitingGuestQrAddonAccept === true)
      : [];
  return (added.length > 0 ? added : lines).map(cartLineOf);
}

function cartLineOf({ menuItem, snapshotName, quantity, price, notes }: PosOrderItem): CartLine {
  const isKnown = isRecord(menuItem) && (menuItem.name || menuItem.price != null);
  return {
    menuItem: isKnown ? asSold(menuItem, snapshotName) : { name: snapshotName || 'Item', price },
    quantity: Math.max(1, Number(quantity) || 1),
    price,
    notes: notes || '',
  };
}

/** The dish with the size that was ordered behind its names, as in a cart. */
function asSold(menuItem: MenuItem, snapshotName: string | undefined): MenuItem {
  const { name, nameRoman } = menuItem;
  const size = soldSize(name, snapshotName);
  return {
    ...menuItem,
    name: snapshotName || name,
    ...(nameRoman && size && { nameRoman: nameRoman + size }),
  };
}

/** Lines that this device or the server has kept, maybe from another version of the app: what is no line is left out. */
export const readCartLines = (kept: unknown): CartLine[] =>
  listOf<CartLine>(kept).flatMap((line) => {
    const quantity = isRecord(line) && isRecord(line.menuItem) ? Number(line.quantity) : 0;
    return quantity > 0 ? [{ ...line, quantity, notes: readText(line.notes) }] : [];
  });

/** What one unit of the line costs. A price of 0 counts, only a missing one falls back to the menu's. */
export const unitPriceOf = (line: CartLine) => Number(line.price ?? line.menuItem?.price) || 0;

/**
 * Lines with the same key are the same line: same dish, same size (its name tells it), same price. '' for a line that
 * names nothing and so never merges. A line typed by hand is also told by its notes.
 */
export function dineInLineKey(line: CartLine): string {
  if (!isRecord(line)) return '';
  const id = entityId(line.menuItem).trim();
  const name = textOf(line.menuItem?.name).toLowerCase();
  if (!id && !name) return '';
  return [id || textOf(line.notes).toLowerCase(), name, unitPriceOf(line)].join('::');
}

/** A dish, by its id, or one line of it: a dish can be ordered in several sizes. */
export type LineRef = string | CartLine;

export const isLine = (ref: LineRef) => (line: CartLine) =>
  typeof ref === 'string' ? entityId(line.menuItem) === ref : dineInLineKey(line) === dineInLineKey(ref);

/** One list of both, equal lines added up, in the order in which they first appear. */
export function mergeDineInCartLines(
  first: readonly CartLine[],
  second: readonly CartLine[] = [],
): CartLine[] {
  const merged = new Map<string, CartLine>();
  for (const line of [...first, ...second]) {
    const key = dineInLineKey(line);
    const quantity = Number(line?.quantity) || 0;
    if (!key || quantity <= 0) continue;
    const known = merged.get(key);
    merged.set(key, {
      ...known,
      ...line,
      menuItem: { ...known?.menuItem, ...line.menuItem },
      quantity: (known?.quantity ?? 0) + quantity,
      // Either may tell of an allergy.
      notes: known ? withNotesOf(known.notes, line.notes) : line.notes || '',
    });
  }
  return [...merged.values()];
}

export const countUnits = (lines: readonly CartLine[]): number =>
  lines.reduce((sum, { quantity }) => sum + (Number(quantity) || 0), 0);

/** "1 item", "3 items" */
export const countOfItems = (count: number): string => `${count} ${count === 1 ? 'item' : 'items'}`;

export const sumDineInLines = (lines: readonly CartLine[]): number =>
  round2(lines.reduce((sum, line) => sum + unitPriceOf(line) * (Number(line.quantity) || 0), 0));

/** What the table owes. */
export const mergedDineInTotal = (sent: readonly CartLine[], added: readonly CartLine[]): number =>
  sumDineInLines([...sent, ...added]);
