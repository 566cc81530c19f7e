import { create } from 'zustand';
import { storage } from '@/platform/storage';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { refetchLists } from '@/server/cache/refetchLists';
import { describeError, getServerMessage, isAuthHttpError, sanitizeUserFacingError } from '@/server/http';
import { isRefusal } from '@/server/http/errors';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { currentAccountStamp, isSameRestaurant, type RestaurantStamp } from '@/server/session/accountStamp';
import { forgetAfter } from '@/server/session/lifetimes';
import { serverNow } from '@/server/session/serverClock';
import { localYmd } from '@/utils/calendar';
import { parseJson } from '@/utils/parseJson';
import { isRecord, type UnknownRecord } from '@/utils/serverValues';
import { businessDayAPI } from './api';
import { clearOrdersDeltaStorage } from './ordersDeltaStorage';
import type { BusinessDay, BusinessShift, SalesTotals } from './types';

interface CurrentDay {
  /** The open day's date, "YYYY-MM-DD"; null while no day is open. */
  businessDate: string | null;
  /** "loading" until the server has answered for the first time. */
  currentDayStatus: 'loading' | 'open' | 'closed';
  businessDay: BusinessDay | null;
  currentShift: BusinessShift | null;
  shiftTotals: SalesTotals | null;
  dayTotals: SalesTotals | null;
  /** Staff have to say whether a new day begins. */
  needsDayDecision: boolean;
  /** The restaurant opens and closes its days by hand. */
  businessDayEnabled: boolean;
  lastClosedBusinessDay: BusinessDay | null;
  reopenEligible: boolean;
  minutesSinceClose: number | null;
}

interface Asking {
  /** Unless it is false, the server opens today's day if none is open. Only whoever is about to send an order wants that. */
  ensure?: boolean;
  /** Something is sent once the day is known. */
  isAwaited?: boolean;
}

interface Actions {
  /** Shows the day that the device keeps. False when it keeps none, or when an open day is known already. */
  hydrateFromCache(): Promise<boolean>;
  /** Never rejects: `error` tells what went wrong. Without a network the last known day stays, and it is asked again. */
  fetchCurrentDay(options?: Asking): Promise<void>;
  clearBusinessDay(): void;

  // No screen calls these: days are opened and closed in the owner portal. False or null after a failure.
  openDay(notes?: string): Promise<boolean>;
  reopenDay(notes?: string): Promise<boolean>;
  endShift(notes?: string, startNext?: boolean): Promise<unknown>;
  closeDay(day?: string | { notes?: string; closedReason?: string }): Promise<unknown>;
}

type BusinessDayState = CurrentDay & Actions & { loading: boolean; error: string | null };

const NO_DAY: CurrentDay = {
  businessDate: null,
  currentDayStatus: 'closed',
  businessDay: null,
  currentShift: null,
  shiftTotals: null,
  dayTotals: null,
  needsDayDecision: false,
  businessDayEnabled: false,
  lastClosedBusinessDay: null,
  reopenEligible: false,
  minutesSinceClose: null,
};
const UNKNOWN_DAY: CurrentDay = { ...NO_DAY, currentDayStatus: 'loading' };

const SNAPSHOT_KEY = 'tavolex_business_day_snapshot_v1';
const RETRY_MS = 15_000;
const FETCH_FAILED = 'Failed to fetch business day';

const isBusinessDate = (date: unknown): date is string =>
  typeof date === 'string' && /^\d{4}-\d\d-\d\d$/.test(date);

const recordOrNull = <T extends object>(value: unknown) => (isRecord(value) ? (value as T) : null);
const numberOrNull = (value: unknown) => (typeof value === 'number' ? value : null);

function readCurrentDay(reply: UnknownRecord): Partial<CurrentDay> {
  const businessDayEnabled = reply.businessDayEnabled === true;
  const businessDay = recordOrNull<BusinessDay>(reply.data);
  if (reply.status === 'open' && isBusinessDate(businessDay?.businessDate)) {
    return {
      ...NO_DAY,
      businessDate: businessDay.businessDate,
      currentDayStatus: 'open',
      businessDay,
      currentShift: recordOrNull(reply.shift),
      shiftTotals: recordOrNull(reply.shiftTotals),
      dayTotals: recordOrNull(reply.dayTotals),
      businessDayEnabled,
    };
  }
  if (reply.status === 'open') {
    console.error('[businessDayStore] Invalid or missing businessDate on open day:', reply);
    const needsDayDecision = Boolean(reply.needsDayDecision);
    return { businessDate: null, currentDayStatus: 'closed', needsDayDecision };
  }
  return {
    ...NO_DAY,
    needsDayDecision: Boolean(reply.needsDayDecision),
    businessDayEnabled,
    lastClosedBusinessDay: recordOrNull(reply.lastClosedBusinessDay),
    reopenEligible: Boolean(reply.reopenEligible),
    minutesSinceClose: numberOrNull(reply.minutesSinceClose),
  };
}

// ------------------------------------------------------------------------------------------------- what the device keeps

function storeDay(day: CurrentDay): void {
  const { restaurantId, apiBase } = currentAccountStamp() ?? {};
  const fields = Object.keys(NO_DAY) as (keyof CurrentDay)[];
  const snapshot = {
    ...Object.fromEntries(fields.map((field) => [field, day[field]])),
    cachedAt: Date.now(),
    restaurant: { restaurantId, apiBase },
  };
  // If this fails, the next start only has to wait for the server.
  storage.setItem(SNAPSHOT_KEY, JSON.stringify(snapshot)).catch(() => undefined);
}

/** Null when there is none, or when it is another restaurant's. One that names no restaurant is from an older version. */
async function readStoredDay(): Promise<CurrentDay | null> {
  const stored = parseJson(await storage.getItem(SNAPSHOT_KEY).catch(() => null));
  if (!isRecord(stored)) return null;
  const { restaurant, cachedAt: _cachedAt, ...day } = stored;
  const isOurs = !restaurant || isSameRestaurant(restaurant as RestaurantStamp, currentAccountStamp());
  return isOurs ? { ...UNKNOWN_DAY, ...(day as Partial<CurrentDay>) } : null;
}

// -------------------------------------------------------------------------------------------------------------- the store

const signedInPlace = () => {
  const account = currentAccountStamp();
  return account && `${account.apiBase} ${account.restaurantId}`;
};

/** Requests are numbered: a reply that arrives after a newer one's changes nothing. */
let lastAsked = 0;
let lastAnswered = 0;
let willAskAgain = false;
/** When the last request was sent, by the server's clock. */
let lastAskedMs = 0;
/** Reads the totals after the last changes. */
let totalsTimer: ReturnType<typeof setTimeout> | undefined;

export const useBusinessDayStore = create<BusinessDayState>()((set, get) => {
  /** One timer for all callers: the first request that fails decides with which options the day is asked for again. */
  const askAgainLater = (options: Asking) => {
    if (willAskAgain || !AuthSessionManager.isAuthenticated()) return;
    willAskAgain = true;
    setTimeout(() => {
      willAskAgain = false;
      if (AuthSessionManager.isAuthenticated()) void get().fetchCurrentDay(options);
    }, RETRY_MS);
  };

  /** What to show while the server can't be asked. */
  const keepKnownDay = async (error: unknown, before: CurrentDay): Promise<Partial<BusinessDayState>> => {
    const text = sanitizeUserFacingError(error, FETCH_FAILED);
    if (!isRetryableBusinessDayError(error)) return { error: text };
    if (before.currentDayStatus === 'open' && isBusinessDate(get().businessDate)) {
      return { error: 'Offline — using last known business day' };
    }
    const stored = await readStoredDay();
    if (stored?.currentDayStatus === 'open' && isBusinessDate(stored.businessDate)) {
      return { ...stored, error: 'Offline — using cached business day' };
    }
    return { currentDayStatus: before.currentDayStatus === 'closed' ? 'closed' : 'loading', error: text };
  };

  const change = async <T>(work: () => Promise<T>, fallback: string): Promise<T | null> => {
    set({ loading: true, error: null });
    try {
      return await work();
    } catch (error) {
      set({ error: getServerMessage(error) || fallback });
      return null;
    } finally {
      set({ loading: false });
    }
  };

  return {
    ...UNKNOWN_DAY,
    loading: false,
    error: null,

    async hydrateFromCache() {
      const stored = await readStoredDay();
      const { currentDayStatus, businessDate } = get();
      if (!stored || (currentDayStatus === 'open' && businessDate)) return false;
      set({ ...stored, loading: false, error: null });
      return true;
    },

    async fetchCurrentDay(options = {}) {
      lastAsked += 1;
      lastAskedMs = serverNow();
      stopTotalsTimer();
      const asked = lastAsked;
      const before = get();
      const place = signedInPlace();
      const isOutdated = () => asked < lastAnswered || signedInPlace() !== place;
      set({ loading: true, error: null });
      try {
        const { data } = await businessDayAPI.getCurrentDay(options);
        if (isOutdated()) return set({ loading: false });
        lastAnswered = asked;
        set({ ...readCurrentDay(isRecord(data) ? data : {}), loading: false, error: null });
        const { businessDay, businessDate } = get();
        storeDay(get());
        const isSameDay =
          businessDay?._id === before.businessDay?._id && businessDate === before.businessDate;
        // "loading" means that no day was known before: then no list shows another day's orders.
        if (!isSameDay && before.currentDayStatus !== 'loading') invalidateOrdersForBusinessDayChange();
      } catch (error) {
        if (isOutdated()) return set({ loading: false });
        if (isRetryableBusinessDayError(error)) askAgainLater(options);
        else console.error('[businessDayStore] Failed to fetch current day:', describeError(error));
        const known = await keepKnownDay(error, before);
        set(isOutdated() ? { loading: false } : { ...known, loading: false });
      }
    },

    clearBusinessDay() {
      const { businessDayEnabled } = get();
      set({ ...NO_DAY, businessDayEnabled });
      storage.removeItem(SNAPSHOT_KEY).catch(() => undefined);
    },

    async openDay(notes = '') {
      const isOpen = await change(async () => {
        const { data } = await businessDayAPI.openDay(notes);
        if (!isBusinessDate(data?.data?.businessDate)) return false;
        await get().fetchCurrentDay();
        invalidateOrdersForBusinessDayChange();
        return true;
      }, 'Failed to open business day');
      return isOpen === true;
    },
    async reopenDay(notes = '') {
      set({ shiftTotals: null, dayTotals: null });
      const isOpen = await change(async () => {
        await businessDayAPI.reopenDay(notes);
        await get().fetchCurrentDay();
        return true;
      }, 'Could not reopen business day');
      return isOpen === true;
    },
    endShift: (notes = '', startNext = true) =>
      change(async () => {
        const { data } = await businessDayAPI.endShift({ notes, startNext });
        await get().fetchCurrentDay();
        return data?.data ?? null;
      }, 'Failed to end shift'),
    closeDay: async (day) =>
      (await change(async () => {
        const { data } = await businessDayAPI.closeDay(day);
        get().clearBusinessDay();
        invalidateOrdersForBusinessDayChange();
        return data?.summary;
      }, 'Failed to close business day')) ?? false,
  };
});

// ------------------------------------------------------------------------------------------------------ what orders change

/** While a day is open, orders change only its totals. They are read so often at most. */
const TOTALS_MS = 60_000;

const readDay = () => void useBusinessDayStore.getState().fetchCurrentDay({ ensure: false });

/** To be called after orders have changed: they may have opened the day. */
export function followDay(): void {
  const nowMs = serverNow();
  const isSameDate = localYmd(new Date(nowMs)) === localYmd(new Date(lastAskedMs));
  const isKnown = useBusinessDayStore.getState().currentDayStatus === 'open' && isSameDate;
  // The clock may have been set back since.
  const waitMs = isKnown ? TOTALS_MS - Math.abs(nowMs - lastAskedMs) : 0;
  if (waitMs <= 0) {
    readDay();
    return;
  }
  totalsTimer ??= setTimeout(readDay, waitMs);
}

function stopTotalsTimer(): void {
  clearTimeout(totalsTimer);
  totalsTimer = undefined;
}

/** The last day of an order that wasn't the known one. */
let otherDay = '';

/**
 * To be called with each order that was changed, on any device. If it is of another day than the known one, that may have been
 * closed meanwhile, and the next one opened. Or somebody has ended an old order: once for each day is enough.
 */
export function noteDayOfOrder(order: { businessDayId?: string | null; businessDate?: string }): void {
  const { currentDayStatus, businessDay, businessDate } = useBusinessDayStore.getState();
  if (currentDayStatus !== 'open' || !order.businessDate) return;
  const day = `${order.businessDayId ?? ''} ${order.businessDate}`;
  if (day === `${businessDay?._id ?? ''} ${businessDate}` || day === otherDay) return;
  otherDay = day;
  readDay();
}

/** No orders can be taken: the restaurant opens its days by hand, and none is open as far as the device knows. */
export function isDayShut(): boolean {
  const { businessDayEnabled, currentDayStatus } = useBusinessDayStore.getState();
  return businessDayEnabled && currentDayStatus !== 'open';
}

/** Calls `then` each time that a day has opened. */
export const whenDayOpens = (then: () => void) =>
  useBusinessDayStore.subscribe(({ currentDayStatus }, before) => {
    if (currentDayStatus === 'open' && before.currentDayStatus !== 'open') then();
  });

/** Another restaurant's day is unknown until the server tells it. */
export function forgetBusinessDay(): void {
  lastAnswered = lastAsked;
  useBusinessDayStore.setState({ ...UNKNOWN_DAY, loading: false, error: null });
}

forgetAfter('restaurant', forgetBusinessDay);
forgetAfter('session', stopTotalsTimer);

/** True when asking again may bring an answer. */
export const isRetryableBusinessDayError = (error: unknown): boolean =>
  isAuthHttpError(error) || !isRefusal(error);

/** The orders and reports that were loaded belong to another day: they are dropped or read anew. */
export function invalidateOrdersForBusinessDayChange(): void {
  clearOrdersDeltaStorage();
  getQueryClient()?.removeQueries({ queryKey: ['orders', 'summary'] });
  refetchLists('orders', 'reports', 'businessDays');
}
