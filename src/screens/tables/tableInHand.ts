import { type DineInCartView, usePosUiStore } from '@/domain/billing/posUiStore';
import { useCartStore } from '@/domain/cart/cartStore';
import { showToastFailure } from '@/domain/notifications/toastStore';
import { countUnits } from '@/domain/orders/rules/cartLines';
import type { PosOrder } from '@/domain/orders/types';
import { saveCurrentPreOrderDraft } from '@/domain/preorders/drafts';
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

/** The table that staff act on, with what the picker knows of it at the tap. */
export interface TableInHand {
  row: TableRow;
  /** The order that was picked among several. */
  chosenOrderId?: string | null;
  /** All that the lists know. */
  orders: readonly PosOrder[];
  businessDate?: string | null;
}

export const nameOf = ({ row }: TableInHand) => ({
  tableId: resolveTableRowId(row),
  tableName: tableLabel(row),
});

/** The guest's order that accepting, rejecting and its tickets are about; '' for none. */
export const guestOrderIdOf = ({ row, chosenOrderId, orders }: TableInHand): string =>
  resolveGuestQrActionOrderId(row, chosenOrderId, orders);

/** The order that runs, as the tile shows it; '' for none. It may be "local:…". */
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

/** The order that was picked is one of several: what happens to it leaves the table as it is. */
export const hasOtherOrders = ({ row, chosenOrderId }: TableInHand): boolean =>
  !!chosenOrderId && openCountOf(row) > 1;

/** The table is the active one: the picker makes room for its sheet, or for the menu. */
export function goToTable(view: DineInCartView | null): void {
  saveCurrentPreOrderDraft();
  useCartStore.getState().setOrderType('dine-in');
  const { closeTablePicker, openDineInCart } = usePosUiStore.getState();
  closeTablePicker();
  // Two windows that come and go at the same time get into each other's way.
  if (!view) return;
  noteChangeOfWindows();
  schedule.afterInteractions(() => schedule.nextFrame(() => openDineInCart(view)));
}

/** Lines typed for one order of a table would go to the order that takes its place: false when staff don't want that. */
export async function mayTakeLinesAlong(tableId: string, orderId: string): Promise<boolean> {
  const row = useDineInStore.getState().tableOrders[tableId];
  const count = countUnits(row?.items ?? []);
  if (!row?.orderId || !orderId || row.orderId === orderId || count === 0) return true;
  const t = currentTexts();
  const message = formatMsg(t.tableUnsentOtherOrderBody, { count });
  return userConfirms(t.tableUnsentTitle, message, { cancel: t.cancel, confirm: t.tableSwitch });
}

/** What staff came for is over: it was paid or cancelled on another device. */
export function tellOrderEnded(table: string): void {
  const t = currentTexts();
  showToastFailure({
    title: t.tableOrderEndedTitle,
    subtitle: formatMsg(t.tableOrderEndedBody, { table }),
  });
}
