import { useOfflineStore, useOwnOfflineOrders, willBeSent } from '@/domain/checkout/offlineStore';
import { isOwnSale } from '@/domain/checkout/saleRequests';
import { dismissDelivery, loadDeliveries, useDeliveryStore } from '@/domain/procurement/deliveries';
import { useOwnDeliveries } from '@/domain/procurement/useDeliveries';
import {
  countPendingLocalDineInSync,
  runDineInBackgroundSyncPass,
} from '@/domain/tables/dineIn/dineInBackgroundSync';
import { dismissTableWrite, flushTable } from '@/domain/tables/dineIn/dineInOutbox';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import type { DineInState, DineInWrite, WriteRefusal } from '@/domain/tables/dineIn/dineInTypes';
import { isDeliverable, isOfTheRestaurant } from '@/server/offline/mutationRights';
import { listAllMutations, listPendingMutations, listWaitingMutations } from '@/server/offline/mutationStore';
import type { OfflineMutation, RefusedMutation } from '@/server/offline/mutationTypes';
import { flushQueuedMutations } from '@/server/offline/offlineMutationQueue';
import {
  dismissRefusedMutation,
  listRefusedMutations,
  putBackRefusedMutations,
} from '@/server/offline/refusedMutations';
import { useQueueValue } from '@/server/offline/useQueueValue';
import { kindOf } from '@/server/offline/writeKinds';
import { listUnderWay } from '@/server/offline/writesUnderWay';
import {
  type AccountStamp,
  currentAccountStamp,
  isSameAccount,
  isSameRestaurant,
} from '@/server/session/accountStamp';
import { changeWords, deliveryTitle, mutationTitle, orderTitle, tableTitle } from './rowTexts';

/* The places where things wait on this device until the server has them, behind one interface. */

export interface Row {
  id: string;
  title: string;
  /** Milliseconds: when it was made; when it was refused last, where that is known. */
  atMs?: number;
  /** Shown beside the time. */
  note?: string;
  /** Why the server doesn't take it; may be empty. */
  reason?: string;
}

export interface Outbox {
  /** What waits or was refused, as far as the signed-in user may see it. `count`: all of it, also what isn't listed. */
  useOwed(): { count: number; waiting: readonly Row[]; refused: readonly Row[] };
  /** Sends what waits. Resolves with how many things the server took that lists on the screens may still lack. */
  send(): Promise<number>;
  /** Has the refused things sent once more. */
  retry?(): Promise<unknown>;
  /** Staff give it up: it is never sent again. */
  dismiss(id: string): Promise<void>;
  /** How many things wait that only the signed-in user may send. */
  countOwn?(): Promise<number>;
  /** How many wait that whoever signs in here next may send too. Without those that the server has refused for good. */
  countShared?(): number;
}

const NO_WRITES: readonly OfflineMutation[] = [];
const NO_REFUSALS: readonly RefusedMutation[] = [];

/** All changes that have no outbox of their own: guests, dishes, stock, settings. */
export const changes: Outbox = {
  useOwed() {
    const waiting = useQueueValue(listPendingMutations, NO_WRITES);
    const refused = useQueueValue(listRefusedMutations, NO_REFUSALS);
    return {
      count: waiting.length + refused.length,
      waiting: waiting.map((write) => ({
        id: write.id,
        title: mutationTitle(write),
        atMs: write.enqueuedAt,
        note: changeWords(write),
      })),
      refused: refused.map((write) => ({
        id: write.id,
        title: changeWords(write) || mutationTitle(write),
        atMs: write.failedAt,
        note: write.userName,
        reason: write.reason,
      })),
    };
  },
  send: async () => (await flushQueuedMutations()).ok,
  retry: putBackRefusedMutations,
  dismiss: dismissRefusedMutation,
  async countOwn() {
    const present = currentAccountStamp();
    const underWay = listUnderWay().filter(kindOf);
    const own = [...(await listPendingMutations()), ...underWay].filter(
      (write) => isSameAccount(write.account, present) && !isOfTheRestaurant(write),
    );
    return new Set(own.map(({ id }) => id)).size;
  },
};

/**
 * Goods that came, or their bills. Refused ones are sent again only from their own screen, where staff first see what is
 * still open.
 */
export const deliveries: Outbox = {
  useOwed() {
    const rows = useOwnDeliveries().map(({ id, orderId, savedAt, refused }) => ({
      id,
      title: deliveryTitle(orderId),
      atMs: savedAt,
      reason: refused ?? undefined,
    }));
    return {
      count: rows.length,
      waiting: rows.filter(({ reason }) => reason === undefined),
      refused: rows.filter(({ reason }) => reason !== undefined),
    };
  },
  // `changes` sends them, before everything else.
  send: async () => 0,
  dismiss: dismissDelivery,
  async countOwn() {
    await loadDeliveries();
    const present = currentAccountStamp();
    const all = useDeliveryStore.getState().deliveries;
    return all.filter(({ account, refused }) => refused === null && isSameAccount(account, present)).length;
  },
};

/** What was sold at the counter. */
export const sales: Outbox = {
  useOwed() {
    const orders = useOwnOfflineOrders();
    const waiting = orders.filter(({ status }) => status === 'pending');
    const refused = orders.filter(({ status }) => status === 'failed');
    return {
      count: waiting.length + refused.length,
      waiting: waiting.map((entry) => ({
        id: entry.id,
        title: orderTitle(entry),
        atMs: entry.timestamp,
        note: entry.retries > 0 ? `retry ${entry.retries}` : '',
      })),
      refused: refused.map((entry) => ({
        id: entry.id,
        title: orderTitle(entry),
        atMs: entry.timestamp,
        reason: entry.lastError ?? '',
      })),
    };
  },
  send: () => useOfflineStore.getState().syncOrders(),
  dismiss: (id) => useOfflineStore.getState().dismissFailed(id),
  countShared: () =>
    useOfflineStore.getState().offlineOrders.filter((sale) => willBeSent(sale) && isOwnSale(sale)).length,
};

const isRefused = (write: DineInWrite): write is DineInWrite & { refusal: WriteRefusal } =>
  write.refusal !== undefined && !write.refusal.isPassing;

const isPayment = (write: DineInWrite): boolean => write.kind === 'pay' && !isRefused(write);

/** What is listed counts one by one, everything else by table. */
function countTableWrites({ tableOrders, writes }: DineInState): number {
  const listed = writes.filter((write) => isPayment(write) || isRefused(write));
  const orderIds = new Set(listed.map(({ orderId }) => orderId));
  const others = Object.entries(tableOrders).filter(([, { orderId }]) => !orderIds.has(orderId ?? ''));
  const rest = {
    tableOrders: Object.fromEntries(others),
    writes: writes.filter(({ orderId }) => !orderIds.has(orderId)),
  };
  return listed.length + countPendingLocalDineInSync(rest);
}

/**
 * Dishes, payments and freed tables. The tables themselves show what waits, except the money that was taken there: afterwards
 * the table is free.
 */
export const tables: Outbox = {
  useOwed() {
    const writes = useDineInStore((state) => state.writes);
    const refused = writes.filter(isRefused);
    const payments = writes.filter(isPayment);
    return {
      count: useDineInStore(countTableWrites),
      waiting: payments.map((write) => {
        // It also waits for the dishes before it.
        const refusal = writes.find(({ orderId, refusal }) => orderId === write.orderId && refusal)?.refusal;
        return { id: write.key, title: tableTitle(write), atMs: refusal?.atMs, note: refusal?.reason };
      }),
      refused: refused.map((write) => ({
        id: write.key,
        title: tableTitle(write),
        atMs: write.refusal.atMs,
        reason: write.refusal.reason,
      })),
    };
  },
  async send() {
    await runDineInBackgroundSyncPass();
    return 0;
  },
  retry() {
    const { writes } = useDineInStore.getState();
    const ids = new Set(writes.filter(isRefused).map(({ tableId }) => tableId));
    return Promise.all([...ids].map((tableId) => flushTable(tableId)));
  },
  dismiss: dismissTableWrite,
  // Dishes that were only typed stay here until staff send them.
  countShared() {
    const { writes } = useDineInStore.getState();
    // What was done later at the same order waits behind a refused write.
    const stuck = new Set(writes.filter(isRefused).map(({ orderId }) => orderId));
    return new Set(writes.flatMap(({ orderId, tableId }) => (stuck.has(orderId) ? [] : tableId))).size;
  },
};

/** What adds to the stock reaches the server before what takes from it. */
export const OUTBOXES = { deliveries, changes, sales, tables };

const countMoney = (writes: readonly OfflineMutation[]): number =>
  writes.filter(({ amount }) => amount !== undefined).length;

/** Money that was taken for orders without a table. Whoever signs in here next may send it. */
export const countPayments = async (): Promise<number> => countMoney(await listPendingMutations());

/** Sales, table orders and their money that only this device has, whoever made them: for the sign-in, where nobody is known. */
export async function countOrdersHere(): Promise<number> {
  const sold = useOfflineStore.getState().offlineOrders.filter(willBeSent);
  return sold.length + countMoney(await listAllMutations()) + (tables.countShared?.() ?? 0);
}

/** How much waits on this device that only a colleague may send. */
export async function countForColleagues(): Promise<number> {
  const present = currentAccountStamp();
  const isColleagues = ({ account }: { account?: AccountStamp | null }) => !isSameAccount(account, present);
  const writes = (await listWaitingMutations()).filter(
    (write) => isColleagues(write) && !isDeliverable(write, present),
  );
  const goods = useDeliveryStore
    .getState()
    .deliveries.filter(
      ({ account, refused }) =>
        refused === null && isSameRestaurant(account, present) && isColleagues({ account }),
    );
  return writes.length + goods.length;
}
