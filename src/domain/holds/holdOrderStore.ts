import { create } from 'zustand';
import { onCartDropped, preOrderContextOf, useCartStore } from '@/domain/cart/cartStore';
import { withoutPictures } from '@/domain/cart/lines';
import { keepForRestaurant } from '@/domain/cart/restaurantsTill';
import type { HoldSnapshot } from '@/domain/cart/types';
import { readCartLines, sumDineInLines } from '@/domain/orders/rules/cartLines';
import { fieldsLike } from '@/platform/deviceStorage';
import { ids } from '@/platform/ids';
import { getErrorMessage } from '@/server/http/errors';
import { isRecord, unwrapData } from '@/utils/serverValues';
import { holdOrderAPI } from './api';
import { deleteHoldOnServer, sendHoldToServer } from './serverCopy';
import type { HoldOrder, NewHold } from './types';

/** How long a held order lives after its last change. */
export const HOLD_ORDER_EXPIRY_MS = 86_400_000;

interface HoldOrderState {
  /** A new one comes first. Some may have expired: see `liveHolds`. */
  holdOrders: HoldOrder[];
  /** The held order whose lines are back in the cart. It ends when they are sold, and stays held when staff drop them. */
  activeHoldId: string | null;

  /** Puts lines of the cart aside. If they came from a held order, they replace it under the same id. Returns the id. */
  addHoldOrder(hold: NewHold): string;
  updateHoldOrder(id: string, changes: Partial<HoldOrder>): void;
  removeHoldOrder(id: string): void;
  /** What goes back into the cart; the order stays held until it is sold. Null when it has ended meanwhile. */
  restoreHoldOrder(id: string): HoldSnapshot | null;
  setActiveHoldId(id: string | null): void;
  getActiveHolds(): HoldOrder[];

  // No part of the app uses these.
  syncStatus: 'idle' | 'syncing' | 'error';
  lastSyncError: string | null;
  renameHoldOrder(id: string, name: string): void;
  markDiscarded(id: string): void;
  clearHoldOrders(): void;
  /** A sale calls `takeActiveHold`. */
  finalizeActiveHoldAfterPayment(): void;
  getActiveHoldCount(): number;
  getActivePreorderHolds(): HoldOrder[];
  mergeRemoteHolds(list: unknown): void;
  /** Never rejects: see `syncStatus`. */
  syncPullFromServer(): Promise<void>;
  syncPushAllLocalToServer(): Promise<void>;
}

/** Those of the held orders that can still be resumed. */
export const liveHolds = (holds: readonly HoldOrder[]): HoldOrder[] => {
  const now = Date.now();
  return holds.filter(
    ({ status, updatedAt }) => status === 'active' && now - updatedAt < HOLD_ORDER_EXPIRY_MS,
  );
};

const withoutHold = ({ holdOrders, activeHoldId }: HoldOrderState, id: string) => ({
  holdOrders: holdOrders.filter((hold) => hold.id !== id),
  activeHoldId: activeHoldId === id ? null : activeHoldId,
});

function buildHold(input: NewHold, former: HoldOrder | null, others: readonly HoldOrder[]): HoldOrder {
  const now = Date.now();
  return {
    id: former?.id ?? ids.uuid(),
    name: input.name?.trim() || former?.name || `Order ${others.length + 1}`,
    items: input.items,
    totalAmount: sumDineInLines(input.items),
    createdAt: former?.createdAt ?? now,
    updatedAt: now,
    status: 'active',
    orderType: input.orderType ?? 'counter',
    selectedTable: input.selectedTable ?? null,
    customer: input.customer ?? null,
    ...(input.tableId && { tableId: input.tableId }),
    ...(input.idEnd && { idEnd: input.idEnd }),
    ...(input.orderType === 'pre-order' && input.orderNotes && { orderNotes: input.orderNotes }),
    ...preOrderContextOf(input),
  };
}

/**
 * Puts an order in front of the held ones. It replaces `former`, the held order that it was resumed from. Returns its id.
 */
function keep(input: NewHold, former: HoldOrder | null, activeHoldId: string | null): string {
  const { holdOrders } = useHoldOrderStore.getState();
  const others = liveHolds(holdOrders).filter(({ id }) => id !== former?.id);
  const hold = buildHold(input, former, others);
  useHoldOrderStore.setState({ holdOrders: [hold, ...others], activeHoldId });
  void push(hold.id);
  return hold.id;
}

const push = (id: string) =>
  sendHoldToServer(id, () =>
    useHoldOrderStore.getState().holdOrders.find((hold) => hold.id === id && hold.status === 'active'),
  );

/** Orders that were put aside at the counter. They stay on this device; the server only keeps copies. */
export const useHoldOrderStore = create<HoldOrderState>()((set, get) => {
  const change = (id: string, changes: Partial<HoldOrder>) =>
    set(({ holdOrders }) => ({
      holdOrders: holdOrders.map((hold) =>
        hold.id === id ? { ...hold, ...changes, updatedAt: Date.now() } : hold,
      ),
    }));

  return {
    holdOrders: [],
    activeHoldId: null,
    syncStatus: 'idle',
    lastSyncError: null,

    addHoldOrder(input) {
      const { activeHoldId, holdOrders } = get();
      const resumed = holdOrders.find((hold) => hold.id === activeHoldId);
      return keep(input, resumed ?? null, null);
    },
    updateHoldOrder(id, changes) {
      change(id, changes);
      void push(id);
    },
    removeHoldOrder(id) {
      set((state) => withoutHold(state, id));
      deleteHoldOnServer(id);
    },
    restoreHoldOrder(id) {
      const holdOrders = liveHolds(get().holdOrders);
      const hold = holdOrders.find((one) => one.id === id);
      if (!hold) return null;
      set({ holdOrders, activeHoldId: id });
      change(id, {});
      void push(id);
      return hold;
    },
    setActiveHoldId: (activeHoldId) => set({ activeHoldId }),
    clearHoldOrders() {
      const { holdOrders } = get();
      set({ holdOrders: [], activeHoldId: null });
      for (const { id } of holdOrders) deleteHoldOnServer(id);
    },
    finalizeActiveHoldAfterPayment() {
      const { activeHoldId, removeHoldOrder } = get();
      if (activeHoldId) removeHoldOrder(activeHoldId);
    },
    renameHoldOrder(id, name) {
      if (name.trim()) get().updateHoldOrder(id, { name: name.trim() });
    },
    markDiscarded(id) {
      change(id, { status: 'discarded' });
      if (get().activeHoldId === id) set({ activeHoldId: null });
    },

    getActiveHolds: () => liveHolds(get().holdOrders),
    getActiveHoldCount: () => liveHolds(get().holdOrders).length,
    getActivePreorderHolds: () =>
      liveHolds(get().holdOrders).filter(({ orderType }) => orderType === 'pre-order'),

    mergeRemoteHolds(list) {
      if (!Array.isArray(list) || list.length === 0) return;
      const local = liveHolds(get().holdOrders);
      const remote = new Map(list.flatMap(readHold).map((hold) => [hold.id, hold]));
      const merged = [...remote.values()].map((hold) => {
        const known = local.find(({ id }) => id === hold.id);
        return known && known.updatedAt > hold.updatedAt ? known : hold;
      });
      const unknown = local.filter(({ id }) => !remote.has(id));
      set({ holdOrders: liveHolds([...merged, ...unknown]), lastSyncError: null });
    },
    async syncPullFromServer() {
      set({ syncStatus: 'syncing', lastSyncError: null });
      try {
        const { data } = await holdOrderAPI.list();
        get().mergeRemoteHolds(unwrapData(data));
        set({ syncStatus: 'idle' });
      } catch (error) {
        set({ syncStatus: 'error', lastSyncError: getErrorMessage(error) || 'sync failed' });
      }
    },
    async syncPushAllLocalToServer() {
      for (const { id } of get().getActiveHolds()) await push(id);
    },
  };
});

/**
 * Takes the held order that is in the cart out of the list while it is being sold, so that nobody resumes it. The server's
 * copy stays until the sale is certain.
 */
export function takeActiveHold(): HoldOrder | null {
  const { activeHoldId, holdOrders } = useHoldOrderStore.getState();
  const hold = holdOrders.find(({ id }) => id === activeHoldId);
  useHoldOrderStore.setState((state) => (activeHoldId ? withoutHold(state, activeHoldId) : state));
  return hold ?? null;
}

/** Undoes `takeActiveHold`, when the sale was refused and its lines are back in the cart. */
export const putActiveHoldBack = (hold: HoldOrder): void =>
  useHoldOrderStore.setState(({ holdOrders }) => ({
    holdOrders: [hold, ...holdOrders],
    activeHoldId: hold.id,
  }));

/**
 * Holds an order whose sale was refused, when the cart has another order by now. `former`: the held order that it was
 * resumed from.
 */
export function holdUnsoldOrder(order: NewHold, former: HoldOrder | null): void {
  keep(order, former, useHoldOrderStore.getState().activeHoldId);
}

/** What a held order may have beside its lines and figures. */
const SAMPLES: Omit<HoldOrder, 'id' | 'items' | 'totalAmount' | 'createdAt' | 'updatedAt'> = {
  name: '',
  status: 'active',
  orderType: 'counter',
  selectedTable: { name: '' },
  customer: {} as HoldOrder['customer'],
  tableId: '',
  idEnd: '',
  orderNotes: '',
  scheduledAtIso: '',
  preOrderFulfillmentType: '' as HoldOrder['preOrderFulfillmentType'],
  preOrderFulfillmentDetails: {},
  preOrderSetupComplete: false,
};

/**
 * Reads a held order that came from the server or the device; an empty list when it is none. Another version of the app may
 * have stored it, so a field counts only if it has its type.
 */
function readHold(record: unknown): HoldOrder[] {
  if (!isRecord(record) || !record.id) return [];
  const { name = '', status = 'active', ...hold } = fieldsLike(record, SAMPLES);
  const now = Date.now();
  return [
    {
      id: String(record.id),
      name,
      items: readCartLines(record.items),
      totalAmount: Number(record.totalAmount) || 0,
      createdAt: Number(record.createdAt) || now,
      updatedAt: Number(record.updatedAt) || now,
      status,
      orderType: hold.orderType ?? 'counter',
      selectedTable: hold.selectedTable ?? null,
      customer: hold.customer ?? null,
      tableId: hold.tableId,
      idEnd: hold.idEnd,
      orderNotes: hold.orderNotes,
      ...preOrderContextOf(hold),
    },
  ];
}

onCartDropped(() => {
  const { activeHoldId, setActiveHoldId } = useHoldOrderStore.getState();
  if (!activeHoldId) return;
  setActiveHoldId(null);
  // The order stays held, and so its ticket counts.
  useCartStore.setState({ idEnd: null });
});

keepForRestaurant<HoldOrderState>(useHoldOrderStore, {
  key: 'tavolex-hold-orders-v1',
  fields: ['holdOrders', 'activeHoldId'],
  toStored: ({ holdOrders, activeHoldId }) => ({
    holdOrders: holdOrders.map((hold) => ({ ...hold, items: hold.items.map(withoutPictures) })),
    activeHoldId,
  }),
  merge(stored, now) {
    const known = new Set(now.holdOrders.map(({ id }) => id));
    // Staff resumed an order before the device's stored cart was read, and that one has a resumed order too. Their lines are
    // in one cart now, which can belong to one held order only: the stored one ends.
    const joined = now.activeHoldId && stored.activeHoldId;
    const earlier = Array.isArray(stored.holdOrders) ? stored.holdOrders : [];
    const others = earlier.flatMap(readHold).filter(({ id }) => !known.has(id) && id !== joined);
    return {
      holdOrders: [...now.holdOrders, ...others],
      activeHoldId: now.activeHoldId ?? stored.activeHoldId ?? null,
    };
  },
});
