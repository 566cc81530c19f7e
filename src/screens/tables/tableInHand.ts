import { type DineInCartView, usePosUiStore } from '@/domain/billing/posUiStore';
import { useCartStore } from '@/domain/cart/cartStore';
import { showToastFailure } from '@/domain/notifications/toastStore';
import { countUnits } from '@/domain/orders/rules/cartLines';
import type { PosOrder } from '@/domain/orders/types';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { orderInList } from '@/domain/tables/tableOrders';
import {
  deriveDisplayStatus,
  openCountOf,
  orderIdOf,
  recordOf,
  resolveGuestQrActionOrderId,
  resolveTableRowId,
  tableOrderForRunningMeta,
} from '@/domain/tables/tableStatus';
import { tableLabel } from '@/domain/tables/tableTexts';
import type { TableRow } from '@/domain/tables/types';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { schedule } from '@/platform/schedule';
import { noteChangeOfWindows } from '@/platform/secondTap';
import { userConfirms } from '@/platform/userConfirms';
import { holdPreOrder } from '@/screens/checkout/cartSteps';

/** The table at which staff do something, with the orders that the picker knows. */
export interface TableInHand {
  row: TableRow;
  /** The order that staff have chosen, if the table has several. */
  chosenOrderId?: string | null;
  /** The loaded orders of all tables. */
  orders: readonly PosOrder[];
  businessDate?: string | null;
}

export const nameOf = ({ row }: TableInHand) => ({
  tableId: resolveTableRowId(row),
  tableName: tableLabel(row),
});

/** The guest's order that is to be accepted, rejected or printed; '' if there is none. */
export const guestOrderIdOf = ({ row, chosenOrderId, orders }: TableInHand): string =>
  resolveGuestQrActionOrderId(row, chosenOrderId, orders);

/** The running order on the table's tile, or ''. One that the server doesn't know yet has an id like "local:…". */
export function runningOrderIdOf(table: TableInHand): string {
  const { row, chosenOrderId, orders } = table;
  const described = tableOrderForRunningMeta(row, deriveDisplayStatus(row, orders));
  return chosenOrderId?.trim() || orderIdOf(recordOf(described)) || guestOrderIdOf(table);
}

/** The order with this id, from the lists or from the table's row. */
export function listedOrder({ row, orders }: TableInHand, orderId: string): PosOrder | null {
  const { currentOrder, pendingCustomerQrOrder } = row;
  const ofRow = [pendingCustomerQrOrder, currentOrder].map(recordOf);
  return orderInList(orderId, orders) ?? ofRow.find((order) => orderIdOf(order) === orderId) ?? null;
}

/** True if the chosen order is one of several: ending it doesn't free the table. */
export const hasOtherOrders = ({ row, chosenOrderId }: TableInHand): boolean =>
  !!chosenOrderId && openCountOf(row) > 1;

/** Closes the picker and shows the active table's sheet, or the menu if `view` is null. */
export function goToTable(view: DineInCartView | null): void {
  holdPreOrder();
  useCartStore.getState().setOrderType('dine-in');
  const { closeTablePicker, openDineInCart } = usePosUiStore.getState();
  closeTablePicker();
  // Opens the sheet only when the picker's window is gone: two windows that change at the same time disturb each
  // other.
  if (!view) return;
  noteChangeOfWindows();
  schedule.afterInteractions(() => schedule.nextFrame(() => openDineInCart(view)));
}

/** Unsent lines that were typed for another order would now belong to this one. False if staff don't want that. */
export async function mayTakeLinesAlong(tableId: string, orderId: string): Promise<boolean> {
  const row = useDineInStore.getState().tableOrders[tableId];
  const count = countUnits(row?.items ?? []);
  if (!row?.orderId || !orderId || row.orderId === orderId || count === 0) return true;
  const t = currentTexts();
  const message = formatMsg(t.tableUnsentOtherOrderBody, { count });
  return userConfirms(t.tableUnsentTitle, message, { cancel: t.cancel, confirm: t.tableSwitch });
}

/** For an order that was paid or cancelled on another device while staff were about to use it. */
export function tellOrderEnded(table: string): void {
  const t = currentTexts();
  showToastFailure({
    title: t.tableOrderEndedTitle,
    subtitle: formatMsg(t.tableOrderEndedBody, { table }),
  });
}
