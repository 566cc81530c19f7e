import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { isDayShut, whenDayOpens } from '@/domain/businessDay/businessDayStore';
import { isAboutBusinessDay } from '@/domain/businessDay/refusals';
import { orderAPI } from '@/domain/orders/api';
import { putCachedOrder } from '@/domain/orders/cachedOrders';
import { withoutStock } from '@/domain/orders/stockFlags';
import type { CreateOrderPayload, PosOrder } from '@/domain/orders/types';
import { noteOfTicket } from '@/domain/printers/kotPrinter';
import { currentTexts } from '@/i18n/currentTexts';
import { dialogs } from '@/platform/dialogs';
import { ids } from '@/platform/ids';
import { storage } from '@/platform/storage';
import { capturePosEvent } from '@/platform/telemetry';
import { openTill, putInTill, removeFromTill, saveTill } from '@/platform/till';
import { describeError, getHttpStatus } from '@/server/http';
import { getIsOnline } from '@/server/offline/network';
import { flushQueuedMutations } from '@/server/offline/offlineMutationQueue';
import { currentAccountStamp } from '@/server/session/accountStamp';
import { onServerClock } from '@/server/session/serverClock';
import { formatRupees } from '@/utils/money';
import { parseJson } from '@/utils/parseJson';
import { getCalendarDayKey, TIME_ZONE } from '@/utils/timeFormatter';
import { followWithPayment, isOwnSale, maySendSale, type SaleAnswer, sendSale } from './saleRequests';
import { joined, put, readEntry, readUnfinished, storeChanges } from './storedSales';
import type { OfflineOrderEntry, UnfinishedSale } from './types';

export type RecoveryPhase = 'online' | 'offline' | 'syncing';

interface OfflineState {
  /**
   * The sales that the server doesn't have yet, oldest first; those of other restaurants too, which wait for their own
   * staff. Screens use `useOwnOfflineOrders`.
   */
  offlineOrders: readonly OfflineOrderEntry[];
  /** Sales of which something still has to be printed or told to staff. */
  unfinished: readonly UnfinishedSale[];
  /** Sales for whose answer the checkout still waits: no other part of the app sends, shows or counts them. */
  awaited: ReadonlySet<string>;
  /** Those of the unfinished sales that were left over when the app ended: staff are asked about them. */
  left: ReadonlySet<string>;
  /** Sales are being sent. */
  isSyncing: boolean;
  /** When the device last stored a page of the menu, in milliseconds. No screen reads it. */
  lastMenuFetchedAt: number | null;
  recoveryPhase: RecoveryPhase;

  /** Reads what the device keeps. Never rejects. */
  init(): Promise<void>;
  /**
   * Keeps a sale for later and resolves with its client order id. Rejects when the device fails to store it. The checkout
   * doesn't call it: `startSale` stores the sale in one step with the emptied cart.
   */
  addOrder(payload: CreateOrderPayload): Promise<string>;
  removeOrder(id: string): Promise<void>;
  /** The user gives up a sale that the server refuses. */
  dismissFailed(id: string): Promise<void>;
  /** Sends the waiting sales one by one and tells how many the server took. A call while they are sent joins in. */
  syncOrders(): Promise<number>;
  touchMenuFetchedAt(): void;
  setRecoveryPhase(phase: RecoveryPhase): void;
}

const MENU_KEY = '@tavolex/last_menu_fetched_at';
/**
 * Earlier versions kept all sales as one list under this key. Now each sale has a key of its own that begins with it, for
 * the device can't read back a very long text.
 */
const ORDERS_KEY = '@tavolex/offline_orders';
const UNFINISHED_KEY = '@tavolex/unfinished_sales';

/**
 * When the server could not be reached although the network is up, no event tells that it is back: the sales are sent again
 * after this time. The timer also runs without a network: the recovery that starts when the network returns may join a run
 * that has dealt with the sales already.
 */
const NEXT_PASS_AFTER_MS = 30_000;

let syncing: Promise<number> | null = null;
let nextPass: ReturnType<typeof setTimeout> | undefined;

export const useOfflineStore = create<OfflineState>()((set, get) => {
  const sync = async () => {
    await whenSalesAreRead();
    const current = currentAccountStamp();
    // Oldest first, for the server numbers the bills as they arrive. A sale that gets no answer time after time, while the
    // server answers other requests, goes last: it would hold up the others.
    const waiting = get()
      .offlineOrders.filter((entry) => isOwnSale(entry, current))
      .sort((a, b) => Number(isStuck(a.id)) - Number(isStuck(b.id)) || a.timestamp - b.timestamp);
    if (waiting.length === 0) return 0;
    let booked = 0;
    try {
      if (!(await getIsOnline())) return 0;
      set({ isSyncing: true });
      for (const { id } of waiting) {
        const outcome = await replay(id);
        // The line is dead or very slow: each of the other sales would only wait for its time-out as well.
        if (outcome === 'unknown') {
          await noteSilence(id);
          break;
        }
        if (outcome === 'booked') booked += 1;
      }
      tellRefused(waiting.filter(({ status }) => status === 'pending').map(({ id }) => id));
      return booked;
    } finally {
      set({ isSyncing: false });
      if (get().offlineOrders.some(isWaiting)) syncSalesSoon(NEXT_PASS_AFTER_MS);
    }
  };

  const isWaiting = (entry: OfflineOrderEntry) =>
    entry.status === 'pending' && isOwnSale(entry) && !get().awaited.has(entry.id);

  const removeOrder = async (id: string) => {
    dropSale(id);
    await saveTill();
  };

  return {
    offlineOrders: [],
    unfinished: [],
    awaited: new Set(),
    left: new Set(),
    isSyncing: false,
    lastMenuFetchedAt: null,
    recoveryPhase: 'online',

    async init() {
      const fetchedAt = Number.parseInt((await storage.getItem(MENU_KEY).catch(() => null)) ?? '', 10);
      if (Number.isFinite(fetchedAt)) set({ lastMenuFetchedAt: fetchedAt });
      await whenSalesAreRead();
      set({ recoveryPhase: (await getIsOnline()) ? 'online' : 'offline' });
    },

    async addOrder(payload) {
      const entry = offlineOrderOf(payload);
      set(({ offlineOrders }) => ({ offlineOrders: put(offlineOrders, entry) }));
      await saveTill();
      reportWaiting(entry.payload);
      return entry.id;
    },

    removeOrder,
    dismissFailed: removeOrder,

    syncOrders() {
      syncing ??= sync().finally(() => {
        syncing = null;
      });
      return syncing;
    },

    touchMenuFetchedAt() {
      const lastMenuFetchedAt = Date.now();
      set({ lastMenuFetchedAt });
      storage.setItem(MENU_KEY, String(lastMenuFetchedAt)).catch(() => undefined);
    },

    setRecoveryPhase: (recoveryPhase) => set({ recoveryPhase }),
  };
});

/** Reports to the developers that a sale has to wait for the network or the server. */
export function reportWaiting({ clientOrderId, orderType }: CreateOrderPayload): void {
  capturePosEvent('offline_order_enqueued', { clientOrderId, orderType, retries: 0 });
}

export function offlineOrderOf(payload: CreateOrderPayload): OfflineOrderEntry {
  const id = payload.clientOrderId || ids.uuid();
  return {
    id,
    timestamp: Date.now(),
    payload: { ...payload, clientOrderId: id },
    retries: 0,
    lastError: null,
    status: 'pending',
    account: currentAccountStamp(),
  };
}

/** Notes whether the kitchen has the ticket of a sale, which may still wait for the server. */
export const noteSaleTicket = (saleId: string, { isPrinted }: { isPrinted: boolean }) =>
  useOfflineStore.setState(({ offlineOrders }) => ({
    offlineOrders: offlineOrders.map((entry) =>
      entry.id === saleId ? { ...entry, payload: { ...entry.payload, ...noteOfTicket(isPrinted) } } : entry,
    ),
  }));

/** The server has the sale, or nobody wants it any more. */
const dropSale = (gone: string) =>
  useOfflineStore.setState(({ offlineOrders }) => ({
    offlineOrders: offlineOrders.filter(({ id }) => id !== gone),
  }));

/** The waiting sales that the signed-in user may see. */
export const useOwnOfflineOrders = () =>
  useOfflineStore(
    useShallow(({ offlineOrders, awaited }) => {
      const current = currentAccountStamp();
      return offlineOrders.filter((entry) => isOwnSale(entry, current) && !awaited.has(entry.id));
    }),
  );

// ------------------------------------------------------------------------------------------------------------ recovery

/** Sends the waiting sales after a while; another call before that begins the wait anew. */
export function syncSalesSoon(delayMs = 200): void {
  clearTimeout(nextPass);
  nextPass = setTimeout(async () => {
    // Goods that were added to the stock may wait in that queue: without them the server could refuse a dish.
    await flushQueuedMutations().catch(() => undefined);
    await useOfflineStore.getState().syncOrders();
  }, delayMs);
}

/** For each sale: how often the server didn't answer it, but answered another request right after. */
const silences = new Map<string, number>();
const isStuck = (id: string) => (silences.get(id) ?? 0) >= 3;

async function noteSilence(id: string): Promise<void> {
  const status = await orderAPI.resolveOrderByClientId(id).then(() => 200, getHttpStatus);
  if (status !== null && status < 500) silences.set(id, (silences.get(id) ?? 0) + 1);
}

const find = (id: string) => useOfflineStore.getState().offlineOrders.find((entry) => entry.id === id);

/** The sales that reached the server through `replay` since the app's start, as the server has them. */
const confirmed = new Map<string, PosOrder | null>();
const watchers = new Map<string, () => void>();

/** Null: the sale was not sent. */
async function replay(id: string): Promise<SaleAnswer['outcome'] | null> {
  const entry = find(id);
  // Dismissed meanwhile, or somebody of another restaurant has signed in.
  if (!entry || !maySendSale(entry) || useOfflineStore.getState().awaited.has(id)) return null;
  if (entry.status === 'failed' && !isWorthAnotherTry(entry)) return null;

  const { answer, payload } = await deliver(entry);
  if (answer.outcome === 'booked') {
    // The guest may have paid while the sale was on its way.
    const payment = find(id)?.payment;
    if (payment && !(await followWithPayment(answer.order, payment))) return 'unknown';
    if (answer.order && isOwnSale(entry)) putCachedOrder(answer.order);
    const { retries, timestamp } = entry;
    const syncLatencyMs = Date.now() - timestamp;
    const source = 'offline_orders_store';
    capturePosEvent('order_synced', { clientOrderId: id, retries, syncLatencyMs, source });
    dropSale(id);
    confirmed.set(id, answer.order);
    watchers.get(id)?.();
  } else if (maySendSale(entry)) {
    keepFailed({ ...entry, payload }, answer);
  }
  return answer.outcome;
}

/** Also true for a sale that was refused because no business day was open: it goes when one is. */
export const willBeSent = ({ status, lastError }: OfflineOrderEntry): boolean =>
  status === 'pending' || isAboutBusinessDay(lastError ?? '');

/**
 * Staff were told that these sales would reach the server by themselves, so they must hear of a refusal, perhaps hours
 * later.
 */
export function tellRefused(ids: readonly string[]): void {
  const refused = ids
    .flatMap((id) => find(id) ?? [])
    .filter((entry) => !willBeSent(entry) && isOwnSale(entry));
  if (refused.length === 0) return;
  const lines = refused.map(
    ({ payload, lastError }) => `${formatRupees(payload.totalAmount ?? 0)} · ${lastError ?? ''}`,
  );
  void dialogs.alert(currentTexts().saleRefusedLaterTitle, lines.join('\n'));
}

const dayOf = (ms: number): string => getCalendarDayKey(new Date(onServerClock(ms)), TIME_ZONE);

async function deliver({
  id,
  payload,
  account,
  payment,
  timestamp,
}: OfflineOrderEntry): Promise<{ answer: SaleAnswer; payload: CreateOrderPayload }> {
  // A sale that is sent as paid has its money in the takings of its own day. If the guest paid on another one, the payment
  // follows the sale.
  const isPaidThatDay = payment && dayOf(payment.paidAtMs ?? timestamp) === dayOf(timestamp);
  const paid = isPaidThatDay && ({ paymentStatus: 'paid', paymentMethod: payment.paymentMethod } as const);
  const send = (order: CreateOrderPayload) => sendSale({ ...order, clientOrderId: id, ...paid }, account);
  const answer = await send(payload);
  const again = answer.outcome === 'refused' && withoutStock(payload, answer.error);
  return again ? { answer: await send(again), payload: again } : { answer, payload };
}

function keepFailed(
  { id, payload: { skipStockDeduction }, retries: earlier }: OfflineOrderEntry,
  answer: Exclude<SaleAnswer, { outcome: 'booked' }>,
): void {
  const lastError = describeError(answer.error);
  const retries = earlier + 1;
  const report = { clientOrderId: id, retries, error: lastError };
  const status = answer.outcome === 'refused' ? 'failed' : 'pending';
  if (status === 'failed') {
    const details = { ...report, terminal: true, source: 'offline_orders_store' };
    capturePosEvent('order_failed', details, 'error');
  } else {
    capturePosEvent('offline_order_sync_attempt_failed', report, 'warning');
  }
  useOfflineStore.setState(({ offlineOrders }) => ({
    offlineOrders: offlineOrders.map((entry) =>
      entry.id === id
        ? { ...entry, payload: { ...entry.payload, skipStockDeduction }, retries, lastError, status }
        : entry,
    ),
  }));
}

const SPEAKS_OF_SALE = /validation|invalid item|menu item/i;
const SPEAKS_OF_STOCK = /stock|not available/i;

/**
 * A sale that was refused because no business day was open can be sent when one is. One that was refused for a shortage can
 * be sent again without taking from the stock.
 */
function isWorthAnotherTry({ lastError, payload }: OfflineOrderEntry): boolean {
  const text = lastError ?? '';
  if (isAboutBusinessDay(text)) return !isDayShut();
  return !SPEAKS_OF_SALE.test(text) && !(SPEAKS_OF_STOCK.test(text) && payload.skipStockDeduction);
}

// Sends the sales that were refused because no business day was open. Nothing else may start it: perhaps the network stays
// up, and nobody sells anything.
whenDayOpens(syncSalesSoon);

const CONFIRMATION_MS = 600_000;

/** Calls `then` once when a recovery brings the sale to the server; not when staff dismiss it, nor after 10 minutes. */
export function notifyWhenOfflineOrderSynced(clientOrderId: string, then: () => void): void {
  if (confirmed.has(clientOrderId)) {
    then();
    return;
  }
  const stop = () => {
    clearTimeout(timer);
    watchers.delete(clientOrderId);
  };
  const timer = setTimeout(stop, CONFIRMATION_MS);
  watchers.set(clientOrderId, () => {
    stop();
    then();
  });
}

/** Whether a recovery has brought the sale to the server since the app's start. */
export const isSaleConfirmed = (clientOrderId: string): boolean => confirmed.has(clientOrderId);

/** The order that a sale has become at the server. */
export const orderOfSale = (clientOrderId: string): PosOrder | null => confirmed.get(clientOrderId) ?? null;

// ------------------------------------------------------------------------------------------------------------- the device

let areSalesRead = false;

/** Reads the stored sales before any is sent. If the device fails to, those in memory are sent all the same. */
const whenSalesAreRead = () => (areSalesRead ? Promise.resolve() : saveTill().catch(() => undefined));

let isRestoring = false;

useOfflineStore.subscribe(({ offlineOrders, unfinished }, before) => {
  if (isRestoring) return;
  storeChanges(ORDERS_KEY, offlineOrders, before.offlineOrders);
  storeChanges(UNFINISHED_KEY, unfinished, before.unfinished);
});

openTill({
  prefix: ORDERS_KEY,
  restore(texts) {
    const earlier = parseJson(texts.get(ORDERS_KEY));
    const takenOver = Array.isArray(earlier) ? earlier.flatMap(readEntry) : [];
    const own = [...texts].flatMap(([key, text]) => (key === ORDERS_KEY ? [] : readEntry(parseJson(text))));
    restore(({ offlineOrders }) => ({
      offlineOrders: joined([...own, ...takenOver], offlineOrders),
    }));
    for (const entry of takenOver) putInTill(`${ORDERS_KEY}/${entry.id}`, () => JSON.stringify(entry));
    if (texts.has(ORDERS_KEY)) removeFromTill(ORDERS_KEY);
    areSalesRead = true;
  },
});

openTill({
  prefix: UNFINISHED_KEY,
  restore(texts) {
    const stored = [...texts.values()].flatMap(readUnfinished);
    restore(({ unfinished }) => ({
      unfinished: joined(stored, unfinished),
      left: new Set(stored.map(({ id }) => id)),
    }));
  },
});

/** Sets what was just read from the device, without writing it there again. */
function restore(change: (state: OfflineState) => Partial<OfflineState>): void {
  isRestoring = true;
  useOfflineStore.setState(change);
  isRestoring = false;
}
