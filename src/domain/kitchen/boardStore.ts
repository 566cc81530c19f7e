import { create } from 'zustand';
import { showToastQueued, showToastSuccess } from '@/domain/notifications/toastStore';
import { orderAPI } from '@/domain/orders/api';
import { appState } from '@/platform/appState';
import { dialogs } from '@/platform/dialogs';
import { events } from '@/platform/events';
import { sanitizeUserFacingError } from '@/server/http/errors';
import { listPendingMutations, OFFLINE_MUTATION_QUEUE_CHANGED } from '@/server/offline/mutationStore';
import { writeOutcome } from '@/server/offline/writeOutcome';
import { initializeSocket } from '@/server/realtime/socket';
import type { AuthUser } from '@/server/session/user';
import { entityId } from '@/utils/ids';
import { isRecord } from '@/utils/serverValues';
import {
  type Board,
  boardCards,
  EMPTY_BOARD,
  withList,
  withoutTap,
  withSaved,
  withTap,
  withTold,
} from './board';
import { type NewTickets, newTickets } from './newTickets';
import { cardFromEvent, isSelfMade } from './orderEvent';
import { requestStationTicket } from './tickets';
import { cookStation, kitchenStationOf } from './ticketText';
import type { CookedStatus, KitchenNewOrderEvent, KitchenOrderCard } from './types';

const POLL_MS = 15_000;
const MOST_ORDERS = 100;
/** An event brings its order with it: the list that confirms it serves a whole burst. */
const CONFIRM_MS = 1_000;

interface KitchenBoard {
  /** Every order of the last 24 hours, newest first; undefined until the server has told them. */
  cards: readonly KitchenOrderCard[] | undefined;
  isLoading: boolean;
  /** The last load has failed: what is shown may be out of date. */
  isOutdated: boolean;
  /** Orders that the cook was called for since he opened the board, the last one at the end. */
  called: ReadonlySet<string>;
}

const CLOSED: KitchenBoard = { cards: undefined, isLoading: false, isOutdated: false, called: new Set() };

export const useKitchenBoard = create<KitchenBoard>()(() => CLOSED);

/** One cook's stay at the board. */
interface Shift {
  user: AuthUser;
  board: Board;
  tickets: NewTickets;
  /** Taps that wait on the device for the network. */
  queuedKeys: Set<string>;
  confirmation?: ReturnType<typeof setTimeout>;
}

let shift: Shift | null = null;
let moment = 0;

const nextMoment = () => {
  moment += 1;
  return moment;
};

function show(current: Shift, board: Board): void {
  current.board = board;
  const cards = boardCards(board);
  useKitchenBoard.setState({ cards: board.listedAt > 0 || cards.length > 0 ? cards : undefined });
}

const markCalled = (orderId: string) =>
  useKitchenBoard.setState(({ called }) => {
    const others = [...called].filter((id) => id !== orderId);
    return { called: new Set([...others, orderId].slice(-MOST_ORDERS)) };
  });

/** Keeps the board of this cook's station up to date. Returns the way to end it. */
export function openKitchenBoard(user: AuthUser): () => void {
  const current: Shift = { user, board: EMPTY_BOARD, tickets: newTickets(markCalled), queuedKeys: new Set() };
  shift = current;
  useKitchenBoard.setState(CLOSED);

  const load = () => void loadKitchenOrders();
  const hearOrder = (event: unknown) => handleNewOrder(current, event);
  const socket = initializeSocket();
  socket.on('kitchen:new-order', hearOrder);
  // What happened while the line was down is told to nobody.
  socket.on('connect', load);
  const poll = setInterval(load, POLL_MS);
  const unsubscribe = appState.subscribe((state) => {
    if (state === 'active') load();
  });
  const queue = events.on(OFFLINE_MUTATION_QUEUE_CHANGED, () => void lookAtQueue(current));
  load();

  return () => {
    socket.off('kitchen:new-order', hearOrder);
    socket.off('connect', load);
    clearInterval(poll);
    clearTimeout(current.confirmation);
    unsubscribe();
    queue.remove();
    if (shift !== current) return;
    shift = null;
    useKitchenBoard.setState(CLOSED);
  };
}

let lastAsked = 0;

export async function loadKitchenOrders(): Promise<void> {
  const current = shift;
  if (!current) return;
  const askedAt = nextMoment();
  lastAsked = askedAt;
  useKitchenBoard.setState({ isLoading: true });
  const listed = await fetchKitchenList().catch(() => null);
  if (shift !== current) return;
  if (listed) {
    const isFirst = current.board.listedAt === 0;
    show(current, withList(current.board, listed, askedAt));
    current.tickets.lookAt(useKitchenBoard.getState().cards ?? [], { isSilent: isFirst });
  }
  // Over a dead line the next one is asked for before this one has failed: what counts is what the board stands on.
  if (listed || askedAt > current.board.listedAt) useKitchenBoard.setState({ isOutdated: !listed });
  if (lastAsked === askedAt) useKitchenBoard.setState({ isLoading: false });
}

async function fetchKitchenList(): Promise<KitchenOrderCard[]> {
  const { data } = await orderAPI.getOrdersList({
    view: 'kitchen',
    includeItems: '1',
    hoursAgo: 24,
    limit: MOST_ORDERS,
    cacheBust: Date.now(),
  });
  // Such as the sign-in page of a guest network: an empty board would say that there is nothing to cook.
  if (!isRecord(data) || !Array.isArray(data.data)) throw new Error('No list of orders');
  return data.data.filter(isRecord);
}

function confirmSoon(current: Shift): void {
  current.confirmation ??= setTimeout(() => {
    current.confirmation = undefined;
    void loadKitchenOrders();
  }, CONFIRM_MS);
}

function handleNewOrder(current: Shift, payload: unknown): void {
  if (!isRecord(payload)) return;
  const event: KitchenNewOrderEvent = payload;
  const { user, tickets } = current;
  if (kitchenStationOf(event.kitchenStation || event.kitchenId) !== cookStation(user)) return;
  const card = cardFromEvent(event, user);
  tickets.hear(card, { isSilent: isSelfMade(event, user) });
  if (entityId(card)) show(current, withTold(current.board, card, nextMoment()));
  confirmSoon(current);
  requestStationTicket(card);
}

/** Tells how far the dishes of a card are. It shows at once, and as before when the server refuses. */
export async function changeKitchenStatus(card: KitchenOrderCard, status: CookedStatus): Promise<void> {
  const current = shift;
  const orderId = entityId(card).trim();
  if (!current || !orderId) return;
  const idempotencyKey = `kitchen-${orderId}-${status}-${Date.now()}`;
  show(current, withTap(current.board, card, status, idempotencyKey));
  const result = await writeOutcome(orderAPI.updateOrderStatus(orderId, status, { idempotencyKey }));
  if (shift !== current) return;
  if (result.outcome === 'saved') {
    show(current, withSaved(current.board, [idempotencyKey], nextMoment()));
    showToastSuccess({ title: status === 'ready' ? 'Order marked ready' : 'Order accepted' });
  } else if (result.outcome === 'queued') {
    showToastQueued();
    current.queuedKeys.add(idempotencyKey);
    await lookAtQueue(current);
  } else {
    show(current, withoutTap(current.board, idempotencyKey));
    // An earlier tap may have gone through since the last list.
    void loadKitchenOrders();
    await dialogs.alert('Kitchen update failed', sanitizeUserFacingError(result.error, 'Try again.'));
  }
}

/** What has left the queue is at the server, or was refused for good: from now on its list counts. */
async function lookAtQueue(current: Shift): Promise<void> {
  if (current.queuedKeys.size === 0) return;
  const waiting = await listPendingMutations().catch(() => null);
  if (!waiting || shift !== current) return;
  const names = new Set(waiting.map(({ dedupeKey }) => dedupeKey));
  const sent = [...current.queuedKeys].filter((key) => !names.has(`idempotencyKey:${key}`));
  if (sent.length === 0) return;
  for (const key of sent) current.queuedKeys.delete(key);
  show(current, withSaved(current.board, sent, nextMoment()));
  void loadKitchenOrders();
}
