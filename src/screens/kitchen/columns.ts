import type { KitchenOrderCard } from '@/domain/kitchen/types';
import { entityId } from '@/utils/ids';

/** The height of a card without its dishes, counted in lines. */
const FRAME_LINES = 5;

const heightOf = ({ items }: KitchenOrderCard) => FRAME_LINES + (items?.length ?? 0);

/**
 * Distributes the cards over the columns, each column in the order of `cards`. A card keeps its column: if it jumped
 * to another one when other orders change, a cook who reaches for it would hit a wrong order. A new card goes into
 * the shortest column.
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
