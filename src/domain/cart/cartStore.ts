import { create } from 'zustand';
import { useBillingSearchStore } from '@/domain/billing/billingSearchStore';
import type { MenuItem } from '@/domain/menu/types';
import {
  countUnits,
  isLine,
  type LineRef,
  mergeDineInCartLines,
  readCartLines,
  sumDineInLines,
} from '@/domain/orders/rules/cartLines';
import { notesOf } from '@/domain/orders/rules/notes';
import { inheritedPart } from '@/domain/orders/rules/ticketNames';
import type { CartLine } from '@/domain/orders/types';
import { fieldsLike } from '@/platform/deviceStorage';
import { ids } from '@/platform/ids';
import { entityId } from '@/utils/ids';
import { round2 } from '@/utils/money';
import { formatDecimal } from '@/utils/serverValues';
import { withoutPictures } from './lines';
import { keepForRestaurant } from './restaurantsTill';
import type { CartOrderType, CartTable, CheckoutCustomer, HoldSnapshot, PreOrderContext } from './types';

/** What makes up the order at the counter, and what the device keeps of it. */
export interface Cart extends PreOrderContext {
  /** In the order in which they were first added. */
  items: CartLine[];
  orderType: CartOrderType;
  selectedTable: CartTable | null;
  customer: CheckoutCustomer | null;
  /** For kitchen and bill, trimmed. */
  orderNotes: string;
  /** As typed, in rupees: what counts of it is never more than the lines cost. */
  orderDiscountAmount: number;
  /** Null: as the restaurant has it. */
  gstEnabledOverride: boolean | null;
  /**
   * Set when a kitchen ticket is printed before the order is sold: the ticket names the order by these characters, and the
   * order's id will end with them. If staff drop the order, the next one inherits a part of them: see `inheritedPart`.
   */
  idEnd: string | null;
}

const NO_PREORDER: PreOrderContext = {
  scheduledAtIso: null,
  preOrderFulfillmentType: null,
  preOrderFulfillmentDetails: {},
  preOrderSetupComplete: false,
};

const EMPTY: Omit<Cart, 'orderType'> = {
  items: [],
  selectedTable: null,
  customer: null,
  orderNotes: '',
  orderDiscountAmount: 0,
  gstEnabledOverride: null,
  idEnd: null,
  ...NO_PREORDER,
};

export const preOrderContextOf = (order: Partial<PreOrderContext>): PreOrderContext => ({
  scheduledAtIso: order.scheduledAtIso ?? null,
  preOrderFulfillmentType: order.preOrderFulfillmentType ?? null,
  preOrderFulfillmentDetails: order.preOrderFulfillmentDetails ?? {},
  preOrderSetupComplete: order.preOrderSetupComplete === true,
});

/** All that was typed for the whole order. A pre-order's special instructions may tell of an allergy, too. */
export const typedNotesOf = ({
  orderNotes,
  preOrderFulfillmentDetails,
}: Pick<HoldSnapshot, 'orderNotes' | 'preOrderFulfillmentDetails'>): string =>
  notesOf({ ...preOrderFulfillmentDetails, customerNotes: orderNotes });

export interface CustomItem {
  name: string;
  price: number | string;
  quantity?: number | string;
  category?: string;
  applyTaxes?: boolean;
  notes?: string;
}

interface Actions {
  /** A dish in a size comes with the size's name and price, and with `size`. Notes replace earlier ones unless empty. */
  addItem(
    menuItem: MenuItem,
    quantity?: number,
    notes?: string,
    size?: Pick<CartLine, 'variantId' | 'variantName'>,
  ): void;
  /** Does nothing without a name or a price. */
  addCustomItem(item: CustomItem): void;
  removeItem(line: LineRef): void;
  /** For a dish in several lines this is how many there are of it in all: fewer are taken from the line added last. */
  updateQty(line: LineRef, quantity: number): void;
  addNote(line: LineRef, notes: string): void;

  /**
   * Any change to or from a pre-order starts with an empty context: only its special instructions stay, as a note. A pre-order
   * without dishes ends.
   */
  setOrderType(orderType: CartOrderType): void;
  setScheduledAt(iso: string | null): void;
  setPreOrderFulfillmentType(type: Cart['preOrderFulfillmentType']): void;
  setPreOrderFulfillmentDetails(details: Cart['preOrderFulfillmentDetails']): void;
  setPreOrderSetupComplete(isComplete: boolean): void;
  resetPreOrderContext(): void;

  setTable(table: CartTable | null): void;
  setCustomer(customer: CheckoutCustomer | null): void;
  setOrderNotes(text: string | null | undefined): void;
  setOrderDiscountAmount(amount: unknown): void;
  setGstEnabledOverride(value: boolean | null): void;

  /** For the next guest, so the search text goes, too. The order type stays. */
  clearCart(): void;
  /** The guest's name, the note and the tax choice stay: he may want other dishes. */
  clearLineItems(): void;
  restoreItems(lines: readonly CartLine[]): void;
  /** Puts a resumed order in place of the cart's. What it didn't keep begins anew, whoever was served before. */
  applyHoldSnapshot(snapshot: Partial<HoldSnapshot>): void;

  /** Gives `idEnd`; the first call makes it. */
  takeIdEnd(): string;

  /** Before discount and tax. */
  getTotal(): number;
  getItemCount(): number;
  /** How many of a dish there are, in all sizes. */
  getItemQty(menuItemId: string): number;
}

export type CartState = Cart & Actions;

const hasId = (line: CartLine) => entityId(line?.menuItem) !== '';

const wholeUnits = (quantity: unknown) => Math.max(1, Math.floor(Number(quantity) || 1));

/** The lines with so many units of those that match in all. */
function withQuantity(items: CartLine[], ref: LineRef, quantity: number): CartLine[] {
  const matching = items.filter(isLine(ref));
  let change = quantity - countUnits(matching);
  const quantities = new Map<CartLine, number>();
  for (const line of [...matching].reverse()) {
    const next = Math.max(0, line.quantity + change);
    change -= next - line.quantity;
    quantities.set(line, next);
  }
  return items.flatMap((line) => {
    const left = quantities.get(line) ?? line.quantity;
    return left > 0 ? [left === line.quantity ? line : { ...line, quantity: left }] : [];
  });
}

/** For `idEnd` of `Cart`. */
export const newIdEnd = (): string => ids.uuid().slice(-12);

/** For the order after a dropped one: its ticket replaces the one that the kitchen has. */
const nextIdEnd = (idEnd: string) => newIdEnd().slice(0, 4) + inheritedPart(idEnd);

const emptied = new Set<() => void>();

/**
 * Calls the listener when the order in the cart was dropped: by clearing the cart or taking out its last line, not when
 * another order takes its place.
 */
export function onCartDropped(listener: () => void): void {
  emptied.add(listener);
}

/** The cart of the counter. Tables have their own lines. */
export const useCartStore = create<CartState>()((set, get) => {
  /**
   * With the last line only the discount goes: staff may exchange a guest's only dish, and the kitchen must still hear of
   * his allergy. That the next guest may get a needless note is the smaller evil. Of a held order the lines are dropped, and
   * it stays held; a pre-order's draft stays in the cart, because guest and time are set up before the dishes.
   */
  const changeLines = (change: (items: CartLine[]) => CartLine[]) => {
    const { items: before, orderType, idEnd } = get();
    const items = change(before);
    if (items.length > 0) return set({ items });
    set({ items, orderDiscountAmount: 0, idEnd: idEnd && nextIdEnd(idEnd) });
    if (before.length > 0 && orderType !== 'pre-order') tellDropped();
  };
  const tellDropped = () => {
    for (const listener of emptied) listener();
  };

  return {
    ...EMPTY,
    orderType: 'counter',

    addItem(menuItem, quantity = 1, notes = '', size) {
      if (!entityId(menuItem)) return;
      const added: CartLine = {
        menuItem,
        quantity: wholeUnits(quantity),
        price: formatDecimal(menuItem.price),
        notes,
        ...size,
      };
      set(({ items }) => {
        const known = items.find(isLine(added));
        if (!known) return { items: [...items, added] };
        const more = { ...known, quantity: known.quantity + added.quantity, notes: notes || known.notes };
        return { items: items.map((line) => (line === known ? more : line)) };
      });
    },
    addCustomItem({ name, price, quantity, category = 'other', applyTaxes = true, notes = '' }) {
      const trimmed = name.trim();
      const amount = Number(price);
      if (!trimmed || !Number.isFinite(amount) || amount <= 0) return;
      const id = `custom-${ids.uuid()}`;
      const menuItem: MenuItem = {
        _id: id,
        id,
        name: trimmed,
        price: amount,
        isCustomItem: true,
        customCategory: category,
        applyTaxes,
      };
      const line = { menuItem, quantity: wholeUnits(quantity), price: amount, notes };
      set(({ items }) => ({ items: [...items, line] }));
    },
    removeItem: (ref) => changeLines((items) => items.filter((line) => !isLine(ref)(line))),
    updateQty: (ref, quantity) => changeLines((items) => withQuantity(items, ref, Number(quantity) || 0)),
    addNote: (ref, notes) =>
      set(({ items }) => ({ items: items.map((line) => (isLine(ref)(line) ? { ...line, notes } : line)) })),

    setOrderType(orderType) {
      const { orderType: before, items, idEnd } = get();
      if (orderType === before) return;
      const orderNotes = typedNotesOf(get());
      if (items.length > 0 || before !== 'pre-order') return set({ orderType, orderNotes, ...NO_PREORDER });
      // A pre-order without dishes was nothing but its guest and time. Both go, or the next guest would get the name.
      set({ ...EMPTY, orderType, idEnd });
      tellDropped();
    },
    setScheduledAt: (scheduledAtIso) => set({ scheduledAtIso }),
    setPreOrderFulfillmentType: (preOrderFulfillmentType) => set({ preOrderFulfillmentType }),
    setPreOrderFulfillmentDetails: (preOrderFulfillmentDetails) => set({ preOrderFulfillmentDetails }),
    setPreOrderSetupComplete: (preOrderSetupComplete) => set({ preOrderSetupComplete }),
    resetPreOrderContext: () => set({ ...NO_PREORDER, customer: null }),

    setTable: (selectedTable) => set({ selectedTable }),
    setCustomer: (customer) => set({ customer }),
    setOrderNotes: (text) => set({ orderNotes: (text ?? '').trim() }),
    setOrderDiscountAmount: (amount) => set({ orderDiscountAmount: Math.max(0, round2(Number(amount))) }),
    setGstEnabledOverride: (gstEnabledOverride) => set({ gstEnabledOverride }),

    clearCart() {
      set(EMPTY);
      useBillingSearchStore.getState().clearSearch();
      tellDropped();
    },
    clearLineItems: () => changeLines(() => []),
    restoreItems: (lines) => changeLines(() => [...lines]),
    applyHoldSnapshot(snapshot) {
      const { items = [], orderType = 'counter', selectedTable = null, customer = null } = snapshot;
      const now = get();
      // Its ticket replaces that of a dropped order, as any next one does.
      const { idEnd = now.items.length > 0 ? null : now.idEnd, orderNotes = '' } = snapshot;
      const preOrder = orderType === 'pre-order' && preOrderContextOf(snapshot);
      set({ ...EMPTY, items, orderType, selectedTable, customer, idEnd, orderNotes, ...preOrder });
    },

    takeIdEnd() {
      const idEnd = get().idEnd ?? newIdEnd();
      set({ idEnd });
      return idEnd;
    },

    getTotal: () => sumDineInLines(get().items),
    getItemCount: () => countUnits(get().items.filter(hasId)),
    getItemQty: (menuItemId) => countUnits(get().items.filter(isLine(menuItemId))),
  };
});

const FIELDS = [...Object.keys(EMPTY), 'orderType'] as (keyof Cart)[];

/** For `readField`: a value of the right type for each field, also for those that are null in an empty cart. */
const SAMPLES: Cart = {
  ...EMPTY,
  orderType: 'counter',
  selectedTable: { name: '' },
  customer: {} as CheckoutCustomer,
  gstEnabledOverride: false,
  idEnd: '',
  scheduledAtIso: '',
  preOrderFulfillmentType: '' as Cart['preOrderFulfillmentType'],
};

/** What the device keeps can come from another version: a field counts only if it has its type. */
const readField = (field: keyof Cart, stored: Partial<Cart>): Partial<Cart> =>
  stored[field] === null && EMPTY[field as keyof typeof EMPTY] === null
    ? { [field]: null }
    : fieldsLike(stored, { [field]: SAMPLES[field] });

keepForRestaurant<Cart>(useCartStore, {
  key: 'tavolex-cart-storage',
  fields: FIELDS,
  toStored: (cart) => ({ ...cart, items: cart.items.map(withoutPictures) }),
  merge(stored, now) {
    const start = useCartStore.getInitialState();
    const isTouched = (field: keyof Cart) => now[field] !== start[field];
    const untouched = FIELDS.filter((field) => !isTouched(field));
    return {
      ...Object.assign({}, ...untouched.map((field) => readField(field, stored))),
      items: mergeDineInCartLines(readCartLines(stored.items).filter(hasId), now.items),
    };
  },
});

/** The order in the cart at this moment. */
export function readCart(): Cart {
  const state = useCartStore.getState();
  return Object.fromEntries(FIELDS.map((field) => [field, state[field]])) as unknown as Cart;
}
