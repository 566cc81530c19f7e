import { create } from 'zustand';
import { showToastFailure, showToastQueued, showToastSuccess } from '@/domain/notifications/toastStore';
import { orderAPI } from '@/domain/orders/api';
import { statusOf } from '@/domain/orders/rules/fields';
import type { PosOrder } from '@/domain/orders/types';
import { triggerImmediatePendingPrintJobs } from '@/domain/printing/tickets';
import { currentTexts } from '@/i18n/currentTexts';
import { appState } from '@/platform/appState';
import { events } from '@/platform/events';
import { changeCachedData } from '@/server/cache/cachedRows';
import { recallLastKnown } from '@/server/cache/lastKnown';
import { listArrival } from '@/server/cache/listArrival';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { sanitizeUserFacingError } from '@/server/http/errors';
import { readServerData } from '@/server/http/readServerData';
import { listPendingMutations, OFFLINE_MUTATION_QUEUE_CHANGED } from '@/server/offline/mutationStore';
import { writeOutcome } from '@/server/offline/writeOutcome';
import { initializeSocket } from '@/server/realtime/socket';
import { useAuthStore } from '@/server/session/authStore';
import { isOwnDoing } from '@/server/session/authUser';
import { cookStation, kitchenStationOf } from '@/server/session/cookStation';
import { serverNow } from '@/server/session/serverClock';
import type { AuthUser } from '@/server/session/user';
import { entityId } from '@/utils/ids';
import { isRecord } from '@/utils/serverValues';
import { shareById } from '@/utils/shareById';
import {
  type Board,
  boardCards,
  type Change,
  EMPTY_BOARD,
  isOnBoard,
  isOutdatedBy,
  withList,
  withoutTap,
  withSaved,
  withTap,
  withTold,
  withWaitingTaps,
} from './board';
import { fetchKitchenList } from './kitchenList';
import { type NewTickets, newTickets } from './newTickets';
import { cardFromEvent } from './orderEvent';
import { requestStationTicket } from './tickets';
import { kitchenOrderLabel, kitchenTableLabel } from './ticketText';
import type { CookedStatus, KitchenNewOrderEvent, KitchenOrderCard } from './types';
import { changesOf, forgetWaitingTaps, keepWaitingTap, noteQueuedTap, readWaitingTaps } from './waitingTaps';

const POLL_MS = 15_000;
const MOST_CALLED = 100;
/** An event brings its order with it, so the list that confirms it can wait for more events. */
const CONFIRM_MS = 700;
/**
 * New cards that come within this time are shown together: each time, the other cards move, and they take no tap for a
 * moment.
 */
const GATHER_MS = 1_000;
/** What was on the board longer ago is in no pan any more. */
const COOKING_MS = 3_600_000;

/** Where the cache has the last list, which the device keeps for a start without internet. */
export const KITCHEN_LIST = ['kitchen-list'];
const PATIENCE_MS = 2_000;

interface KitchenBoard {
  /** Every order of the last 24 hours, newest first; undefined until the server has told them. */
  cards: readonly KitchenOrderCard[] | undefined;
  isLoading: boolean;
  /** The last load has failed: what is shown may be out of date. */
  isOutdated: boolean;
  /** When the orders were as they show, while the server hasn't answered since the start. */
  asOfMs: number | null;
  /** Orders that the cook was called for since he opened the board, the last one at the end. */
  called: ReadonlySet<string>;
}

const CLOSED: KitchenBoard = {
  cards: undefined,
  isLoading: false,
  isOutdated: false,
  asOfMs: null,
  called: new Set(),
};

export const useKitchenBoard = create<KitchenBoard>()(() => CLOSED);

/** One cook's stay at the board. */
interface Shift {
  user: AuthUser;
  board: Board;
  tickets: NewTickets;
  /** Taps that wait on the device for the network. */
  queuedKeys: Set<string>;
  /** Resolves when the board has what was tapped before the app was started anew. */
  restored: Promise<void>;
  /** Resolves when the last list has come, or takes long. */
  lastList: Promise<unknown>;
  /** Another list is asked for then. */
  isNextWanted: boolean;
  confirmation?: ReturnType<typeof setTimeout>;
  /** Orders that the cook was called for, shown on top or not yet. */
  called: ReadonlySet<string>;
  /** Orders of which the cook has read that they are cancelled. */
  toldCancelled: Set<string>;
  newsAtMs: number;
  /** When the last list was asked for, by the server's clock. */
  seenMs: number;
  /** The stations whose dishes the last list had. */
  stations: string;
  gathering?: ReturnType<typeof setTimeout>;
}

let shift: Shift | null = null;
let moment = 0;

const nextMoment = () => {
  moment += 1;
  return moment;
};

function show(current: Shift, board: Board): void {
  current.board = board;
  // After a start without internet nobody should cook again what is done.
  changeCachedData(KITCHEN_LIST, () => boardCards(board));
  publish(current);
}

/** New cards, and those that go to the top, come at most once a second; everything else shows at once. */
function publish(current: Shift): void {
  const { board, called } = current;
  const all = boardCards(board);
  const cards = board.listedAt > 0 || all.length > 0 ? all : undefined;
  const shown = useKitchenBoard.getState();
  const known = new Set(shown.cards?.map(entityId));
  const isKnown = (card: KitchenOrderCard) => known.has(entityId(card));
  const hasNews = called !== shown.called || cards?.some((card) => isOnBoard(card) && !isKnown(card));
  const nowMs = performance.now();
  const restMs = current.newsAtMs + GATHER_MS - nowMs;
  if (hasNews && shown.cards && restMs > 0) {
    current.gathering ??= setTimeout(() => {
      current.gathering = undefined;
      if (shift === current) publish(current);
    }, restMs);
    useKitchenBoard.setState({ cards: cards?.filter(isKnown) });
    return;
  }
  if (hasNews) current.newsAtMs = nowMs;
  useKitchenBoard.setState({ cards, called });
}

/** Shows with the next `publish`. */
function markCalled(current: Shift, orderId: string): void {
  const others = [...current.called].filter((id) => id !== orderId);
  current.called = new Set([...others, orderId].slice(-MOST_CALLED));
}

async function restoreTaps(current: Shift): Promise<void> {
  const taps = await readWaitingTaps();
  current.board = withWaitingTaps(current.board, changesOf(taps));
  for (const tap of taps) {
    if (tap.isOnItsWay) void sendTap(current, tap.orderId, tap);
    else current.queuedKeys.add(tap.key);
  }
  await lookAtQueue(current);
}

/** Keeps the board of this cook's station up to date. Returns the way to end it. */
export function openKitchenBoard(user: AuthUser): () => void {
  const current: Shift = {
    user,
    board: EMPTY_BOARD,
    tickets: newTickets((orderId) => markCalled(current, orderId)),
    queuedKeys: new Set(),
    restored: Promise.resolve(),
    lastList: Promise.resolve(),
    isNextWanted: false,
    called: CLOSED.called,
    toldCancelled: new Set(),
    newsAtMs: Number.NEGATIVE_INFINITY,
    seenMs: 0,
    stations: '',
  };
  shift = current;
  useKitchenBoard.setState(CLOSED);
  current.restored = restoreTaps(current);

  const hearOrder = (event: unknown) => handleNewOrder(current, readServerData(event));
  const hearChange = (event: unknown) => handleChange(current, readServerData(event));
  const socket = initializeSocket();
  socket.on('kitchen:new-order', hearOrder);
  socket.on('orderUpdated', hearChange);
  // Events that were missed while the line was down don't come later.
  socket.on('connect', loadKitchenOrders);
  const poll = setInterval(loadKitchenOrders, POLL_MS);
  const unsubscribe = appState.subscribe((state) => {
    if (state === 'active') loadKitchenOrders();
  });
  const queue = events.on(OFFLINE_MUTATION_QUEUE_CHANGED, () => void lookAtQueue(current));
  const patience = setTimeout(() => void showLastKnown(current).catch(() => undefined), PATIENCE_MS);
  loadKitchenOrders();

  return () => {
    socket.off('kitchen:new-order', hearOrder);
    socket.off('orderUpdated', hearChange);
    socket.off('connect', loadKitchenOrders);
    clearInterval(poll);
    clearTimeout(patience);
    clearTimeout(current.confirmation);
    clearTimeout(current.gathering);
    unsubscribe();
    queue.remove();
    if (shift !== current) return;
    shift = null;
    useKitchenBoard.setState(CLOSED);
  };
}

/** Until the server answers. What came since then is new to the cook, so he is called for it. */
async function showLastKnown(current: Shift): Promise<void> {
  await current.restored;
  const known = await recallLastKnown(KITCHEN_LIST);
  if (!known || shift !== current || current.board.listedAt > 0) return;
  const { asOfMs } = known;
  const board = { ...current.board, listed: known.data as KitchenOrderCard[] };
  current.seenMs = asOfMs - Date.now() + serverNow();
  current.tickets.lookAt(boardCards(board), { isSilent: true });
  useKitchenBoard.setState({ isOutdated: true, asOfMs });
  show(current, board);
}

/** Reads the orders anew. One list at a time: on a slow line several would hold up each other, and what the cook taps. */
export function loadKitchenOrders(): void {
  const current = shift;
  if (!current || current.isNextWanted) return;
  current.isNextWanted = true;
  void current.lastList.then(() => {
    current.isNextWanted = false;
    if (shift !== current) return;
    current.lastList = listArrival(readOrders(current));
  });
}

let lastAsked = 0;

async function readOrders(current: Shift): Promise<void> {
  const askedAt = nextMoment();
  const askedMs = serverNow();
  lastAsked = askedAt;
  useKitchenBoard.setState({ isLoading: true });
  const [listed] = await Promise.all([fetchKitchenList().catch(() => null), current.restored]);
  if (shift !== current) return;
  if (listed) {
    const isFirst = current.seenMs === 0;
    if (askedMs - current.seenMs < COOKING_MS) tellCancelled(current, listed);
    const board = withList(current.board, shareById(current.board.listed, listed), askedAt);
    current.tickets.lookAt(boardCards(board), { isSilent: isFirst, seenMs: current.seenMs });
    current.seenMs = askedMs;
    useKitchenBoard.setState({ asOfMs: null });
    getQueryClient()?.setQueryData(KITCHEN_LIST, board.listed);
    show(current, board);
    renewMovedCook(current, listed);
  }
  // On a dead line the next list is asked for before this one has failed, and may have come by now.
  if (listed || askedAt > current.board.listedAt) useKitchenBoard.setState({ isOutdated: !listed });
  if (lastAsked === askedAt) useKitchenBoard.setState({ isLoading: false });
}

/**
 * Renews the user when the list has dishes of another station: the owner may have moved the cook there. Or nobody else cooks
 * them, and they came to the kitchen.
 */
function renewMovedCook(current: Shift, listed: readonly KitchenOrderCard[]): void {
  const stations = new Set(
    listed.flatMap(({ items = [] }) => items.map((line) => kitchenStationOf(line.kitchenStation))),
  );
  const names = [...stations].sort().join();
  if (names === current.stations) return;
  current.stations = names;
  stations.delete(cookStation(current.user));
  if (stations.size === 0) return;
  const { refreshUser } = useAuthStore.getState();
  void refreshUser().then(() => triggerImmediatePendingPrintJobs('kitchen_station'));
}

function confirmSoon(current: Shift): void {
  current.confirmation ??= setTimeout(() => {
    current.confirmation = undefined;
    loadKitchenOrders();
  }, CONFIRM_MS);
}

function handleNewOrder(current: Shift, payload: unknown): void {
  if (!isRecord(payload)) return;
  const event: KitchenNewOrderEvent = payload;
  const { user, tickets } = current;
  if (kitchenStationOf(event.kitchenStation || event.kitchenId) !== cookStation(user)) return;
  const card = cardFromEvent(event, user);
  // A cook who orders needs no call to the kitchen: he is in it.
  tickets.hear(card, { isSilent: isOwnDoing(event, user) });
  show(current, entityId(card) ? withTold(current.board, card, nextMoment()) : current.board);
  confirmSoon(current);
  requestStationTicket(card);
}

/** Most changes of orders don't concern the board: it is read anew only if a card shows something else. */
function handleChange(current: Shift, payload: unknown): void {
  if (!isRecord(payload)) return;
  const card = boardCards(current.board).find((one) => entityId(one) === entityId(payload));
  if (card && isOutdatedBy(card, payload)) confirmSoon(current);
  tellCancelled(current, [payload]);
}

/**
 * The card of a cancelled order goes as if a colleague had cooked it, and the cook may have it in the pan. He is told once,
 * whether an event brings the news or, after a break of the line, the list.
 */
function tellCancelled({ board, toldCancelled }: Shift, orders: readonly PosOrder[]): void {
  const cancelled = new Set(orders.filter((order) => statusOf(order) === 'cancelled').map(entityId));
  if (cancelled.size === 0) return;
  for (const card of boardCards(board)) {
    const id = entityId(card);
    if (!cancelled.has(id) || !isOnBoard(card) || toldCancelled.has(id)) continue;
    toldCancelled.add(id);
    const subtitle = `${kitchenOrderLabel(card)} · ${kitchenTableLabel(card)}`;
    showToastFailure({ title: currentTexts().tableToastOrderCancelledTitle, subtitle });
  }
}

/**
 * Tells the server how far the dishes of a card are. The board shows it at once, and takes it back when the server refuses.
 */
export async function changeKitchenStatus(card: KitchenOrderCard, status: CookedStatus): Promise<void> {
  const current = shift;
  const orderId = entityId(card).trim();
  if (!current || !orderId) return;
  const key = `kitchen-${orderId}-${status}-${Date.now()}`;
  show(current, withTap(current.board, card, status, key));
  // A silent line swallows the write for seconds before it is queued, and the app may end meanwhile.
  void keepWaitingTap(orderId, current.board.changes[orderId]!);
  await sendTap(current, orderId, { status, key });
}

async function sendTap(
  current: Shift,
  orderId: string,
  { status, key }: Pick<Change, 'status' | 'key'>,
): Promise<void> {
  const result = await writeOutcome(orderAPI.updateOrderStatus(orderId, status, { idempotencyKey: key }));
  void (result.outcome === 'queued' ? noteQueuedTap(key) : forgetWaitingTaps([key]));
  if (shift !== current) return;
  if (result.outcome === 'saved') {
    show(current, withSaved(current.board, [key], nextMoment()));
    showToastSuccess({ title: status === 'ready' ? 'Order marked ready' : 'Order accepted' });
  } else if (result.outcome === 'queued') {
    showToastQueued();
    current.queuedKeys.add(key);
    await lookAtQueue(current);
  } else {
    show(current, withoutTap(current.board, key));
    // An earlier tap on the card may have been saved since the last list.
    loadKitchenOrders();
    // No dialog: it would cover the board until somebody has a clean finger.
    const subtitle = sanitizeUserFacingError(result.error, 'Try again.');
    showToastFailure({ title: 'Kitchen update failed', subtitle });
  }
}

/** Taps that have left the queue are at the server, or were refused for good: from now on the server's list counts. */
async function lookAtQueue(current: Shift): Promise<void> {
  if (current.queuedKeys.size === 0) return;
  const waiting = await listPendingMutations().catch(() => null);
  if (!waiting || shift !== current) return;
  const names = new Set(waiting.map(({ dedupeKey }) => dedupeKey));
  const sent = [...current.queuedKeys].filter((key) => !names.has(`idempotencyKey:${key}`));
  if (sent.length === 0) return;
  for (const key of sent) current.queuedKeys.delete(key);
  void forgetWaitingTaps(sent);
  show(current, withSaved(current.board, sent, nextMoment()));
  loadKitchenOrders();
}
