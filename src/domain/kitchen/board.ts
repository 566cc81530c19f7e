import { statusOf } from '@/domain/orders/rules/fields';
import type { PosOrder, PosOrderItem } from '@/domain/orders/types';
import { entityId } from '@/utils/ids';
import { lineKey, quantityOf } from './ticketText';
import type { CookedStatus, KitchenOrderCard } from './types';

/*
 * What a board shows: the server's last list, and laid over it what has happened since the server was asked for it: orders
 * that events brought, and what the cook has tapped. Moments are numbers that only rise, for clocks are set.
 */

type Dishes = ReadonlyMap<string, number>;

export interface Change {
  status: CookedStatus;
  /** Names the tap, on the device and at the server. */
  key: string;
  /** The dishes that the cook saw when he tapped, and how many of each. */
  dishes: Dishes;
  /** Since when the server has it. Missing: on its way, or waiting for the network. */
  savedAt?: number;
  /** The server shows the order further than the cook does: it counts dishes as done that were added and nobody had seen. */
  isBehindServer: boolean;
}

export interface Board {
  listed: readonly KitchenOrderCard[];
  /** When the server was asked for the list; 0: there is none yet. */
  listedAt: number;
  told: readonly { at: number; card: KitchenOrderCard }[];
  /** By order. */
  changes: Readonly<Record<string, Change>>;
}

export const EMPTY_BOARD: Board = { listed: [], listedAt: 0, told: [], changes: {} };

const READY = 2;
const OVER = 3;

/** How far an order is, as a number. */
function stepOf(card: { status?: string }): number {
  if (isWaiting(card)) return 0;
  return { preparing: 1, ready: READY }[statusOf(card)] ?? OVER;
}

/** Nobody has begun with it. */
export const isWaiting = (card: { status?: string }): boolean =>
  ['', 'pending', 'assigned', 'confirmed'].includes(statusOf(card));

/** There is something to cook. */
export const isOnBoard = (card: KitchenOrderCard): boolean => stepOf(card) < READY;

const isOver = (card: KitchenOrderCard) => stepOf(card) === OVER;

const dishesOf = ({ items = [] }: KitchenOrderCard): Dishes =>
  new Map(items.map((line, place) => [lineKey(line, place), quantityOf(line)]));

/** Whether the cook hasn't seen the line yet, or saw fewer of it. */
const isUnseen = (line: PosOrderItem, place: number, dishes: Dishes): boolean =>
  quantityOf(line) > (dishes.get(lineKey(line, place)) ?? 0);

const hasUnseenDishes = ({ items = [] }: KitchenOrderCard, { dishes }: Change) =>
  items.some((line, place) => isUnseen(line, place, dishes));

/** Whether the card doesn't show the order as it is now: another cook was faster, or a dish was taken off. */
export function isOutdatedBy(card: KitchenOrderCard, order: PosOrder): boolean {
  if (!order.items || stepOf(order) === OVER) return isOnBoard(card);
  const lines = new Map(order.items.map((line, place) => [lineKey(line, place), line]));
  const current = (card.items ?? []).map((line, place) => lines.get(lineKey(line, place)));
  const isSame = (line: PosOrderItem | undefined, place: number) =>
    !!line && quantityOf(line) === quantityOf(card.items![place]!);
  return !current.every(isSame) || Math.min(...current.map((line) => stepOf(line ?? {}))) !== stepOf(card);
}

export function boardCards({ listed, told, changes }: Board): KitchenOrderCard[] {
  const cards = told.reduce(withTicket, [...listed]);
  return cards.map((card) => withChange(card, changes[entityId(card)]));
}

/** A new order goes to the top. For an order that is there already, the event has only the dishes that were added. */
function withTicket(cards: KitchenOrderCard[], { card }: Board['told'][number]): KitchenOrderCard[] {
  const known = cards.find((other) => entityId(other) === entityId(card));
  if (!known) return [card, ...cards];
  const dishes = dishesOf(known);
  const added = (card.items ?? []).filter((line, at) => !dishes.has(lineKey(line, at)));
  if (added.length === 0) return cards;
  const { status, dispatchKey = known.dispatchKey, customerNotes = known.customerNotes } = card;
  const extended = {
    ...known,
    status,
    dispatchKey,
    customerNotes,
    items: [...(known.items ?? []), ...added],
  };
  return cards.map((other) => (other === known ? extended : other));
}

function withChange(card: KitchenOrderCard, change: Change | undefined): KitchenOrderCard {
  if (!change || isOver(card)) return card;
  const { status, dishes, isBehindServer } = change;
  if (hasUnseenDishes(card, change)) {
    const markLine = (line: PosOrderItem, place: number) => ({
      ...line,
      status: isUnseen(line, place, dishes) ? 'pending' : status,
    });
    return { ...card, status: 'pending', items: card.items?.map(markLine) };
  }
  return isBehindServer || stepOf(change) > stepOf(card) ? { ...card, status } : card;
}

/**
 * Those that the cook was called for come first, the last of them on top. Dishes that are added to an order of an hour ago
 * are as new as an order.
 */
export function newestFirst(
  cards: readonly KitchenOrderCard[],
  called: ReadonlySet<string>,
): KitchenOrderCard[] {
  const calls = new Map([...called].map((orderId, place) => [orderId, place]));
  const callOf = (card: KitchenOrderCard) => calls.get(entityId(card)) ?? -1;
  return [...cards].sort((a, b) => callOf(b) - callOf(a));
}

/** Takes in a list for which the server was asked at that moment. One that was overtaken by a newer list changes nothing. */
export function withList(board: Board, listed: readonly KitchenOrderCard[], askedAt: number): Board {
  if (askedAt < board.listedAt) return board;
  const cards = new Map(listed.map((card) => [entityId(card), card]));
  const isStillNeeded = ([orderId, change]: [string, Change]) => {
    if (change.savedAt === undefined || change.savedAt > askedAt) return true;
    const card = cards.get(orderId);
    if (!card || isOver(card)) return false;
    const lead = stepOf(card) - stepOf(change);
    return hasUnseenDishes(card, change) ? lead >= 0 : change.isBehindServer && lead > 0;
  };
  return {
    listed,
    listedAt: askedAt,
    told: board.told.filter(({ at }) => at > askedAt),
    changes: Object.fromEntries(Object.entries(board.changes).filter(isStillNeeded)),
  };
}

export const withTold = (board: Board, card: KitchenOrderCard, at: number): Board => ({
  ...board,
  told: [...board.told, { at, card }],
});

/** The cook has tapped on a card as he saw it. */
export function withTap(board: Board, card: KitchenOrderCard, status: CookedStatus, key: string): Board {
  const orderId = entityId(card);
  const listed = board.listed.find((other) => entityId(other) === orderId);
  const isBehindServer = listed !== undefined && stepOf(listed) > stepOf({ status });
  const change = { status, key, dishes: dishesOf(card), isBehindServer };
  return { ...board, changes: { ...board.changes, [orderId]: change } };
}

/** What was tapped before the app was started anew, and still waits for the network. */
export const withWaitingTaps = (board: Board, changes: Board['changes']): Board => ({
  ...board,
  changes: { ...changes, ...board.changes },
});

/** The server has what these taps told. */
export function withSaved(board: Board, keys: readonly string[], savedAt: number): Board {
  const mark = (change: Change) => (keys.includes(change.key) ? { ...change, savedAt } : change);
  const changes = Object.entries(board.changes).map(([orderId, change]) => [orderId, mark(change)]);
  return { ...board, changes: Object.fromEntries(changes) };
}

/** The server has refused what the tap told. A later tap on the same card stands. */
export function withoutTap(board: Board, key: string): Board {
  const others = Object.entries(board.changes).filter(([, change]) => change.key !== key);
  return { ...board, changes: Object.fromEntries(others) };
}
