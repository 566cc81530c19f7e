import { usePosUiStore } from '@/domain/billing/posUiStore';
import { confirmAcceptance, describeLostDishes, lostDishes } from '@/domain/orders/acceptedDishes';
import { patchCachedOrder } from '@/domain/orders/cachedOrders';
import { readOrder } from '@/domain/orders/replies';
import { isPaidAndWaiting } from '@/domain/orders/rules/acceptance';
import { isLocalPlaceholderOrderId, mergedDineInTotal } from '@/domain/orders/rules/cartLines';
import { resolveOrderLineItems } from '@/domain/orders/rules/lineItems';
import type { PaymentMethod } from '@/domain/orders/rules/payment';
import { getPosOrderStockFlags } from '@/domain/orders/stockFlags';
import type { CreateOrderPayload, PosOrder } from '@/domain/orders/types';
import { patchOrdersCacheMarkPaidOptimistic, readOrderAgain } from '@/domain/orders/writes';
import { kotPrinter, noteOfTicket } from '@/domain/printers/kotPrinter';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { ids } from '@/platform/ids';
import { getIsOnlineCached } from '@/server/offline/network';
import { TOO_LATE, withPatience } from '@/server/offline/patience';
import { type WriteOutcome, writeOutcome } from '@/server/offline/writeOutcome';
import { filled } from '@/utils/filled';
import { entityId } from '@/utils/ids';
import { releaseTableOfOrder } from '../cachedTables';
import { refreshTable } from '../oneTable';
import { isSharedSeatingQrMode } from '../qrSettings';
import { fetchRunningTableOrder, fetchTableOrderById } from '../runningOrder';
import { refreshTableOrder } from './dineInFollow';
import { awaitAnswer, flushTable, isFlushing, noteToldFailure } from './dineInOutbox';
import { isOnlyTyped } from './dineInOverlay';
import {
  acceptAdditions,
  awaitsFirstAcceptance,
  closeTable,
  isRunningOrder,
  localCartMatchesRequestedOrder,
  putBack,
  refuseAdditions,
  rowOf,
} from './dineInRows';
import { noteRestaurant, saveDineIn, whenTablesAreRead } from './dineInStorage';
import { useDineInStore } from './dineInStore';
import type { TableOrderRow, TableTicket } from './dineInTypes';
import { type ClosingWrite, closeOrder, sendItems, takeBack } from './dineInWrites';

/*
 * What staff do at a table. Each of these changes the table at once, stores the change on the device, then tells the screen,
 * and only then the server. So what the user was told, or what is on paper, isn't lost when the app ends.
 */

const state = () => useDineInStore.getState();

/** If the device fails to store the tables now, the next save stores them too: staff can go on. */
const stored = () => saveDineIn().catch(() => undefined);

const QUEUED = { outcome: 'queued' } as const;

const briefly = (work: Promise<WriteOutcome<void>>): Promise<WriteOutcome<void>> =>
  withPatience(work).catch(() => QUEUED);

const flushBriefly = (tableId: string) => briefly(flushTable(tableId));

// --------------------------------------------------------------------------------------------------------- to the kitchen

/** Resolves when the ticket is out, or staff know that it isn't. */
type PrintTicket = (ticket: TableTicket) => unknown;

const ticketsAtWork = new Set<string>();

/** The device keeps the ticket until `print` is done with it. */
export async function finishTicket(ticket: TableTicket, print: PrintTicket): Promise<void> {
  ticketsAtWork.add(ticket.key);
  await print(ticket);
  useDineInStore.setState(({ tickets }) => ({ tickets: tickets.filter(({ key }) => key !== ticket.key) }));
  await stored();
}

/**
 * Notes whether the kitchen has the ticket of these lines, or of all lines of an order. If it has, and they reach the server
 * hours later, no cook is called for them.
 */
export const noteTableTicket = (
  { key, orderId }: { key?: string; orderId?: string },
  { isPrinted }: { isPrinted: boolean },
) =>
  useDineInStore.setState(({ writes }) => ({
    writes: writes.map((write) =>
      (write.key === key || write.orderId === orderId) && write.kind === 'lines'
        ? { ...write, body: { ...write.body, ...noteOfTicket(isPrinted) } }
        : write,
    ),
  }));

/** A ticket that was being printed when the app ended: nobody knows whether it came out. */
export const findLeftTicket = (): TableTicket | undefined =>
  state().tickets.find(({ key }) => !ticketsAtWork.has(key));

/**
 * Sends the typed lines of a table. `print` gets the ticket once the lines are safe on the device. Null when there was
 * nothing to send.
 */
export async function sendLines(
  tableId: string,
  print: PrintTicket,
  tableName = '',
): Promise<WriteOutcome<void> | null> {
  if (!(await whenTablesAreRead())) return null;
  const { items: lines, customerName, customerNotes } = rowOf(state(), tableId);
  if (lines.length === 0) return null;

  const key = ids.uuid();
  const body = creationOf(tableId, key, rowOf(state(), tableId));
  const sent = sendItems(state(), tableId, key, body);
  const { orderId, ticketNames } = rowOf(sent, tableId);
  const order = { orderId: orderId ?? '', ticketNames, customerName, customerNotes };
  const ticket = { key, tableName, lines, ...order, sentAtMs: Date.now() };
  useDineInStore.setState({ ...sent, tickets: [...sent.tickets, ticket] });
  await stored();
  void finishTicket(ticket, print);
  return flushTable(tableId, key);
}

/** All that a new order needs: if the order has ended elsewhere when the lines arrive, they become one of their own. */
function creationOf(tableId: string, clientOrderId: string, row: TableOrderRow): CreateOrderPayload {
  const { kotEnabled, printKotOnOrderSave } = usePosSettingsStore.getState();
  return {
    clientOrderId,
    orderType: 'dine-in',
    tableId,
    items: resolveOrderLineItems(row.items, { includeMenuItemId: true }),
    paymentMethod: null,
    paymentStatus: 'pending',
    customerName: row.customerName.trim() || 'Dine-in',
    ...filled({
      customerPhone: row.customerPhone,
      customerNotes: row.customerNotes,
      kotPrinter: kotEnabled && printKotOnOrderSave ? kotPrinter() : '',
    }),
    createdAt: Date.now(),
    ...getPosOrderStockFlags(),
  };
}

// ------------------------------------------------------------------------------------------------------- bill and payment

/**
 * Before a bill: sends what the server doesn't have yet, and reads the table's order anew. Waits 4 s at most; then the bill
 * is made of what this device knows. Null when the order has ended elsewhere.
 */
export async function confirmTableOrder(tableId: string): Promise<WriteOutcome<string | null>> {
  if (!(await whenTablesAreRead())) return QUEUED;
  const bringUpToDate = async () => {
    const flushed = await flushTable(tableId);
    if (getIsOnlineCached()) await refreshTableOrder(tableId);
    return flushed;
  };
  const flushed = await briefly(bringUpToDate());
  const { orderId: value } = rowOf(state(), tableId);
  if (!isLocalPlaceholderOrderId(value) || value === null) return { outcome: 'saved', value };
  return flushed.outcome === 'failed' ? flushed : QUEUED;
}

/** How a payment, or freeing a table, ended. `tryAgain` does the same once more, and the server still counts it once. */
export type ClosingOutcome =
  | Exclude<WriteOutcome<void>, { outcome: 'failed' }>
  | { outcome: 'failed'; error: unknown; tryAgain: () => Promise<ClosingOutcome> };

export type Collection =
  | ({ isCollected: true } & ClosingOutcome)
  /** Nothing was paid: the server has just got the order, so that the bill may have changed, or it refuses the order. */
  | ({ isCollected: false } & Exclude<WriteOutcome<string | null>, { outcome: 'queued' }>);

/**
 * Collects the bill of a table. `confirm` gets the order once the payment is safe on the device: now tell, print and send
 * the receipt. Null when there is no bill: nothing was sent, or lines typed since have to be sent first.
 */
export async function collectOrder(
  tableId: string,
  paymentMethod: PaymentMethod,
  confirm: (order: TableOrderRow) => void,
): Promise<Collection | null> {
  if (!(await whenTablesAreRead())) return null;
  const tapped = rowOf(state(), tableId);
  if (tapped.orderId && tapped.items.length === 0 && isLocalPlaceholderOrderId(tapped.orderId)) {
    const confirmed = await confirmTableOrder(tableId);
    // Without an answer guests don't have to wait: they pay the bill that this device knows, and the payment is sent after
    // the order.
    if (confirmed.outcome !== 'queued') return { isCollected: false, ...confirmed };
  }
  const row = rowOf(state(), tableId);
  const { orderId } = row;
  if (row.sentItems !== tapped.sentItems) return { isCollected: false, outcome: 'saved', value: orderId };
  if (!orderId || row.items.length > 0) return null;
  const amount = mergedDineInTotal(row.sentItems, []);
  const payment = { kind: 'pay', paymentMethod, amount, paidAtMs: Date.now() } as const;
  const write: ClosingWrite = { key: ids.uuid(), tableId, orderId, ...payment };
  return { isCollected: true, ...(await close(write, row, () => confirm(row))) };
}

interface FreedOrder {
  /** The order that staff picked, where the table has several. */
  chosenOrderId?: string | null;
  /** The order that the tables list shows. */
  listedOrderId?: string | null;
}

/** Frees a table without a bill; `confirm` runs once that is safe on the device. */
export async function freeOrder(
  tableId: string,
  { chosenOrderId, listedOrderId }: FreedOrder,
  confirm: () => void,
): Promise<ClosingOutcome> {
  if (!(await whenTablesAreRead())) return QUEUED;
  const shownOrderId = rowOf(state(), tableId).orderId;
  const orderId = chosenOrderId || shownOrderId || listedOrderId;
  // The typed lines go too. Not when staff picked the order of one guest: others stay at the table.
  if (!chosenOrderId && !shownOrderId) useDineInStore.setState((now) => closeTable(now, tableId));
  if (orderId) return close({ key: ids.uuid(), tableId, orderId, kind: 'free' }, null, confirm);
  // There is no order to free, perhaps because an earlier tap has closed it: that has to be stored before anybody is told.
  await stored();
  confirm();
  return { outcome: 'saved', value: undefined };
}

async function close(
  write: ClosingWrite,
  row: TableOrderRow | null,
  confirm?: () => void,
): Promise<ClosingOutcome> {
  const { key, tableId } = write;
  const isSameRestaurant = noteRestaurant();
  const stopWaiting = awaitAnswer(key);
  // The order may get the server's id before the answer comes, and a write that is refused for good doesn't keep it.
  let { orderId } = write;
  const stopFollowing = useDineInStore.subscribe(({ writes }) => {
    orderId = writes.find((one) => one.key === key)?.orderId ?? orderId;
  });
  useDineInStore.setState((now) => closeOrder(now, write, Date.now()));
  const showOpen = showClosed(write);
  await stored();
  confirm?.();

  let result = await flushTable(tableId, key);
  // Another run is sending this table's writes: its answer counts.
  while (result.outcome === 'failed' && isFlushing(tableId)) result = await flushTable(tableId, key);
  stopWaiting();
  stopFollowing();
  if (result.outcome !== 'failed') return result;
  // Another restaurant has signed in. The write waits on the device until staff of its own restaurant do.
  if (!isSameRestaurant()) return QUEUED;
  const left = state().writes.find((one) => one.key === key);
  // The server has refused to create the order, as it does while others sit at the table. This write waits until that is
  // done.
  if (left && isLocalPlaceholderOrderId(left.orderId)) return QUEUED;
  const refused = { ...write, orderId };
  useDineInStore.setState((now) => takeBack(now, refused, row));
  noteToldFailure(key, result.error);
  await stored();
  if (isSameRestaurant()) showOpen(orderId);
  return { ...result, tryAgain: async () => (isSameRestaurant() ? close(refused, row) : QUEUED) };
}

/** Shows the order as closed in the lists. The result undoes that, and reads table and order anew, by its present id. */
function showClosed({ kind, orderId, tableId }: ClosingWrite): (presentId: string) => void {
  const undo =
    kind === 'pay'
      ? patchOrdersCacheMarkPaidOptimistic(orderId)
      : patchCachedOrder(orderId, (order) => ({ ...order, status: 'cancelled' }));
  releaseTableOfOrder(tableId, orderId);
  return (presentId) => {
    undo();
    refreshTable(tableId);
    void readOrderAgain(presentId);
  };
}

// ------------------------------------------------------------------------------------------------------- opening a table

/**
 * Notes that the user has asked for a table. The result tells whether the answer is still what he wants: one that comes
 * late must not take him away from where he has gone on working, nor replace the order that he has begun meanwhile.
 */
export function beginTap(): () => boolean {
  useDineInStore.setState(({ taps }) => ({ taps: taps + 1 }));
  const { taps } = state();
  const isSameRestaurant = noteRestaurant();
  return () => state().taps === taps && isSameRestaurant();
}

interface TableToOpen {
  tableId: string;
  tableName: string;
  /** The order to open, where the table has several. */
  orderId?: string | null;
  businessDate?: string | null;
  /** The order as the lists know it. With lines it shows at once, and the server is asked behind it. */
  listed?: PosOrder | null;
  /** Called when the order that was shown at once turns out to have ended elsewhere. */
  onEnded?: () => void;
}

/**
 * "blocked": lines still wait for another order of the table, or the order asked for can't be had. "outdated": the user
 * has gone on to something else.
 */
export type Opening = 'opened' | 'blocked' | 'outdated';

/**
 * Makes a table the active one, with what runs on it: at once where this device knows its order. Else it rejects when the
 * server can't be asked.
 */
export async function openTableOrder(table: TableToOpen): Promise<Opening> {
  const { tableId, tableName, orderId } = table;
  const isWanted = beginTap();
  if (!(await whenTablesAreRead()) || !isWanted()) return 'outdated';
  if (showKnownOrder(table)) {
    void flushTable(tableId)
      .then(() => refreshTableOrder(tableId))
      .then((isThere) => isThere || table.onEnded?.());
    return 'opened';
  }
  await flushBriefly(tableId);
  if (!isWanted()) return 'outdated';
  const order = await withPatience(findOrderToOpen(table)).catch((error) => {
    if (error !== TOO_LATE) throw error;
    return null;
  });
  if (!isWanted()) return 'outdated';
  if (order) {
    return state().loadExistingOrder(tableId, tableName, order, { byTap: true }) ? 'opened' : 'blocked';
  }
  // Where every guest has a bill of his own, an empty table can't stand in for the order asked for.
  const { orderId: shownId } = rowOf(state(), tableId);
  if (orderId && orderId !== shownId && isSharedSeatingQrMode()) return 'blocked';
  if (!localCartMatchesRequestedOrder(orderId, shownId)) return 'blocked';
  state().selectTable(tableId, tableName);
  return 'opened';
}

function showKnownOrder({ tableId, tableName, orderId, listed }: TableToOpen): boolean {
  const { sentItems, orderId: shownId } = rowOf(state(), tableId);
  if (sentItems.length > 0 && (!orderId || orderId === shownId)) {
    state().selectTable(tableId, tableName);
    return true;
  }
  if (!orderId && isOnlyTyped(entityId(listed))) {
    state().selectTable(tableId, tableName);
    return true;
  }
  if (!listed?.items?.length || (orderId && orderId !== entityId(listed))) return false;
  return state().loadExistingOrder(tableId, tableName, listed, { byTap: true });
}

async function findOrderToOpen({ tableId, orderId, businessDate }: TableToOpen): Promise<PosOrder | null> {
  // Where the table has several orders, it keeps the one that it shows.
  const order = await fetchTableOrderById(orderId || rowOf(state(), tableId).orderId || '');
  // Where every guest has a bill of his own, another guest's order can't stand in for the one asked for.
  if (order || (orderId && isSharedSeatingQrMode())) return order;
  return fetchRunningTableOrder(tableId, businessDate);
}

/** Whoever hears that the order can't be accepted needn't hear from its open sheet that the order has ended. */
function closeSheetOf(tableId: string): void {
  if (state().activeTableId === tableId) usePosUiStore.getState().closeDineInCart();
}

interface GuestOrderToAccept {
  tableId: string;
  tableName: string;
  order: PosOrder;
  /** Sends the acceptance. */
  accept: () => Promise<{ data: unknown }>;
}

/**
 * Accepts a guest's order: its table shows it at once, and `confirm` runs. Null, and nothing is accepted, while lines still
 * wait for another order of the table. Fails also when the order has ended elsewhere meanwhile. An order that is paid
 * already is accepted without being shown on the table, for it has no bill left to pay.
 */
export async function acceptGuestOrder(
  { tableId, tableName, order, accept }: GuestOrderToAccept,
  confirm: () => void,
): Promise<WriteOutcome<PosOrder | null> | null> {
  const isWanted = beginTap();
  const isSameRestaurant = noteRestaurant();
  if (!(await whenTablesAreRead())) return null;
  await flushBriefly(tableId);
  if (!isSameRestaurant()) return null;
  const byTap = isWanted();
  const before = rowOf(state(), tableId);
  const isShown = state().loadExistingOrder(tableId, tableName, order, { byTap });
  if (isShown || isPaidAndWaiting(order)) confirm();
  else if (byTap) return null;
  // The bill may be asked for before the server has answered.
  useDineInStore.setState((now) => acceptAdditions(now, tableId, order, Date.now()));
  const giveUp = () => useDineInStore.setState((now) => refuseAdditions(now, tableId, order, Date.now()));
  const result = await writeOutcome(accept().then(({ data }) => readOrder(data)));
  if (!isSameRestaurant()) return result;
  if (result.outcome === 'failed') {
    giveUp();
    // If only an addition was refused, the order itself runs on.
    if (awaitsFirstAcceptance(order)) {
      closeSheetOf(tableId);
      useDineInStore.setState((now) => putBack(now, tableId, entityId(order), before, Date.now()));
    }
  } else if (result.outcome === 'saved' && result.value) {
    const accepted = await confirmAcceptance(order, result.value);
    if (!isSameRestaurant()) return result;
    const hasEnded = isRunningOrder(order) && !isRunningOrder(accepted);
    const lost = lostDishes(order, accepted);
    if (hasEnded) {
      closeSheetOf(tableId);
      state().releaseTableSessionForPaidOrder(tableId, entityId(order));
    } else {
      if (lost) giveUp();
      state().loadExistingOrder(tableId, tableName, accepted);
    }
    if (lost || hasEnded) {
      const reason = formatMsg(currentTexts().tableOrderEndedBody, { table: tableName });
      return { outcome: 'failed', error: new Error(lost ? describeLostDishes(order, lost) : reason) };
    }
  }
  return result;
}
