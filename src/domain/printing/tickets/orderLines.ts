import type { PosOrder, PosOrderItem } from '@/domain/orders/types';
import { entityId } from '@/utils/ids';
import { isRecord, listOf, textOf } from '@/utils/serverValues';
import { addonItemsFromQrSegments } from './guestSegments';
import { quantityOf } from './ticketRequest';
import type { TicketKind } from './types';

/** 0 when the order names none. */
export const orderVersion = (order: PosOrder & { __v?: number }): number =>
  Number(order.version ?? order.__v) || 0;

/** The name tells the size: a large tea is not the small one, though both are the same dish. */
function dishOf(line: PosOrderItem): string {
  const { menuItem, menuItemId, snapshotName, customName, name } = line;
  const dish = isRecord(menuItem) ? menuItem : null;
  const id = dish ? entityId(dish) : textOf(menuItem ?? menuItemId);
  return [id, textOf(snapshotName ?? customName ?? name ?? dish?.name).toLowerCase()].join('::');
}

const withNotes = (line: PosOrderItem) => [dishOf(line), textOf(line.notes).toLowerCase()].join('::');

/** What `lines` hold beyond `others`. Each unit of the others counts once, first against the line with the same notes. */
export function linesBeyond(lines: readonly PosOrderItem[], others: readonly PosOrderItem[]): PosOrderItem[] {
  const left = lines.map(quantityOf);
  const unused = others.map((line) => Math.max(0, quantityOf(line)));
  for (const keyOf of [withNotes, dishOf]) {
    lines.forEach((line, at) => {
      others.forEach((other, from) => {
        if (keyOf(line) !== keyOf(other)) return;
        const used = Math.min(left[at] ?? 0, unused[from] ?? 0);
        left[at]! -= used;
        unused[from]! -= used;
      });
    });
  }
  return lines.flatMap((line, at) => (left[at]! > 0 ? [{ ...line, quantity: left[at]! }] : []));
}

/** The server gives each line an id: two portions of one dish can be two lines. */
const lineKey = (line: PosOrderItem) => line._id || withNotes(line);

/** Whether all of `lines` are among the others, in no smaller quantity. */
export function containsLines(others: readonly PosOrderItem[], lines: readonly PosOrderItem[]): boolean {
  return lines.every((line) => {
    const total = (list: readonly PosOrderItem[]) =>
      list.reduce((sum, one) => (lineKey(one) === lineKey(line) ? sum + quantityOf(one) : sum), 0);
    return total(others) >= total(lines);
  });
}

/** What is not on paper yet, as far as the server knows. */
export function deltaItemsFromLastPrinted(
  order: PosOrder,
  { kotType, version }: { kotType: string; version?: number },
): readonly PosOrderItem[] {
  const { items = [] } = order;
  const printed = listOf<PosOrderItem>(order.lastPrintedItems).filter(isRecord);
  if (items.length === 0) return [];
  const isAddOn = kotType.toUpperCase() === 'ADD';
  const added = () => addonItemsFromQrSegments(order, { version: Number(version) || orderVersion(order) });
  if (printed.length === 0) return isAddOn ? added() : items;
  const unprinted = linesBeyond(items, printed);
  return unprinted.length === 0 && isAddOn ? added() : unprinted;
}

/** What a ticket holds when nobody but the order can tell. */
export function itemsOfOrder(order: PosOrder, kotType: TicketKind, version: number): readonly PosOrderItem[] {
  if (kotType === 'ADD') {
    const added = addonItemsFromQrSegments(order, { version });
    return added.length > 0 ? added : deltaItemsFromLastPrinted(order, { kotType, version });
  }
  // Dishes that were taken back are no longer in a running order, and those that are must be cooked.
  if (kotType === 'CANCEL' && order.status !== 'cancelled') return [];
  return order.items ?? [];
}
