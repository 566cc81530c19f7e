import { useCartStore } from '@/domain/cart/cartStore';
import { showToastDone } from '@/domain/notifications/toastStore';
import { isCustomerQrPendingAccept } from '@/domain/orders/rules/acceptance';
import type { PosOrder } from '@/domain/orders/types';
import { ensureGuestQrOrderReadyForBilling } from '@/domain/tables/billingPreparation';
import { openTableOrder } from '@/domain/tables/dineIn/dineInActions';
import { hasLocalDineInSession } from '@/domain/tables/dineIn/dineInOverlay';
import { awaitsFirstAcceptance } from '@/domain/tables/dineIn/dineInRows';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { addedByGuests, countedDishes } from '@/domain/tables/guestAdditions';
import { isAcceptedByItself } from '@/domain/tables/guestQrAcceptance';
import { tellBillIsOut } from '@/domain/tables/lockedBill';
import { TOO_LATE, withPatience } from '@/domain/tables/patience';
import { isSharedSeatingQrMode, shouldAutoAcceptGuestQrOnArrival } from '@/domain/tables/qrSettings';
import { hydrateOrderIfSparse } from '@/domain/tables/runningOrder';
import { listOpenTableOrdersForTable } from '@/domain/tables/tableOrders';
import {
  deriveDisplayStatus,
  openCountOf,
  orderIdOf,
  recordOf,
  resolveTableRowId,
} from '@/domain/tables/tableStatus';
import { tableLabel } from '@/domain/tables/tableTexts';
import type { TableRow } from '@/domain/tables/types';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { dialogs } from '@/platform/dialogs';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { userConfirms } from '@/platform/userConfirms';
import { tellNotAccepted } from './guestOrders';
import {
  goToTable,
  guestOrderIdOf,
  listedOrder,
  mayTakeLinesAlong,
  nameOf,
  runningOrderIdOf,
  type TableInHand,
  tellOrderEnded,
} from './tableInHand';

/** What a tap on a tile opens. It changes nothing at the table. */
export type TileTap =
  | { opens: 'nothing' }
  /** The table may be confirmed as the one for a new order. */
  | { opens: 'selection' }
  | { opens: 'actions'; chosenOrderId: string | null }
  /** Staff have to choose among the table's orders. */
  | { opens: 'orders' };

export function tapOnTile(row: TableRow, orders: readonly PosOrder[]): TileTap {
  const tableId = resolveTableRowId(row);
  const status = deriveDisplayStatus(row, orders);
  if (status === 'reserved' || status === 'cleaning') return { opens: 'nothing' };
  const isFree =
    status === 'available' && !hasLocalDineInSession(useDineInStore.getState().tableOrders, tableId);
  if (isFree) return { opens: 'selection' };
  const open = listOpenTableOrdersForTable(tableId, orders);
  // What the server doesn't have yet is in none of its lists.
  if (open.length === 0 && isOnlyHere(row)) return { opens: 'actions', chosenOrderId: null };
  const isShared = isSharedSeatingQrMode();
  // The server may know of more than the lists, which hold the newest orders only.
  if (isShared && open.length === 1 && openCountOf(row) <= 1) {
    return { opens: 'actions', chosenOrderId: orderIdOf(open[0]) || null };
  }
  return isShared || openCountOf(row) > 1 || open.length > 1
    ? { opens: 'orders' }
    : { opens: 'actions', chosenOrderId: null };
}

const isOnlyHere = ({ currentOrder }: TableRow) => orderIdOf(recordOf(currentOrder)).startsWith('local:');

/** Makes a free table the one for the next order, unless staff stay with lines that they haven't sent yet. */
export async function confirmTable(row: TableRow): Promise<void> {
  void triggerHaptic('medium');
  const tableId = resolveTableRowId(row);
  const { activeTableId, getNewItemCount, clearOrderIdentityIfNothingSent, selectTable } =
    useDineInStore.getState();
  const count = getNewItemCount();
  const isElsewhere = !!activeTableId && activeTableId !== tableId;
  if (!tableId) return;
  if (isElsewhere && count > 0 && useCartStore.getState().orderType === 'dine-in') {
    const t = currentTexts();
    const question = formatMsg(t.tableUnsentBody, { count });
    const answers = { cancel: t.cancel, confirm: t.tableSwitch };
    if (!(await userConfirms(t.tableUnsentTitle, question, answers))) return;
  }
  clearOrderIdentityIfNothingSent(tableId);
  selectTable(tableId, tableLabel(row));
  goToTable(null);
}

export type TableAction = 'order' | 'addItems' | 'bill';

/** Opens a table for one of the actions of its sheet. While it runs the sheet is busy; when nothing opens it stays. */
export async function openTableForAction(table: TableInHand, action: TableAction): Promise<void> {
  void triggerHaptic(action === 'bill' ? 'medium' : 'light');
  const t = currentTexts();
  const { tableId, tableName } = nameOf(table);
  const opened = await open(table, action).catch(() => false);
  if (opened === 'outdated') return;
  if (!opened) {
    await dialogs.alert(t.tableAlertLoadFailTitle, t.tableAlertLoadFailBody);
    return;
  }
  if (action === 'addItems') {
    if (useDineInStore.getState().isBillGenerated(tableId)) {
      tellBillIsOut(() => goToTable('billing'));
      return;
    }
    goToTable(null);
    showToastDone({
      title: t.tableToastReadyTitle,
      subtitle: formatMsg(t.tableToastReadySubtitle, { table: tableName }),
    });
    return;
  }
  // Lines that nobody has sent would be billed and never cooked. The order view has the button that sends them.
  const hasUnsent = !!useDineInStore.getState().tableOrders[tableId]?.items.length;
  goToTable(action === 'bill' && !hasUnsent ? 'billing' : 'order');
}

type Waiting = 'accept' | 'without' | 'cancel';

/** A guest can have added a dish while the table's sheet was open: nobody has read of it, and it would be cooked. */
async function askAboutWaiting(table: TableInHand, orderId: string): Promise<Waiting> {
  const listed = listedOrder(table, orderId) ?? { _id: orderId };
  if (isAcceptedByItself(listed)) return 'accept';
  const order = await hydrateOrderIfSparse(listed);
  if (!isCustomerQrPendingAccept(order)) return 'without';
  const isFirst = awaitsFirstAcceptance(order);
  const dishes = isFirst ? countedDishes(order.items) : addedByGuests(order);
  const t = currentTexts();
  const question = formatMsg(t.dineWaitingBillBody, { dishes }).trim();
  const answer = await dialogs.choose(t.dineWaitingTitle, question, [
    { text: t.cancel, style: 'cancel' },
    // Without them there would be no bill.
    ...(isFirst ? [] : [{ text: t.dineWaitingBillWithout }]),
    { text: t.dineWaitingAccept },
  ]);
  if (answer === (isFirst ? 1 : 2)) return 'accept';
  return answer === 1 ? 'without' : 'cancel';
}

async function open(table: TableInHand, action: TableAction): Promise<boolean | 'outdated'> {
  const { chosenOrderId, businessDate } = table;
  const { tableId, tableName } = nameOf(table);
  const guestOrderId = guestOrderIdOf(table);
  const isWaiting =
    isCustomerQrPendingAccept(listedOrder(table, guestOrderId)) || (!!guestOrderId && !chosenOrderId);
  const waiting = action === 'bill' && isWaiting ? await askAboutWaiting(table, guestOrderId) : 'without';
  if (waiting === 'cancel') return 'outdated';
  const wanted = chosenOrderId || (waiting === 'accept' ? guestOrderId : '');
  if (!(await mayTakeLinesAlong(tableId, wanted))) return 'outdated';

  if (waiting === 'accept') {
    const order = { tableId, tableName, businessDate, preferredOrderId: guestOrderId };
    const preparation = ensureGuestQrOrderReadyForBilling({ ...order, byTap: true, accepts: true });
    try {
      if (await withPatience(preparation)) return true;
    } catch (error) {
      // Staff who said so must not take a bill without these dishes for one with them.
      if (error !== TOO_LATE && !shouldAutoAcceptGuestQrOnArrival()) {
        await tellNotAccepted(error);
        return 'outdated';
      }
    }
  }
  const opening = await openTableOrder({
    tableId,
    tableName,
    orderId: wanted || null,
    businessDate,
    listed: listedOrder(table, wanted || runningOrderIdOf(table)),
    onEnded: () => tellOrderEnded(tableName),
  });
  return opening === 'outdated' ? opening : opening === 'opened';
}
