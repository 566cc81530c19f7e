import { create } from 'zustand';
import type { MenuItem } from '@/domain/menu/types';
import { countUnits, isLine, type LineRef, mergedDineInTotal } from '@/domain/orders/rules/cartLines';
import type { CartLine, PosOrder } from '@/domain/orders/types';
import { entityId } from '@/utils/ids';
import { formatDecimal } from '@/utils/serverValues';
import {
  activate,
  closeTable,
  EMPTY_ROW,
  endOrder,
  isBlank,
  isClosedHere,
  loadOrder,
  rowOf,
  showsOrder,
  typeInfo,
  withRow,
  writesOf,
} from './dineInRows';
import type { DineInState, TableOrderRow } from './dineInTypes';

const START: Omit<DineInState, 'taps'> = {
  activeTableId: null,
  activeTableName: '',
  tableOrders: {},
  typedAtMs: {},
  writes: [],
  tickets: [],
  releasedOrders: {},
  newestCopies: {},
  typedInfo: {},
  acceptedAdditions: {},
};

interface Actions {
  selectTable(tableId: string, tableName: string): void;
  /** Of the active table, unless another is named. */
  isBillGenerated(tableId?: string | null): boolean;
  markBillGenerated(tableId?: string | null): void;
  /** Does nothing while something of the table's order waits for the server, nor for an order that was closed here. */
  setTableOrderId(tableId: string, orderId: string | null): void;
  /**
   * Forgets the order of a table to which nothing was sent, so that the next ticket starts a new one. True when there was
   * one.
   */
  clearOrderIdentityIfNothingSent(tableId?: string | null): boolean;
  setCustomerInfo(tableId: string, info: { name?: string; phone?: string; notes?: string }): void;

  // Typing on the active table. Once its bill is out, these change nothing.
  /** False when the line was refused. A dish in a size comes with the size's name and price, and with `size`. */
  addItemToTable(
    menuItem: MenuItem,
    quantity?: number,
    size?: Pick<CartLine, 'variantId' | 'variantName'>,
  ): boolean;
  removeItemFromTable(line: LineRef): void;
  updateItemQty(line: LineRef, quantity: number): void;
  decrementMenuItemOnActiveTable(line: LineRef): void;

  /**
   * Shows an order of the server on its table; see `loadOrder` for when it doesn't. `byTap`: the user has just asked for
   * this order. True when the table shows it now.
   */
  loadExistingOrder(
    tableId: string,
    tableName: string,
    order: PosOrder,
    options?: { byTap?: boolean },
  ): boolean;
  closeTable(tableId?: string | null): void;
  /** The order has ended somewhere else. Lines typed since stay. */
  releaseTableSessionForPaidOrder(tableId: string, orderId: string): void;

  getActiveTableOrder(): TableOrderRow | null;
  getActiveTableTotal(): number;
  getNewItemCount(): number;
  getSentItemCount(): number;
  getTotalItemCount(): number;
  /** How many of a dish the active table has, sent or not. */
  getItemQty(menuItemId: string): number;
  reset(): void;
}

/** The running orders of the tables, as this device sees them. `dineInStorage` tells what survives the app's end. */
export const useDineInStore = create<DineInState & Actions>()((set, get) => {
  const activeRow = () => rowOf(get(), get().activeTableId ?? '');

  const changeRow = (tableId: string | null | undefined, fields: Partial<TableOrderRow>) => {
    if (tableId) set((state) => withRow(state, tableId, { ...rowOf(state, tableId), ...fields }));
  };

  /** False when the active table takes no typing. */
  const type = (change: (items: CartLine[]) => CartLine[]): boolean => {
    const { activeTableId } = get();
    const { items, billGenerated } = activeRow();
    if (!activeTableId || billGenerated) return false;
    const changed = change(items);
    // Without a change, a table that has no row gets none.
    if (changed.length > 0 || items.length > 0) changeRow(activeTableId, { items: changed });
    set(({ taps, typedAtMs }) => ({
      taps: taps + 1,
      typedAtMs: { ...typedAtMs, [activeTableId]: Date.now() },
    }));
    return true;
  };

  const setQuantity = (ref: LineRef, quantityOf: (line: CartLine) => number) =>
    void type((items) =>
      items
        .map((line) => (isLine(ref)(line) ? { ...line, quantity: quantityOf(line) } : line))
        .filter(({ quantity }) => quantity > 0),
    );

  return {
    ...START,
    taps: 0,

    selectTable: (tableId, tableName) =>
      set((state) => {
        const row = rowOf(state, tableId);
        // A table without an order begins anew: the name and kitchen note of guests who have left must not go to the next
        // ones.
        const shown = withRow(state, tableId, isBlank(row) ? EMPTY_ROW : row);
        return { ...activate(shown, tableId, tableName), taps: state.taps + 1 };
      }),

    isBillGenerated: (tableId) => rowOf(get(), tableId || get().activeTableId || '').billGenerated,
    markBillGenerated: (tableId) => changeRow(tableId || get().activeTableId, { billGenerated: true }),
    setTableOrderId(tableId, orderId) {
      const held = rowOf(get(), tableId).orderId;
      const isWaiting = held !== null && writesOf(get(), held).length > 0;
      const isClosed = orderId !== null && isClosedHere(get(), { id: orderId }, Date.now());
      if (!isWaiting && !isClosed) changeRow(tableId, { orderId });
    },
    clearOrderIdentityIfNothingSent(tableId) {
      const id = tableId || get().activeTableId;
      const { sentItems, orderId, qrOrderSegments } = rowOf(get(), id ?? '');
      if (sentItems.length > 0 || !(orderId || qrOrderSegments?.length)) return false;
      changeRow(id, { orderId: null, qrOrderSegments: [] });
      return true;
    },
    setCustomerInfo: (tableId, { name, phone, notes }) =>
      set((state) =>
        typeInfo(state, tableId, { customerName: name, customerPhone: phone, customerNotes: notes }),
      ),

    addItemToTable(menuItem, quantity = 1, size) {
      if (!entityId(menuItem)) return false;
      const added: CartLine = {
        menuItem,
        quantity: Math.max(1, Math.floor(Number(quantity) || 1)),
        price: formatDecimal(menuItem.price),
        notes: '',
        ...size,
      };
      return type((items) => {
        const known = items.find(isLine(added));
        if (!known) return [...items, added];
        return items.map((line) =>
          line === known ? { ...line, quantity: line.quantity + added.quantity } : line,
        );
      });
    },
    removeItemFromTable: (ref) => setQuantity(ref, () => 0),
    updateItemQty: (ref, quantity) => setQuantity(ref, () => quantity),
    decrementMenuItemOnActiveTable(ref) {
      const first = activeRow().items.find(isLine(ref));
      if (first) setQuantity(first, ({ quantity }) => quantity - 1);
    },

    loadExistingOrder(tableId, tableName, order, { byTap } = {}) {
      set((state) => loadOrder(state, tableId, order, { byTap, nowMs: Date.now() }));
      const isShown = showsOrder(rowOf(get(), tableId), order);
      // Only a tap makes the table the active one: otherwise the next dish would go to a table that nobody has chosen.
      if (isShown && byTap) set((state) => activate(state, tableId, tableName));
      return isShown;
    },
    closeTable(tableId) {
      const id = tableId || get().activeTableId;
      if (id) set((state) => closeTable(state, id));
    },
    releaseTableSessionForPaidOrder: (tableId, orderId) => set((state) => endOrder(state, tableId, orderId)),

    getActiveTableOrder: () => get().tableOrders[get().activeTableId ?? ''] ?? null,
    getActiveTableTotal: () => mergedDineInTotal(activeRow().sentItems, activeRow().items),
    getNewItemCount: () => countUnits(activeRow().items),
    getSentItemCount: () => countUnits(activeRow().sentItems),
    getTotalItemCount: () => countUnits(activeRow().items) + countUnits(activeRow().sentItems),
    getItemQty(menuItemId) {
      const { items, sentItems } = activeRow();
      return countUnits([...items, ...sentItems].filter(isLine(menuItemId)));
    },
    reset: () => set(START),
  };
});

export const getRawTableOrderRow = (
  tableOrders: DineInState['tableOrders'],
  tableId: string | null | undefined,
): TableOrderRow | undefined => (tableId ? tableOrders[tableId] : undefined);

export const normalizeTableOrderRow = (row: TableOrderRow | null | undefined): TableOrderRow =>
  row ?? EMPTY_ROW;
