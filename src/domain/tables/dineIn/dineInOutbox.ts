import type { AxiosResponse } from 'axios';
import { useBusinessDayStore } from '@/domain/businessDay/businessDayStore';
import { DAY_CLOSED, isAboutBusinessDay } from '@/domain/businessDay/refusals';
import { refreshStock } from '@/domain/inventory/refreshStock';
import { orderAPI } from '@/domain/orders/api';
import { readCreatedOrder, readOrderList } from '@/domain/orders/replies';
import { isLocalPlaceholderOrderId } from '@/domain/orders/rules/cartLines';
import {
  afterItemsAdded,
  afterOrderCreated,
  afterOrderPaid,
  afterTableFreed,
  readOrderAgain,
} from '@/domain/orders/writes';
import {
  describeError,
  getAuthErrorCode,
  getHttpStatus,
  getServerMessage,
  withPosAuthRetry,
} from '@/server/http';
import { isRefusalStatus } from '@/server/http/errors';
import { getIsOnlineCached } from '@/server/offline/network';
import type { WriteOutcome } from '@/server/offline/writeOutcome';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { currentAccountStamp, isSameRestaurant, type RestaurantStamp } from '@/server/session/accountStamp';
import { tableAPI } from '../api';
import { tellBookedPayment, tellLostPayment, tellRefusedWrite } from '../paymentAlerts';
import { refreshTableOrder } from './dineInFollow';
import { writesOf } from './dineInRows';
import { openRestaurant, saveDineIn } from './dineInStorage';
import { useDineInStore } from './dineInStore';
import type { DineInWrite } from './dineInTypes';
import { type Answer, dismissWrite, isResting, noteRefusal, settleWrite } from './dineInWrites';

/*
 * Sends what the tables have for the server. Nothing else writes their lines, payments and "table freed"; what an answer
 * changes on the device, `settleWrite` says.
 */

/** A write that has lost its order this often rests until the next run. */
const MOST_LOSSES = 3;

type Reply = Answer & { error?: unknown };

/** What came of the writes of one table: the server's errors, by the key of the write. */
type Errors = ReadonlyMap<string, unknown>;

/** The writes whose tap still waits, with the server's refusal once it has come: another run than the tap's may hear it. */
const taps = new Map<string, unknown>();

/** The writes that somebody waits for with `flushTable`. */
const awaited = new Set<string>();

const running = new Map<string, Promise<Errors>>();
const repeating = new Map<string, Promise<Errors>>();

/**
 * Sends everything that one table has for the server, and tells what became of one write, or of all. One run at a time: a
 * call meanwhile gets the result of a run that begins after it.
 */
export async function flushTable(tableId: string, key?: string): Promise<WriteOutcome<void>> {
  if (key !== undefined) awaited.add(key);
  const errors = await (running.has(tableId) ? repeat(tableId) : start(tableId));
  if (key !== undefined) awaited.delete(key);
  const waiting = useDineInStore.getState().writes.filter((write) => write.tableId === tableId);
  const error = key === undefined ? [...errors.values()][0] : (errors.get(key) ?? taps.get(key));
  if (error !== undefined) return { outcome: 'failed', error };
  const isWaiting = key === undefined ? waiting.length > 0 : waiting.some((write) => write.key === key);
  return isWaiting ? { outcome: 'queued' } : { outcome: 'saved', value: undefined };
}

/**
 * Sends what waits, without anybody asking for it: refused writes rest in between. False when there was no answer, so that
 * there will be none for the next table either.
 */
export async function flushDueWrites(tableId: string): Promise<boolean> {
  const errors = await (running.get(tableId) ?? start(tableId, { isAsked: false }));
  const { writes } = useDineInStore.getState();
  return writes.every((write) => write.tableId !== tableId || errors.has(write.key));
}

/** Staff give a refused write up. Its table shows what the server has. */
export async function dismissTableWrite(key: string): Promise<void> {
  const write = findWrite(key);
  if (!write) return;
  useDineInStore.setState((state) => dismissWrite(state, key));
  await saveDineIn();
  await refreshTableOrder(write.tableId);
}

/** On a new day the server takes what it refused on the closed one. */
let dayOpenedAtMs = 0;

useBusinessDayStore.subscribe(({ currentDayStatus }, before) => {
  if (currentDayStatus === 'open' && before.currentDayStatus !== 'open') dayOpenedAtMs = Date.now();
});

const rests = (write: DineInWrite): boolean =>
  (write.refusal?.atMs ?? 0) > dayOpenedAtMs &&
  isResting(write, currentAccountStamp()?.userId ?? '', Date.now());

/** A tap waits for the answer to its write, until it calls the result. A payment refused later is told in an alert. */
export function awaitAnswer(key: string): () => void {
  taps.set(key, undefined);
  return () => void taps.delete(key);
}

export const isFlushing = (tableId: string) => running.has(tableId);

function start(tableId: string, { isAsked = true } = {}): Promise<Errors> {
  const run = runTable(tableId, isAsked).finally(() => running.delete(tableId));
  running.set(tableId, run);
  return run;
}

function repeat(tableId: string): Promise<Errors> {
  const again = () => {
    repeating.delete(tableId);
    return start(tableId);
  };
  const next = repeating.get(tableId) ?? running.get(tableId)!.then(again, again);
  repeating.set(tableId, next);
  return next;
}

async function runTable(tableId: string, isAsked: boolean): Promise<Errors> {
  const restaurant = openRestaurant();
  const errors = new Map<string, unknown>();
  const resting = new Set<string>();
  const losses = new Map<string, number>();
  const rest = (orderId: string, error: unknown) => {
    resting.add(orderId);
    for (const { key } of writesOf(useDineInStore.getState(), orderId)) errors.set(key, error);
  };
  if (!isAsked) {
    // Behind a write that rests, all that was done to its order waits.
    for (const write of useDineInStore.getState().writes.filter(rests)) rest(write.orderId, write.refusal);
  }

  for (;;) {
    const sent = useDineInStore
      .getState()
      .writes.find((write) => write.tableId === tableId && !resting.has(write.orderId));
    const reply = sent && restaurant && (await send(sent, restaurant));
    if (!reply || openRestaurant() !== restaurant) return errors;

    // The list may have changed while the server was asked.
    const write = findWrite(sent.key);
    if (!write) continue;
    useDineInStore.setState((state) => settleWrite(state, write, reply, Date.now()));
    followUp(write, reply);

    const left = findWrite(write.key);
    if (!left) {
      if (reply.error && write.kind !== 'free') {
        errors.set(write.key, reply.error);
        if (taps.has(write.key)) taps.set(write.key, reply.error);
        else if (write.kind === 'pay') tellLostPayment(write, reply.error);
      }
    } else if (left.orderId === write.orderId) {
      rest(left.orderId, reply.error);
      keepRefusal(left, reply);
    } else if (isLocalPlaceholderOrderId(left.orderId)) {
      losses.set(left.key, (losses.get(left.key) ?? 0) + 1);
      if (losses.get(left.key) === MOST_LOSSES) rest(left.orderId, reply.error);
    }
    // Before the next request: after a restart the lines must not look for another order than they have found. A device
    // that fails to store them delivers them all the same.
    await saveDineIn().catch(() => undefined);
  }
}

/** Whoever took the money, or sent the dishes, was told that the server would have them: now it won't, for the time being. */
function keepRefusal(write: DineInWrite, { status, error }: Reply): void {
  if (!isRefusalStatus(status)) return;
  const isPassing = status === 409 || isAboutBusinessDay(describeError(error));
  refuse(write.key, error, isPassing);
  const isNews = !isPassing && (write.refusal?.isPassing ?? true);
  if (isNews && !taps.has(write.key) && !awaited.has(write.key)) tellRefusedWrite(write, error);
}

function refuse(key: string, error: unknown, isPassing: boolean): void {
  const userId = currentAccountStamp()?.userId ?? '';
  const refusal = { reason: describeError(error), atMs: Date.now(), userId, isPassing };
  useDineInStore.setState((state) => noteRefusal(state, key, refusal));
}

/** Staff were told that a write has failed, and it is tried again all the same: when it passes, they hear that too. */
export function noteToldFailure(key: string, error: unknown): void {
  if (findWrite(key)?.refusal === undefined) refuse(key, error, false);
}

const findWrite = (key: string) => useDineInStore.getState().writes.find((write) => write.key === key);

// -------------------------------------------------------------------------------------------------------------- requests

/** The server's answer; null when there was none. */
async function send(write: DineInWrite, restaurant: RestaurantStamp): Promise<Reply | null> {
  const { key: idempotencyKey, orderId, tableId } = write;
  const options = { idempotencyKey, skipOfflineQueue: true };
  const ask = (request: () => Promise<AxiosResponse>) => askServer(request, restaurant);
  switch (write.kind) {
    case 'pay':
      return ask(() => orderAPI.markOrderAsPaid(orderId, write.paymentMethod, options));
    case 'free':
      return ask(() => tableAPI.freeTable(tableId, { skipBill: true, orderId }, options));
    case 'lines': {
      if (isLocalPlaceholderOrderId(orderId)) return createOrder(write, ask);
      const { items, createdAt, kotPrinted } = write.body;
      return ask(() => orderAPI.addItemsToOrder(orderId, items, { ...options, createdAt, kotPrinted }));
    }
  }
}

type Ask = (request: () => Promise<AxiosResponse>) => Promise<Reply | null>;

async function createOrder(
  { body, tableId, orderId }: DineInWrite & { kind: 'lines' },
  ask: Ask,
): Promise<Reply | null> {
  let shut = isDayShut() && (await openDay());
  if (shut !== false) return shut;

  let reply = await ask(() => orderAPI.createOrder(body));
  if (getAuthErrorCode(reply?.error) === 'BUSINESS_DAY_CLOSED') {
    // Somebody has closed it since this device heard of it.
    shut = await openDay();
    if (shut !== false) return shut;
    reply = await ask(() => orderAPI.createOrder(body));
  }
  const code = getAuthErrorCode(reply?.error);
  if (code === 'INSUFFICIENT_STOCK' || code === 'ITEM_UNAVAILABLE') {
    refreshStock();
    // The kitchen has cooked it already.
    reply = await ask(() => orderAPI.createOrder({ ...body, skipStockDeduction: true }));
  }
  const isClosed = writesOf(useDineInStore.getState(), orderId).some(({ kind }) => kind !== 'lines');
  if (reply?.status !== 409 || isClosed) return reply;
  const open = await ask(() => orderAPI.getOrdersByTable(tableId, { scope: 'open' }));
  return open && { ...reply, openOrders: open.openOrders };
}

/**
 * Asks up to twice. Before each request, without a wait in between, it is made sure that it goes out for the restaurant
 * that it belongs to.
 */
async function askServer(
  request: () => Promise<AxiosResponse>,
  restaurant: RestaurantStamp,
): Promise<Reply | null> {
  for (let attempt = 0; attempt < 2 && maySend(restaurant); attempt++) {
    try {
      const { data } = await withPosAuthRetry(async () => {
        if (!maySend(restaurant)) throw new Error('Signed out meanwhile');
        return request();
      });
      return { status: 200, order: readCreatedOrder(data), openOrders: readOrderList(data) };
    } catch (error) {
      const status = getHttpStatus(error);
      // A session that can't be renewed says nothing about the write.
      if (status !== null && status !== 401) return { status, message: getServerMessage(error), error };
    }
  }
  return null;
}

const maySend = (restaurant: RestaurantStamp) =>
  openRestaurant() === restaurant &&
  AuthSessionManager.isAuthenticated() &&
  isSameRestaurant(currentAccountStamp(), restaurant) &&
  getIsOnlineCached();

const isDayShut = (): boolean => {
  const { businessDayEnabled, currentDayStatus } = useBusinessDayStore.getState();
  return businessDayEnabled && currentDayStatus !== 'open';
};

/**
 * The first order of a day opens it, unless today's was closed already: then the refusal, or null when the server can't tell.
 * False: go on.
 */
async function openDay(): Promise<Reply | null | false> {
  await useBusinessDayStore.getState().fetchCurrentDay({ ensure: true });
  if (!isDayShut()) return false;
  return useBusinessDayStore.getState().error ? null : { status: 422, error: new Error(DAY_CLOSED) };
}

/** What follows elsewhere when the server has taken a write. */
function followUp(write: DineInWrite, { status, order = null }: Answer): void {
  const { orderId, tableId } = write;
  if (write.kind === 'free') {
    if (!findWrite(write.key)) afterTableFreed(orderId, tableId);
  } else if (status === 200) {
    if (write.kind === 'pay') {
      afterOrderPaid(orderId, tableId, order);
      const isTold = write.refusal?.isPassing === false && !taps.has(write.key);
      tellBookedPayment(write, order, isTold);
    } else if (isLocalPlaceholderOrderId(orderId)) afterOrderCreated(write.body, order);
    else afterItemsAdded(order);
  } else if (findWrite(write.key)?.orderId !== orderId) {
    // It has ended elsewhere.
    void readOrderAgain(orderId);
  }
}
