import { newsIn } from '@/domain/orders/rules/notes';
import { inheritedPart } from '@/domain/orders/rules/ticketNames';
import { commonPrinterName } from '@/domain/printers/kotPrinter';
import type { KotPrintParams, PrintItem } from '@/domain/printers/types';
import { storedList } from '@/platform/storedList';
import { devWarn } from '@/platform/telemetry';
import { askAgainIfLost } from '@/server/http/askAgainIfLost';
import { apiClient } from '@/server/http/client';
import { isNetworkError, isRefusal } from '@/server/http/errors';
import { isServerReached } from '@/server/offline/askServer';
import { heardSoFar } from '@/server/offline/internet';
import { getIsOnlineCached } from '@/server/offline/network';
import { getAuthCancelEpoch } from '@/server/session/cancelTokens';
import { serverNow } from '@/server/session/serverClock';
import { limitedWork } from '@/utils/limitedWork';
import { msSince } from '@/utils/msSince';
import { pause } from '@/utils/pause';
import { isRecord, listOf, readText, textOf } from '@/utils/serverValues';
import { workQueues } from '@/utils/workQueues';
import { isGuestQrAutoPrintKotEnabled } from './tickets/guestAutoPrint';

/*
 * Remembers what has come out of the kitchen's printers. A ticket without any new dish is marked as printed again, or the
 * kitchen would cook its dishes twice. Each device knows its own tickets and tells the others through the server.
 */

interface PrintedTicket {
  orderKey: string;
  /** As in `KnownTicket`; '' for a ticket with the whole order. */
  ticketKey: string;
  /** As in `KnownTicket`. Earlier versions didn't tell it. */
  kitchen: string;
  /** How many of each, by name and notes. */
  dishes: Readonly<Record<string, number>>;
  /** The ticket told the kitchen not to prepare its dishes. */
  isCancelled: boolean;
  printedAt: number;
  /** As `commonPrinterName` has it. Earlier versions didn't tell it. */
  printer: string;
  /** As in `KnownTicket`. Other devices don't need it. */
  says: string;
  /**
   * Something stood on top of it: its dishes may be on another ticket, too. So they may where earlier versions and servers
   * don't tell it: counted twice, they would hide one that is still to come out.
   */
  isMarked: boolean;
}

export const PRINTED_AGAIN = 'PRINTED AGAIN';
export const REPLACEMENT = 'REPLACES THE EARLIER TICKET';

export const MAY_COME_TWICE = 'MAY BE PRINTED TWICE - COOK ONCE';

/** Cooks leave out what was printed again, but a pre-order's first ticket may be a day old. */
export const DUE_NOW = 'PRE-ORDER DUE NOW - COOK ONCE';

/**
 * For a guest's order that staff print by hand. Without a network other devices don't hear of the paper: once it is back, one
 * of them may print the order's own ticket. But where none comes by itself, this is it.
 */
export const guestPaperNotice = async (): Promise<string> =>
  !isGuestQrAutoPrintKotEnabled() || (await isServerReached()) ? '' : MAY_COME_TWICE;

type Dishes = readonly Pick<PrintItem, 'name' | 'notes' | 'quantity'>[];

export interface KnownTicket {
  /** Without it nobody knows to which order the dishes belong: the ticket isn't remembered. */
  orderKey?: string;
  /** The same however often it is printed. Missing: it holds the whole order. */
  ticketKey?: string;
  /** Of a ticket that is divided among kitchens: whose part this is. */
  kitchen?: string;
  /** The order began with it: whole tickets hold its dishes, those of additions don't. */
  isFirst?: boolean;
  items: Dishes;
  /** All that its order holds by now, this ticket's dishes too. */
  ordered?: Dishes;
  isCancelled?: boolean;
  /** What stands on top of it. */
  notice?: string;
  /** What a counter order's ticket tells beside its dishes, such as a note for all of them. */
  says?: string;
}

/** A draft that is printed at the checkout knows only the end of its order's id: see `idEnd` of `Cart`. */
const endOf = (orderKey = '') => orderKey.slice(-12);

/** Nobody cooks by a ticket that is older. */
const KEPT_MS = 12 * 3_600_000;
const MOST_KEPT = 500;
const PATIENCE_MS = 1_500;
const PATH = '/print-jobs/printed';

const readTicket = (entry: unknown): PrintedTicket[] =>
  isRecord(entry) && readText(entry.orderKey) && isRecord(entry.dishes)
    ? [
        {
          orderKey: readText(entry.orderKey),
          ticketKey: textOf(entry.ticketKey),
          kitchen: textOf(entry.kitchen),
          dishes: entry.dishes as PrintedTicket['dishes'],
          isCancelled: entry.isCancelled === true,
          printedAt: Number(entry.printedAt) || 0,
          printer: textOf(entry.printer),
          says: textOf(entry.says),
          isMarked: entry.isMarked !== false,
        },
      ]
    : [];

const stored = storedList<PrintedTicket>({
  key: 'tavolex-printed-tickets-v1',
  read: (list) => listOf(list).flatMap(readTicket),
  ignoresBrokenText: true,
});

/** What this device knows. */
const ownTickets = () => stored.load().catch((): readonly PrintedTicket[] => []);

const dishOf = ({ name, notes }: Dishes[number]) => [name, textOf(notes)].join(' | ').toLowerCase();

function dishesOf(items: Dishes): Record<string, number> {
  const dishes: Record<string, number> = {};
  for (const item of items) {
    const dish = dishOf(item);
    dishes[dish] = (dishes[dish] ?? 0) + item.quantity;
  }
  return dishes;
}

/**
 * Remembers that a ticket is out, and on which printer. Never fails: one that can't be remembered is printed again without the
 * mark.
 */
export async function notePrintedTicket(known: KnownTicket, address = ''): Promise<void> {
  const { orderKey, ticketKey = '', kitchen = '', items, isCancelled = false, notice } = known;
  if (!orderKey) return;
  await keep({
    orderKey: endOf(orderKey),
    ticketKey,
    kitchen,
    dishes: dishesOf(items),
    isCancelled,
    // By the server's clock, for the tickets of several devices are put in order.
    printedAt: serverNow(),
    printer: commonPrinterName(address),
    says: known.says ?? '',
    isMarked: !!notice,
  });
}

const countOn = (tickets: readonly PrintedTicket[], dish: string) =>
  tickets.reduce((sum, { dishes }) => sum + (Number(dishes[dish]) || 0), 0);

/**
 * What the kitchen has from this device of an order's dishes: nothing, some to cook, or that all of them are cancelled. "taken
 * back for others": they came out elsewhere, as when a till frees a waiter's table on a dead line.
 */
export async function knownFromHere(
  orderKey: string,
  items: Dishes,
): Promise<'unknown' | 'to cook' | 'taken back' | 'taken back for others'> {
  const tickets = (await ownTickets()).filter((ticket) => ticket.orderKey === endOf(orderKey));
  const last = tickets.findLastIndex(({ isCancelled }) => !isCancelled);
  const out = tickets.filter(({ isCancelled }) => !isCancelled);
  // Those with a key take back single dishes.
  const back = tickets.slice(last + 1).filter(({ ticketKey }) => !ticketKey);
  const dishes = Object.entries(dishesOf(items)).map(([dish, count]) => ({
    isOutHere: countOn(out, dish) >= count,
    isBack: countOn(back, dish) >= count,
    left: Math.min(count, countOn(out, dish)) - countOn(back, dish),
  }));
  if (dishes.some(({ left }) => left > 0)) return 'to cook';
  if (dishes.every(({ isOutHere }) => isOutHere)) return 'taken back';
  return dishes.every(({ isBack }) => isBack) ? 'taken back for others' : 'unknown';
}

const isRecent = ({ printedAt }: PrintedTicket) => Math.abs(serverNow() - printedAt) < KEPT_MS;

async function keep(ticket: PrintedTicket): Promise<void> {
  void tellOthers(ticket);
  await stored
    .update((list) => [...list.filter(isRecent).slice(1 - MOST_KEPT), ticket])
    .catch((error) => devWarn('A printed ticket could not be noted', error));
}

const TELL_TIMES = 5;
/** Whatever is sent after a longer gap says itself that it was printed. */
const TELL_FOR_MS = 10 * 60_000;
const LOOK_MS = 1_000;
/** After a gap many have to be told at once. Orders need the line, too. */
const again = limitedWork(3);

/**
 * Otherwise a cook's device prints it, too. While the server is away, nothing is sent: whatever else is asked of it tells when
 * it is back.
 */
async function tellOthers({ says, ...ticket }: PrintedTicket): Promise<void> {
  const session = getAuthCancelEpoch();
  const startedAtMs = Date.now();
  const isOver = () => session !== getAuthCancelEpoch() || msSince(startedAtMs) > TELL_FOR_MS;
  const send = (timeout: number) => apiClient.post(PATH, ticket, { timeout, __skipOfflineQueue: true });
  const isAnswered = () =>
    askAgainIfLost(send).then(
      () => true,
      (error) => !isNetworkError(error),
    );
  for (let times = 1; times <= TELL_TIMES && !isOver(); times += 1) {
    const heardBefore = heardSoFar();
    if (await (times === 1 ? isAnswered() : again(isAnswered))) return;
    do await pause(LOOK_MS);
    while (heardSoFar() === heardBefore && !isOver());
  }
}

/**
 * While a ticket was printed, its dishes have gone to another order than the one that it names, for somebody else had opened
 * the table, or closed it: whoever looks for them there must find the ticket, too.
 */
export async function noteJoinedTicket(ticketKey: string, orderKey: string): Promise<void> {
  const copies = (await ownTickets()).filter((ticket) => ticket.ticketKey === ticketKey);
  await Promise.all(copies.map((ticket) => keep({ ...ticket, orderKey: endOf(orderKey) })));
}

/** Null: nobody can tell in time. */
async function ticketsOfOthers(orderKey: string, patienceMs: number): Promise<PrintedTicket[] | null> {
  if (!getIsOnlineCached()) return null;
  const ask = (timeout: number) =>
    apiClient.get(PATH, { params: { orderKey }, timeout, __skipOfflineQueue: true, __goesAtOnce: true });
  const isUrgent = Number.isFinite(patienceMs);
  const { data } = await (isUrgent ? ask(patienceMs) : askAgainIfLost(ask)).catch((error) => {
    if (!isUrgent && isNetworkError(error)) throw error;
    // A server that doesn't keep them knows of none.
    return { data: isRefusal(error) ? {} : null };
  });
  return isRecord(data) ? listOf(data.data).flatMap(readTicket) : null;
}

/** Whether other devices have told the kitchen that this change of the order has cancelled all these dishes. */
export async function isTakenBackByOthers(
  orderKey: string,
  items: Dishes,
  version: number,
): Promise<boolean> {
  const tickets = (await ticketsOfOthers(endOf(orderKey), Number.POSITIVE_INFINITY)) ?? [];
  const back = tickets.filter(({ ticketKey }) => ticketKey.endsWith(`:${version}:CANCEL`));
  return Object.entries(dishesOf(items)).every(([dish, count]) => countOn(back, dish) >= count);
}

/** "unknown": this device has printed none of it, and the others can't be asked. */
export type PrintedShare = 'none' | 'some' | 'all' | 'unknown';

/**
 * How many dishes of a ticket, in these quantities, have come out before. `asksOthers`: on any device, which takes a moment.
 * Of the others' tickets only those of `printer` count, if it is named. `patienceMs`: infinite where nobody waits; without an
 * answer it fails then.
 */
export async function printedShare(
  known: KnownTicket,
  { asksOthers = false, printer = '', patienceMs = PATIENCE_MS } = {},
): Promise<PrintedShare> {
  const { orderKey, ticketKey, items, ordered } = known;
  if (!orderKey) return 'none';
  const end = endOf(orderKey);
  const own = await ownTickets();
  const others = asksOthers ? await ticketsOfOthers(end, patienceMs) : [];
  const printed = [...own, ...(others ?? []).filter((ticket) => !printer || ticket.printer === printer)]
    .filter((ticket) => ticket.orderKey === end && mayHold(ticket, known))
    .sort((a, b) => a.printedAt - b.printedAt);
  const ofSameKey = printed.filter(
    (ticket) => ticket.isCancelled || (ticketKey && ticket.ticketKey === ticketKey),
  );
  // Other tickets need all that the order holds: one more of a dish is news, though the kitchen has had as many before.
  const wanted = dishesOf(ordered ?? items);
  const dishes = Object.entries(dishesOf(items)).map(([dish, count]) => {
    const onPaper = (tickets: readonly PrintedTicket[]) => countOnPaper(tickets, dish, printer !== '');
    // Also where some of it was taken back: the kitchen cooks the rest by the earlier ticket.
    const isKnown = printed.some((ticket) => Number(ticket.dishes[dish]) > 0);
    const isOut = onPaper(ofSameKey) >= count || onPaper(printed) >= Math.max(count, wanted[dish] ?? 0);
    return { isKnown, isOut };
  });
  if (dishes.every(({ isOut }) => isOut)) return 'all';
  if (dishes.some(({ isKnown }) => isKnown)) return 'some';
  return others ? 'none' : 'unknown';
}

export const isPrintedBefore = async (...about: Parameters<typeof printedShare>): Promise<boolean> =>
  (await printedShare(...about)) === 'all';

const isOfStation = (ticketKey: string) => ticketKey.startsWith('staff-kot:');

/** Whether a ticket of the same order can have the dishes of `known` on it. */
function mayHold(printed: PrintedTicket, { ticketKey, kitchen, isFirst, ordered }: KnownTicket): boolean {
  // Two kitchens can cook dishes of the same name.
  if (kitchen && printed.kitchen && printed.kitchen !== kitchen) return false;
  if (!ticketKey || printed.ticketKey === ticketKey) return true;
  // An addition's dishes are on no other addition's ticket, only on those with the whole order.
  if (ordered) return !printed.ticketKey || printed.isCancelled;
  if (!isFirst) return false;
  // The till's first ticket has the dishes of the station's, too.
  const isAddition = printed.ticketKey !== '' && isOfStation(printed.ticketKey) === isOfStation(ticketKey);
  return printed.isCancelled || !isAddition;
}

const wholeTickets = (tickets: readonly PrintedTicket[], orderKey: string) =>
  tickets.filter((ticket) => ticket.orderKey === endOf(orderKey) && !ticket.ticketKey);

/** It stands for another order's ticket, which may have dishes of this one: see `shareTicket`. */
const isShared = ({ dishes }: PrintedTicket) => Object.keys(dishes).length === 0;

/** Whether the kitchen has a ticket of the order that was dropped before this one: see `inheritedPart`. */
function hasDroppedTicket(tickets: readonly PrintedTicket[], orderKey: string): boolean {
  const last = tickets.findLast((ticket) => inheritedPart(ticket.orderKey) === inheritedPart(orderKey));
  return !!last && isRecent(last) && !isShared(last);
}

const queues = workQueues();

/** A counter order's tickets are made out one after another: each has to know what the one before has brought. */
export const inOrdersTurn = <Result>(orderKey: string, work: () => Promise<Result>): Promise<Result> =>
  queues(inheritedPart(orderKey), work);

export type TicketContent = Pick<KotPrintParams, 'items' | 'notice' | 'extensionNo'>;

/**
 * What the next ticket of a counter order has to say. The kitchen may have had one before the guest paid: then only the dishes
 * added since are left. Where dishes were taken off, or the ticket `says` something new, it holds the whole order in place of
 * the first one. Once it is out, note the whole order.
 */
export async function ticketOfRest(order: {
  orderKey: string;
  items: PrintItem[];
  says?: string;
}): Promise<TicketContent> {
  const { orderKey, items, says = '' } = order;
  const own = await ownTickets();
  const tickets = wholeTickets(own, orderKey);
  const last = tickets.at(-1);
  if (!last && hasDroppedTicket(own, orderKey)) return { items, notice: REPLACEMENT };
  if (!last || last.isCancelled) return { items };
  if (isShared(last)) return { items, notice: MAY_COME_TWICE };
  const onPaper = { ...last.dishes };
  const added = items.flatMap((item) => {
    const dish = dishOf(item);
    const known = Math.min(item.quantity, onPaper[dish] ?? 0);
    if (known > 0) onPaper[dish]! -= known;
    return known < item.quantity ? [{ ...item, quantity: item.quantity - known }] : [];
  });
  const isLess = Object.values(onPaper).some((count) => count > 0);
  // Words that are gone don't count: the kitchen goes by the earlier ticket, and a held order has lost its note.
  const isNews = newsIn(says, last.says) !== '';
  if (isLess || isNews) return { items, notice: REPLACEMENT };
  // One more of the same dish would look like the first ticket once more.
  if (added.length > 0) return { items: added, extensionNo: tickets.length };
  return { items, notice: PRINTED_AGAIN };
}

/** After bills were split or joined: if a counter order has a ticket, these orders may have dishes on it. */
export const shareTicket = (orderKey: string, sharers: readonly string[]): Promise<void> =>
  inOrdersTurn(orderKey, async () => {
    await stored.update((tickets) => {
      const last = wholeTickets(tickets, orderKey).at(-1);
      if (!last || last.isCancelled) return tickets;
      return [...tickets, ...sharers.map((key) => ({ ...last, orderKey: endOf(key), dishes: {} }))];
    });
  }).catch((error) => devWarn('A shared ticket could not be noted', error));

/** How many of a dish the kitchen has on paper, at least. */
function countOnPaper(tickets: readonly PrintedTicket[], dish: string, isOnePrinter: boolean): number {
  const withDish = tickets.filter(({ dishes }) => Number(dishes[dish]) > 0);
  const lastBack = withDish.findLastIndex(({ isCancelled }) => isCancelled);
  /**
   * Added dishes are on tickets of their own, so the tickets are added up. But a station's ticket can have the same dishes
   * as the till's: these two kinds are added up apart.
   */
  const ofStations = new Map<string, number>();
  /** At one printer a station brings only what its sender doesn't: no dish is on two tickets without a mark. */
  const unmarked = new Map<string, number>();
  const ofOthers = new Map<string, number>();
  let most = 0;
  for (const { ticketKey, dishes, isMarked } of withDish.slice(lastBack + 1)) {
    const count = Number(dishes[dish]);
    if (ticketKey) (isOfStation(ticketKey) ? ofStations : ofOthers).set(ticketKey, count);
    if (isOnePrinter && ticketKey && !isMarked) unmarked.set(ticketKey, count);
    most = Math.max(most, count);
  }
  const sum = (counts: Map<string, number>) =>
    [...counts.values()].reduce((total, count) => total + count, 0);
  return Math.max(most, sum(ofStations), sum(ofOthers), sum(unmarked));
}
