import type { KitchenOrderCard } from '@/domain/kitchen/types';
import { entityId } from '@/utils/ids';

/** What a card takes beside its lines, in lines. */
const FRAME_LINES = 5;

const heightOf = ({ items }: KitchenOrderCard) => FRAME_LINES + (items?.length ?? 0);

/**
 * The cards in columns, each in the order of `cards`. A card stays in the column that it has: what others do mustn't send
 * the one to which a cook reaches across the board. A new one goes where there is most room.
 */
export function inColumns(
  cards: readonly KitchenOrderCard[],
  count: number,
  before: ReadonlyMap<string, number>,
): KitchenOrderCard[][] {
  const heights = Array<number>(count).fill(0);
  const columnOf = new Map<KitchenOrderCard, number>();
  const place = (card: KitchenOrderCard, column: number) => {
    columnOf.set(card, column);
    heights[column]! += heightOf(card);
  };
  const isPlaced = (card: KitchenOrderCard) => (before.get(entityId(card)) ?? count) < count;
  for (const card of cards.filter(isPlaced)) place(card, before.get(entityId(card))!);
  for (const card of cards) if (!isPlaced(card)) place(card, heights.indexOf(Math.min(...heights)));
  return heights.map((_, column) => cards.filter((card) => columnOf.get(card) === column));
}

export const placesIn = (columns: readonly (readonly KitchenOrderCard[])[]): Map<string, number> =>
  new Map(columns.flatMap((column, place) => column.map((card) => [entityId(card), place] as const)));
