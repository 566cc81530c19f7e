import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { useBusinessDayStore } from '@/domain/businessDay/businessDayStore';
import { orderAPI } from '@/domain/orders/api';
import type { CreateOrderPayload } from '@/domain/orders/types';
import { fetchOrderIdByClientOrderId } from '@/domain/tables/runningOrder';
import { ids } from '@/platform/ids';
import { storage } from '@/platform/storage';
import { storedList } from '@/platform/storedList';
import { capturePosEvent, devWarn } from '@/platform/telemetry';
import { describeError, getHttpStatus } from '@/server/http';
import { getErrorMessage, getFailureCode } from '@/server/http/errors';
import { getIsOnline } from '@/server/offline/network';
import {
  type AccountStamp,
  currentAccountStamp,
  isSameAccount,
  isSameRestaurant,
} from '@/server/session/accountStamp';
import { isRecord, readText } from '@/utils/serverValues';

/** A counter sale that the server doesn't have yet. */
export interface OfflineOrderEntry {
  /** The sale's client order id, under which the server counts it once. */
  id: string;
  /** When the sale was queued, in milliseconds. */
  timestamp: number;
  payload: CreateOrderPayload;
  /** Failed replays. */
  retries: number;
  lastError: string | null;
  /** "failed": the server refused the sale, and will again. */
  status: 'pending' | 'failed';
  /** Who made the sale: it is sent only to this account's restaurant. */
  account?: AccountStamp | null;
}

export type RecoveryPhase = 'online' | 'offline' | 'syncing';

interface OfflineState {
  /** Oldest first, those of other restaurants too: they wait for their own staff. Screens use `useOwnOfflineOrders`. */
  offlineOrders: readonly OfflineOrderEntry[];
  /** Sales are being sent. */
  isSyncing: boolean;
  /** When the device last stored a page of the menu, in milliseconds. */
  lastMenuFetchedAt: number | null;
  recoveryPhase: RecoveryPhase;

  /** Reads what the device keeps. Never rejects. */
  init(): Promise<void>;
  /** Keeps a sale for later and resolves with its client order id. Rejects when the device fails to store it. */
  addOrder(payload: CreateOrderPayload): Promise<string>;
  removeOrder(id: string): Promise<void>;
  /** The user gives up a sale that the server refuses. */
  dismissFailed(id: string): Promise<void>;
  /** Sends the waiting sales one by one. A call while they are sent joins in. */
  syncOrders(): Promise<void>;
  touchMenuFetchedAt(): void;
  setRecoveryPhase(phase: RecoveryPhase): void;
}

const MENU_KEY = '@tavolex/last_menu_fetched_at';

type Entries = readonly OfflineOrderEntry[];

const stored = storedList<OfflineOrderEntry>({
  key: '@tavolex/offline_orders',
  read: (list) => (Array.isArray(list) ? list.flatMap(readEntry) : []),
  ignoresBrokenText: true,
});

function readEntry(value: unknown): OfflineOrderEntry[] {
  const entry = isRecord(value) ? value : {};
  const payload = (isRecord(entry.payload) ? entry.payload : {}) as unknown as CreateOrderPayload;
  const id = readText(entry.id) || readText(payload.clientOrderId);
  if (!id) return [];
  return [
    {
      id,
      timestamp: Number(entry.timestamp) || Date.now(),
      payload,
      retries: typeof entry.retries === 'number' ? entry.retries : 0,
      lastError: readText(entry.lastError) || null,
      status: entry.status === 'failed' ? 'failed' : 'pending',
      // Sales from before accounts were noted are those of whoever was signed in.
      account: (entry.account as AccountStamp | undefined) ?? currentAccountStamp(),
    },
  ];
}

let loading: Promise<void> | null = null;
let syncing: Promise<void> | null = null;

export const useOfflineStore = create<OfflineState>()((set, get) => {
  /**
   * Once. A sale that was queued meanwhile is newer than its stored copy. Where the device fails to read them, the sales in
   * memory are sent all the same.
   */
  const load = () => {
    loading ??= stored.load().then(
      (entries) => set(({ offlineOrders }) => ({ offlineOrders: offlineOrders.reduce(put, entries) })),
      (error) => {
        loading = null;
        devWarn('[offlineStore] init failed', error);
      },
    );
    return loading;
  };

  /** In memory at once, on the device when it resolves. */
  const change = async (make: (entries: Entries) => Entries) => {
    set(({ offlineOrders }) => ({ offlineOrders: make(offlineOrders) }));
    await stored.update(make);
  };

  const removeOrder = async (id: string) => {
    await load();
    await change((entries) => entries.filter((entry) => entry.id !== id));
  };

  const patch = (id: string, fields: Partial<OfflineOrderEntry>) =>
    change((entries) => entries.map((entry) => (entry.id === id ? { ...entry, ...fields } : entry)));

  const sync = async () => {
    await load();
    const waiting = get().offlineOrders.filter(isOwn);
    if (waiting.length === 0 || !(await getIsOnline())) return;
    set({ isSyncing: true });
    try {
      for (const entry of waiting) await replay(entry);
    } finally {
      set({ isSyncing: false });
    }
  };

  const replay = async (entry: OfflineOrderEntry) => {
    const { id } = entry;
    if (entry.status === 'failed') {
      if (!isWorthAnotherTry(entry) || (await tryResolveOfflineOrderOnServer(id, removeOrder))) return;
      await patch(id, { status: 'pending', lastError: null });
    }
    const live = get().offlineOrders.find((one) => one.id === id);
    // Dismissed meanwhile, or somebody of another restaurant has signed in.
    if (!live || live.status === 'failed' || !isOwn(live)) return;
    try {
      await orderAPI.createOrder(live.payload);
    } catch (error) {
      if (!(await tryResolveOfflineOrderOnServer(id, removeOrder))) await keepFailed(entry, error);
      return;
    }
    const report = { clientOrderId: id, retries: entry.retries, syncLatencyMs: Date.now() - entry.timestamp };
    capturePosEvent('order_synced', { ...report, source: 'offline_orders_store' });
    await removeOrder(id);
  };

  const keepFailed = async ({ id, retries: earlier }: OfflineOrderEntry, error: unknown) => {
    const lastError = describeError(error);
    const retries = earlier + 1;
    const report = { clientOrderId: id, retries, error: lastError };
    if (isPermanentOrderSyncFailure(error, lastError)) {
      const details = { ...report, terminal: true, source: 'offline_orders_store' };
      capturePosEvent('order_failed', details, 'error');
      await patch(id, { retries, lastError, status: 'failed' });
    } else {
      capturePosEvent('offline_order_sync_attempt_failed', report, 'warning');
      await patch(id, { retries, lastError });
    }
  };

  return {
    offlineOrders: [],
    isSyncing: false,
    lastMenuFetchedAt: null,
    recoveryPhase: 'online',

    async init() {
      const fetchedAt = Number.parseInt((await storage.getItem(MENU_KEY).catch(() => null)) ?? '', 10);
      if (Number.isFinite(fetchedAt)) set({ lastMenuFetchedAt: fetchedAt });
      await load();
      set({ recoveryPhase: (await getIsOnline()) ? 'online' : 'offline' });
    },

    async addOrder(payload) {
      const id = payload.clientOrderId || ids.uuid();
      const entry: OfflineOrderEntry = {
        id,
        timestamp: Date.now(),
        payload: { ...payload, clientOrderId: id },
        retries: 0,
        lastError: null,
        status: 'pending',
        account: currentAccountStamp(),
      };
      await change((entries) => put(entries, entry));
      const report = { clientOrderId: id, orderType: payload.orderType, retries: 0 };
      capturePosEvent('offline_order_enqueued', report);
      return id;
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
      // The time is only shown.
      storage.setItem(MENU_KEY, String(lastMenuFetchedAt)).catch(() => undefined);
    },

    setRecoveryPhase: (recoveryPhase) => set({ recoveryPhase }),
  };
});

/** In the place of the entry with its id, else at the end. */
function put(entries: Entries, entry: OfflineOrderEntry): Entries {
  const isKnown = entries.some(({ id }) => id === entry.id);
  return isKnown ? entries.map((one) => (one.id === entry.id ? entry : one)) : [...entries, entry];
}

/** The waiting sales that the signed-in user may see. */
export const useOwnOfflineOrders = () =>
  useOfflineStore(useShallow(({ offlineOrders }) => offlineOrders.filter(isOwn)));

/** Whether the signed-in user's restaurant made the sale. */
function isOwn({ account }: OfflineOrderEntry): boolean {
  const current = currentAccountStamp();
  if (!account || !current) return current !== null;
  // The sale may be from before its user's restaurant was known.
  return isSameAccount(account, current) || isSameRestaurant(account, current);
}

const SPEAKS_OF_DAY = /business day|day is not open/i;
const SPEAKS_OF_SALE = /validation|invalid item|menu item|stock|not available/i;

/** A refusal because of the closed day ends with the day. */
function isWorthAnotherTry({ lastError }: OfflineOrderEntry): boolean {
  const { businessDayEnabled, currentDayStatus } = useBusinessDayStore.getState();
  if (SPEAKS_OF_DAY.test(lastError ?? '')) return !businessDayEnabled || currentDayStatus === 'open';
  return !isPermanentOrderSyncFailure(null, lastError);
}

/** The same sale may be taken later, whatever the error's text says. */
export function isRetryableOrderSyncError(error: unknown): boolean {
  const status = getHttpStatus(error);
  if (status !== null) return status >= 500 || status === 408 || status === 429;
  return (
    /^(ERR_NETWORK|ECONNABORTED|ERR_OFFLINE)$/.test(getFailureCode(error)) ||
    /^(Network Error|OfflineError)$/.test(getErrorMessage(error))
  );
}

/** The server will refuse the sale again. Without an error its text alone decides. */
export function isPermanentOrderSyncFailure(error: unknown, text?: string | null): boolean {
  if (error && isRetryableOrderSyncError(error)) return false;
  const words = text ?? getErrorMessage(error);
  return SPEAKS_OF_SALE.test(words) || SPEAKS_OF_DAY.test(words);
}

/** The reply to an earlier attempt may have got lost: then the server has the sale already. */
export async function tryResolveOfflineOrderOnServer(
  clientOrderId: string,
  remove: (id: string) => Promise<void>,
): Promise<boolean> {
  if (!(await fetchOrderIdByClientOrderId(clientOrderId))) return false;
  await remove(clientOrderId);
  const report = { clientOrderId, recoveredBy: 'client_order_id', source: 'offline_orders_store' };
  capturePosEvent('order_synced', report);
  return true;
}
