import { useCartStore } from '@/domain/cart/cartStore';
import { showToastDone } from '@/domain/notifications/toastStore';
import { followUnheardAcceptance } from '@/domain/onlineOrders/kot';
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
import { isSharedSeatingQrMode } from '@/domain/tables/qrSettings';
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
import { TOO_LATE, withPatience } from '@/server/offline/patience';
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

/** What a tap on a table's tile opens. The tap itself changes nothing at the table. */
type TileTap =
  | { opens: 'nothing' }
  /** The table is free and can be chosen for a new order. */
  | { opens: 'selection' }
  | { opens: 'actions'; chosenOrderId: string | null }
  /** The table has several orders, among which staff have to choose. */
  | { opens: 'orders' };

export function tapOnTile(row: TableRow, orders: readonly PosOrder[]): TileTap {
  const tableId = resolveTableRowId(row);
  const status = deriveDisplayStatus(row, orders);
  if (status === 'reserved' || status === 'cleaning') return { opens: 'nothing' };
  const isFree =
    status === 'available' && !hasLocalDineInSession(useDineInStore.getState().tableOrders, tableId);
  if (isFree) return { opens: 'selection' };
  const open = listOpenTableOrdersForTable(tableId, orders);
  // The order exists only on this device, so the server has no list to choose from.
  if (open.length === 0 && isOnlyHere(row)) return { opens: 'actions', chosenOrderId: null };
  const isShared = isSharedSeatingQrMode();
  // The device has loaded only the newest orders, so the table may have more than are listed.
  if (isShared && open.length === 1 && openCountOf(row) <= 1) {
    return { opens: 'actions', chosenOrderId: orderIdOf(open[0]) || null };
  }
  return isShared || openCountOf(row) > 1 || open.length > 1
    ? { opens: 'orders' }
    : { opens: 'actions', chosenOrderId: null };
}

const isOnlyHere = ({ currentOrder }: TableRow) => orderIdOf(recordOf(currentOrder)).startsWith('local:');

/** Makes a free table the active one. If another table has dishes that aren't sent yet, staff are asked first. */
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

type TableAction = 'order' | 'addItems' | 'bill';

/** Opens the table for an action of its sheet. If that fails, the sheet stays open. */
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
  // Dishes that nobody has sent would be on the bill but never be cooked. So show the order, which has the button to
  // send them.
  const hasUnsent = !!useDineInStore.getState().tableOrders[tableId]?.items.length;
  goToTable(action === 'bill' && !hasUnsent ? 'billing' : 'order');
}

type Waiting = 'accept' | 'without' | 'cancel';

/** A guest may have added dishes since the table's sheet was opened: ask before they are accepted and cooked. */
async function askAboutWaiting(table: TableInHand, orderId: string): Promise<Waiting> {
  const order = await hydrateOrderIfSparse(listedOrder(table, orderId) ?? { _id: orderId });
  if (isAcceptedByItself(order)) return 'accept';
  if (!isCustomerQrPendingAccept(order)) return 'without';
  const isFirst = awaitsFirstAcceptance(order);
  const dishes = isFirst ? countedDishes(order.items) : addedByGuests(order);
  const t = currentTexts();
  const question = formatMsg(t.dineWaitingBillBody, { dishes }).trim();
  const answer = await dialogs.choose(t.dineWaitingTitle, question, [
    { text: t.cancel, style: 'cancel' },
    // In a new order these are the only dishes: without them there is nothing to bill.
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
    const preparation = ensureGuestQrOrderReadyForBilling({
      tableId,
      tableName,
      businessDate,
      preferredOrderId: guestOrderId,
      byTap: true,
      accepts: true,
      onUnheard: (order) => void followUnheardAcceptance([order]),
    });
    try {
      if (await withPatience(preparation)) return true;
    } catch (error) {
      // Staff have chosen a bill with these dishes. Don't open one without them.
      const isAsked = !isAcceptedByItself(listedOrder(table, guestOrderId) ?? { _id: guestOrderId });
      if (error !== TOO_LATE && isAsked) {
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
