import type { AxiosResponse } from 'axios';
import { isDayShut, useBusinessDayStore, whenDayOpens } from '@/domain/businessDay/businessDayStore';
import { DAY_CLOSED, isAboutBusinessDay } from '@/domain/businessDay/refusals';
import { refreshStock } from '@/domain/inventory/refreshStock';
import { orderAPI } from '@/domain/orders/api';
import { readCreatedOrder, readOrderList } from '@/domain/orders/replies';
import { isLocalPlaceholderOrderId } from '@/domain/orders/rules/cartLines';
import { withoutStock } from '@/domain/orders/stockFlags';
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
import { GATEWAY_FAILURES } from '@/server/http/client';
import { isRefusalStatus } from '@/server/http/errors';
import { hasInternet } from '@/server/offline/internet';
import { getIsOnlineCached } from '@/server/offline/network';
import type { WriteOutcome } from '@/server/offline/writeOutcome';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { currentAccountStamp, isSameRestaurant, type RestaurantStamp } from '@/server/session/accountStamp';
import { tableAPI } from '../api';
import { tellBookedPayment, tellLostPayment, tellRefusedWrite } from '../paymentAlerts';
import { refreshTableOrder, sendAcceptance } from './dineInFollow';
import { writesOf } from './dineInRows';
import { isStored, openRestaurant, saveDineIn } from './dineInStorage';
import { useDineInStore } from './dineInStore';
import type { DineInWrite } from './dineInTypes';
import { type Answer, dismissWrite, isResting, noteRefusal, settleWrite } from './dineInWrites';

/*
 * Sends to the server what was done at the tables: new lines, payments and freed tables go out nowhere else. `settleWrite`
 * says what each answer changes on the device.
 */

/** Lines whose order has ended elsewhere are sent for another one. After so many lost orders they wait for the next run. */
const MOST_LOSSES = 3;

type Reply = Answer & { error?: unknown };

/** The write has to wait for something else. What was done for other orders goes on. */
const NOT_SENT: Reply = { status: 0 };

/** What came of the writes of one table: the server's errors, by the key of the write. */
type Errors = ReadonlyMap<string, unknown>;

/**
 * The writes for whose answer a tap still waits, with the server's refusal once there is one: another run than the one that
 * the tap began may get it.
 */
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
  const error = key === undefined ? [...errors.values()].find(Boolean) : (errors.get(key) ?? taps.get(key));
  if (error !== undefined) return { outcome: 'failed', error };
  const isWaiting = key === undefined ? waiting.length > 0 : waiting.some((write) => write.key === key);
  return isWaiting ? { outcome: 'queued' } : { outcome: 'saved', value: undefined };
}

/**
 * Sends what waits without anybody asking for it, but no refused writes until their pause is over. False when the server
 * didn't answer: then the next table needn't be tried.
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

/**
 * When the business day was opened. Writes that were refused before that needn't pause: the closed day may have been the
 * reason.
 */
let dayOpenedAtMs = 0;

whenDayOpens(() => {
  dayOpenedAtMs = Date.now();
});

const rests = (write: DineInWrite): boolean =>
  (write.refusal?.atMs ?? 0) > dayOpenedAtMs &&
  isResting(write, currentAccountStamp()?.userId ?? '', Date.now());

/**
 * Notes that a tap waits for the answer to its write, until the result is called. A payment that is refused after that is
 * told in an alert, for nobody would notice otherwise.
 */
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
  const findNext = () =>
    useDineInStore
      .getState()
      .writes.find((write) => write.tableId === tableId && !resting.has(write.orderId));
  if (!isAsked) {
    // The writes of an order go in turn: behind one that pauses the others wait too.
    for (const write of useDineInStore.getState().writes.filter(rests)) rest(write.orderId, write.refusal);
  }

  for (;;) {
    // The device may still keep the dishes as typed only: if the app ended after the request, they would be ordered again.
    const next = findNext();
    if (next && !isStored(next)) await saveDineIn().catch(() => undefined);
    const sent = findNext();
    const reply = sent && restaurant && (await send(sent, restaurant));
    if (!reply || openRestaurant() !== restaurant) return errors;

    // Staff may have given the write up while the server was asked.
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
    // Before the next request: after a restart the lines have to go to the order that they have found now, not look for
    // another one. If the device fails to store that, they are sent all the same.
    await saveDineIn().catch(() => undefined);
  }
}

/**
 * Staff who took the money, or sent the dishes, were told that the server would get them. So they hear of a refusal, though
 * the write is tried again later.
 */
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

/**
 * Notes that staff were told of a failure. The write is tried again all the same, and when it succeeds they are told that
 * too.
 */
export function noteToldFailure(key: string, error: unknown): void {
  if (findWrite(key)?.refusal === undefined) refuse(key, error, false);
}

const findWrite = (key: string) => useDineInStore.getState().writes.find((write) => write.key === key);

// -------------------------------------------------------------------------------------------------------------- requests

/** The server's answer; null when there was none. */
async function send(write: DineInWrite, restaurant: RestaurantStamp): Promise<Reply | null> {
  const { key: idempotencyKey, orderId, tableId } = write;
  const options = { idempotencyKey, skipOfflineQueue: true, isRepeated: true };
  const ask = (request: () => Promise<AxiosResponse>) => askServer(request, restaurant);
  switch (write.kind) {
    case 'pay':
      if (!(await mayPay(write))) return NOT_SENT;
      return ask(() =>
        orderAPI.markOrderAsPaid(orderId, write.paymentMethod, { ...options, paidAtMs: write.paidAtMs }),
      );
    case 'free':
      return ask(() => tableAPI.freeTable(tableId, { skipBill: true, orderId }, options));
    case 'lines': {
      if (isLocalPlaceholderOrderId(orderId)) return createOrder(write, ask);
      const { items, createdAt, kotPrinted, kotPrinter, customerNotes } = write.body;
      const about = { createdAt, kotPrinted, kotPrinter, customerNotes };
      return ask(() => orderAPI.addItemsToOrder(orderId, items, { ...options, ...about }));
    }
  }
}

/** How often a payment has waited for an acceptance, by its key, though the server could be reached. */
const waits = new Map<string, number>();
/** Takes some ten minutes. Money that never gets into the books is worse than a dish that is missing there. */
const MOST_WAITS = 50;

/** Once an order is paid, the server refuses what its guest has added. So the payment waits until that is accepted. */
async function mayPay({ key, orderId }: DineInWrite): Promise<boolean> {
  const isAnswered = await sendAcceptance(orderId);
  const count = (waits.get(key) ?? 0) + (hasInternet() ? 1 : 0);
  if (isAnswered || count > MOST_WAITS) {
    waits.delete(key);
    return true;
  }
  waits.set(key, count);
  return false;
}

type Ask = (request: () => Promise<AxiosResponse>) => Promise<Reply | null>;

async function createOrder(
  { body, tableId, orderId }: DineInWrite & { kind: 'lines' },
  ask: Ask,
): Promise<Reply | null> {
  const create = (order = body) => ask(() => orderAPI.createOrder(order));
  let day = isDayShut() ? await openDay() : 'open';
  let reply = day === 'open' ? await create() : null;
  if (getAuthErrorCode(reply?.error) === 'BUSINESS_DAY_CLOSED') {
    // Another device has closed the day, and this one hasn't heard of it.
    day = await openDay();
    if (day === 'open') reply = await create();
  }
  if (day === 'closed') return { status: 422, error: new Error(DAY_CLOSED) };
  if (day === 'unknown') return null;

  const again = withoutStock(body, reply?.error);
  if (again) {
    refreshStock();
    reply = await create(again);
  }
  const isClosed = writesOf(useDineInStore.getState(), orderId).some(({ kind }) => kind !== 'lines');
  if (reply?.status !== 409 || isClosed) return reply;
  const open = await ask(() => orderAPI.getOrdersByTable(tableId, { scope: 'open' }, { __goesAtOnce: true }));
  return open && { ...reply, openOrders: open.openOrders };
}

/**
 * Asks up to twice. Right before each request it makes sure that the restaurant to which the write belongs is still signed
 * in.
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
      // The work may be done all the same: then the server remembers its answer.
      if (attempt === 0 && GATEWAY_FAILURES.includes(status ?? 0)) continue;
      // A session that can't be renewed says nothing about the write: it isn't a refusal.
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

/** Has the server open the business day, as the first order of a day does. "closed": today's is over. */
async function openDay(): Promise<'open' | 'closed' | 'unknown'> {
  await useBusinessDayStore.getState().fetchCurrentDay({ ensure: true });
  if (!isDayShut()) return 'open';
  return useBusinessDayStore.getState().error ? 'unknown' : 'closed';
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
    // The order has ended elsewhere.
    void readOrderAgain(orderId);
  }
}
