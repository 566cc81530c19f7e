import { isCustomerQrPendingAccept } from '@/domain/orders/rules/acceptance';
import {
  cartLinesFromOrderPayload,
  countUnits,
  isLine,
  isLocalPlaceholderOrderId,
  mergeDineInCartLines,
} from '@/domain/orders/rules/cartLines';
import { statusOf } from '@/domain/orders/rules/fields';
import { newsIn, withNotesOf } from '@/domain/orders/rules/notes';
import { isOrderPaidOnServer } from '@/domain/orders/rules/payment';
import { ticketNamesOf } from '@/domain/orders/rules/ticketNames';
import type { CartLine, PosOrder, PosOrderItem } from '@/domain/orders/types';
import { entityId } from '@/utils/ids';
import { listOf, textOf } from '@/utils/serverValues';
import { shareById } from '@/utils/shareById';
import type { CustomerInfo, DineInState, DineInWrite, TableOrderRow, TypedInfo } from './dineInTypes';

/* What a table shows, and how an order of the server gets there. Pure steps from one state to the next. */

export const EMPTY_ROW: TableOrderRow = {
  items: [],
  sentItems: [],
  orderId: null,
  customerName: '',
  customerPhone: '',
  customerNotes: '',
  orderNotes: '',
  billGenerated: false,
};

/** How long a table that was freed here is shown free while the server's list still names its old order. */
const RELEASED_FOR_MS = 240_000;

export const rowOf = (state: DineInState, tableId: string): TableOrderRow =>
  state.tableOrders[tableId] ?? EMPTY_ROW;

export function withRow(state: DineInState, tableId: string, row: TableOrderRow): DineInState {
  const known = state.tableOrders[tableId];
  const shared = shareById(known, row);
  return shared === known ? state : { ...state, tableOrders: { ...state.tableOrders, [tableId]: shared } };
}

/** The id of an order whose creation waits in the outbox. */
export const localOrderId = (clientOrderId: string) => `local:${clientOrderId}`;

export const writesOf = ({ writes }: Pick<DineInState, 'writes'>, orderId: string | null): DineInWrite[] =>
  writes.filter((write) => write.orderId === orderId);

/** The order can still take lines and a payment. */
export function isRunningOrder(order: PosOrder): boolean {
  const hasEnded = ['cancelled', 'canceled', 'rejected', 'declined', 'completed'].includes(statusOf(order));
  return !hasEnded && !isOrderPaidOnServer(order);
}

/** A guest's order that staff have not accepted yet; what is added to a running one doesn't count. */
export const awaitsFirstAcceptance = (order: PosOrder) =>
  statusOf(order) === 'pending' && isCustomerQrPendingAccept(order);

/** Nothing was typed or sent: whoever sits down there are new guests. */
export const isBlank = ({ orderId, items, sentItems }: TableOrderRow): boolean =>
  !orderId && items.length === 0 && sentItems.length === 0;

const GUESTS_STAY_MS = 12 * 3_600_000;

/**
 * Guests for whom staff typed nothing for so long have left. While a device's clock is set back nobody has: dishes mustn't
 * vanish under the hands of whoever types them.
 */
export const areGuestsThere = (typedAtMs: number, nowMs: number): boolean =>
  nowMs - typedAtMs < GUESTS_STAY_MS;

/** Drops the lines that were typed for guests who have left. What was sent stays. */
export function withoutForgottenLines(row: TableOrderRow, typedAtMs: number, nowMs: number): TableOrderRow {
  if (row.items.length === 0 || areGuestsThere(typedAtMs, nowMs)) return row;
  const left = { ...row, items: [] };
  return isBlank(left) ? EMPTY_ROW : left;
}

export const dropForgottenLines = (state: DineInState, nowMs: number): DineInState =>
  Object.entries(state.tableOrders).reduce(
    (left, [tableId, row]) =>
      withRow(left, tableId, withoutForgottenLines(row, state.typedAtMs[tableId] ?? nowMs, nowMs)),
    state,
  );

export interface OrderRef {
  id: string;
  clientOrderId?: string | null;
}

export const orderRef = (order: PosOrder): OrderRef => ({
  id: entityId(order),
  clientOrderId: order.clientOrderId,
});

/**
 * The order was collected or freed on this device, whether the server knows that already or not: no list shows it, no
 * read brings it back and no lines join it.
 */
export function isClosedHere(
  state: Pick<DineInState, 'writes' | 'releasedOrders'>,
  { id, clientOrderId }: OrderRef,
  nowMs: number,
): boolean {
  const ids = clientOrderId ? [id, localOrderId(clientOrderId)] : [id];
  return ids.some((orderId) => {
    const releasedAt = state.releasedOrders[orderId];
    const isReleased = releasedAt !== undefined && nowMs - releasedAt <= RELEASED_FOR_MS;
    return isReleased || writesOf(state, orderId).some(({ kind }) => kind !== 'lines');
  });
}

export function releaseOrder(state: DineInState, orderId: string, nowMs: number): DineInState {
  const recent = Object.entries(state.releasedOrders).filter(([, at]) => nowMs - at <= RELEASED_FOR_MS);
  return { ...state, releasedOrders: { ...Object.fromEntries(recent), [orderId]: nowMs } };
}

/** The server's replies can overtake each other: an older copy of an order must not replace a newer one. */
const isOldCopy = (state: DineInState, order: PosOrder): boolean =>
  !!order.updatedAt && order.updatedAt < (state.newestCopies[entityId(order)] ?? '');

export function noteCopy(state: DineInState, order: PosOrder): DineInState {
  const { updatedAt } = order;
  const id = entityId(order);
  if (!updatedAt || updatedAt <= (state.newestCopies[id] ?? '')) return state;
  return withNewestCopy(state, id, updatedAt);
}

const withNewestCopy = (state: DineInState, orderId: string, updatedAt: string): DineInState => ({
  ...state,
  newestCopies: remember(state.newestCopies, orderId, updatedAt),
});

/** A till runs for months: of all that is kept by order id, only the last orders stay. */
const ORDERS_REMEMBERED = 500;

function remember<Value>(known: Readonly<Record<string, Value>>, orderId: string, value: Value) {
  const { [orderId]: _older, ...others } = known;
  const recent = Object.entries(others).slice(1 - ORDERS_REMEMBERED);
  return { ...Object.fromEntries(recent), [orderId]: value };
}

/** The lines that count: what a guest wants to add is neither cooked nor billed until staff accept it. */
export const acceptedLines = ({ items }: PosOrder): CartLine[] =>
  cartLinesFromOrderPayload({
    items: listOf<PosOrderItem>(items).filter((line) => !line.awaitingGuestQrAddonAccept),
  });

/** The same as a table shows them: equal dishes added up, whatever their notes. */
export const linesOfOrder = (order: PosOrder): CartLine[] => mergeDineInCartLines(acceptedLines(order));

/** The order has ended: each copy of it that still arrives counts as old, for "~" sorts behind every time. */
export const endCopies = (state: DineInState, orderId: string): DineInState =>
  withNewestCopy(forgetGuests(state, orderId), orderId, '~');

/** When guests have left, what staff typed about them is dropped, and which of their additions were accepted here. */
export function forgetGuests(state: DineInState, orderId: string): DineInState {
  const { [orderId]: typed, ...typedInfo } = state.typedInfo;
  const left = forgetAdditions(state, orderId);
  return typed ? { ...left, typedInfo } : left;
}

function forgetAdditions(state: DineInState, orderId: string): DineInState {
  const { [orderId]: accepted, ...acceptedAdditions } = state.acceptedAdditions;
  return accepted ? { ...state, acceptedAdditions } : state;
}

/** Whether the lines on the device may be those of the order asked for. */
export function localCartMatchesRequestedOrder(
  requestedOrderId: string | null | undefined,
  rowOrderId: string | null | undefined,
): boolean {
  const requested = textOf(requestedOrderId);
  const held = textOf(rowOrderId);
  return !requested || isLocalPlaceholderOrderId(held) || held === requested;
}

export interface Loading {
  /** The user has just asked for this order. Only then may it take the place of another one. */
  byTap?: boolean;
  nowMs: number;
}

export const showsOrder = ({ orderId }: TableOrderRow, order: PosOrder): boolean =>
  orderId !== null &&
  (orderId === entityId(order) || (!!order.clientOrderId && orderId === localOrderId(order.clientOrderId)));

/**
 * Shows an order of the server on its table, unless that would replace what the user typed or sent, or bring back an order
 * that he closed.
 */
export function loadOrder(
  state: DineInState,
  tableId: string,
  order: PosOrder,
  { byTap = false, nowMs }: Loading,
): DineInState {
  if (!entityId(order) || isOldCopy(state, order)) return state;
  // Noted also when the copy isn't shown: older ones may still arrive.
  const noted = noteCopy(state, order);
  if (!isRunningOrder(order) || isClosedHere(state, orderRef(order), nowMs)) return noted;

  const row = rowOf(state, tableId);
  const isWaiting = row.orderId !== null && writesOf(state, row.orderId).length > 0;
  if (isWaiting || !(showsOrder(row, order) || isBlank(row) || byTap)) return noted;
  return withRow(noted, tableId, readInto(state, row, order));
}

/** An order that nobody has accepted yet takes no free table: the server may still refuse it. */
const reload = (state: DineInState, tableId: string, order: PosOrder, nowMs: number): DineInState =>
  awaitsFirstAcceptance(order) && isBlank(rowOf(state, tableId))
    ? state
    : loadOrder(state, tableId, order, { nowMs });

const idOfLine = ({ _id }: PosOrderItem) => textOf(_id);

/** A table with lines that the server doesn't have yet reads no copy of its order. */
const readsCopies = (state: DineInState, tableId: string, orderId: string): boolean =>
  rowOf(state, tableId).orderId !== orderId || writesOf(state, orderId).length === 0;

/**
 * Staff have accepted here what a guest wants to add, so it is on the table's bill. A table that reads no copies gets the
 * accepted lines alone, and each of them once.
 */
export function acceptAdditions(
  state: DineInState,
  tableId: string,
  order: PosOrder,
  nowMs: number,
): DineInState {
  const orderId = entityId(order);
  const known = state.acceptedAdditions[orderId] ?? [];
  const added = listOf<PosOrderItem>(order.items).filter(
    (line) => line.awaitingGuestQrAddonAccept && !known.includes(idOfLine(line)),
  );
  if (added.length === 0) return state;
  const ids = [...known, ...added.map(idOfLine)];
  const noted = { ...state, acceptedAdditions: remember(state.acceptedAdditions, orderId, ids) };
  if (readsCopies(state, tableId, orderId)) return reload(noted, tableId, order, nowMs);
  const row = rowOf(state, tableId);
  const sentItems = mergeDineInCartLines(row.sentItems, cartLinesFromOrderPayload({ items: added }));
  const { qrOrderSegments } = withAcceptedAdditions(noted, order);
  return withRow(noted, tableId, { ...row, sentItems, qrOrderSegments });
}

/** The server refuses what staff have accepted here, and `order` still has it as waiting: it leaves the table's bill. */
export function refuseAdditions(
  state: DineInState,
  tableId: string,
  order: PosOrder,
  nowMs: number,
): DineInState {
  const orderId = entityId(order);
  const known = state.acceptedAdditions[orderId];
  if (!known) return state;
  const refused = listOf<PosOrderItem>(order.items).filter(
    (line) => line.awaitingGuestQrAddonAccept && known.includes(idOfLine(line)),
  );
  const left = forgetAdditions(state, orderId);
  if (readsCopies(state, tableId, orderId)) return reload(left, tableId, order, nowMs);
  const row = rowOf(state, tableId);
  const { qrOrderSegments } = order;
  const sentItems = withoutLines(row.sentItems, cartLinesFromOrderPayload({ items: refused }));
  return withRow(left, tableId, { ...row, sentItems, qrOrderSegments });
}

const withoutLines = (lines: readonly CartLine[], gone: readonly CartLine[]): CartLine[] =>
  lines
    .map((line) => ({ ...line, quantity: line.quantity - countUnits(gone.filter(isLine(line))) }))
    .filter(({ quantity }) => quantity > 0);

/** An order of the server with what staff have accepted here, though the server may not know that yet. */
function withAcceptedAdditions({ acceptedAdditions }: DineInState, order: PosOrder): PosOrder {
  const ids = acceptedAdditions[entityId(order)];
  if (!ids) return order;
  const isAccepted = (line: PosOrderItem) => ids.includes(idOfLine(line));
  const items = order.items?.map((line) =>
    isAccepted(line) ? { ...line, awaitingGuestQrAddonAccept: undefined } : line,
  );
  // In their segments the lines may have other ids, or none.
  const isSettled = !items?.some((line) => line.awaitingGuestQrAddonAccept);
  return {
    ...order,
    items,
    qrOrderSegments: order.qrOrderSegments?.map((segment) =>
      isSettled || segment.items?.every(isAccepted) ? { ...segment, pendingAccept: false } : segment,
    ),
  };
}

/** What staff typed at a table and haven't sent: its dishes, and the note for them. */
const onlyTyped = ({ items, customerNotes, orderNotes }: TableOrderRow): TableOrderRow => ({
  ...EMPTY_ROW,
  items,
  customerNotes: items.length > 0 ? newsIn(customerNotes, orderNotes) : '',
});

/** The same where another order takes the table. Above it stands the note that staff have typed for that order before. */
function beginOrder(row: TableOrderRow, { customerNotes = '', orderNotes = '' }: TypedInfo): TableOrderRow {
  const typed = onlyTyped(row);
  return { ...typed, customerNotes: withNotesOf(customerNotes, typed.customerNotes), orderNotes };
}

/** The typed lines of the table stay; everything else in the row is the order's. */
export function readInto(state: DineInState, row: TableOrderRow, copy: PosOrder): TableOrderRow {
  const order = withAcceptedAdditions(state, copy);
  const id = entityId(order);
  const typedInfo = state.typedInfo[id] ?? {};
  const own = row.orderId === id ? row : beginOrder(row, typedInfo);
  const { customerNotes, orderNotes, ...typed } = typedInfo;
  return {
    ...own,
    sentItems: linesOfOrder(order),
    orderId: id,
    ticketNames: ticketNamesOf(order),
    customerName: order.customerName || own.customerName,
    customerPhone: order.customerPhone || own.customerPhone,
    ...readNotes(own, order),
    ...typed,
    qrOrderSegments: order.qrOrderSegments ?? own.qrOrderSegments ?? [],
  };
}

/** Another device may have written of an allergy since. What staff have deleted here stays away. */
function readNotes({ customerNotes, orderNotes }: TableOrderRow, order: PosOrder) {
  // Older servers don't take a note with added dishes.
  const told = withNotesOf(orderNotes, order.customerNotes);
  if (customerNotes === orderNotes) return { customerNotes: told, orderNotes: told };
  const news = newsIn(order.customerNotes, customerNotes, orderNotes);
  // Above the typed text: somebody may be writing at its end.
  return { customerNotes: [news, customerNotes].filter(Boolean).join('\n'), orderNotes: told };
}

/**
 * Notes what staff type about the guests, apart from the row too: the server's order keeps the name that it was created
 * with, and its copies would replace the typed one.
 */
export function typeInfo(state: DineInState, tableId: string, info: Partial<CustomerInfo>): DineInState {
  const row = rowOf(state, tableId);
  const changes = Object.entries(info).filter(
    ([name, text]) => text !== undefined && text !== row[name as keyof CustomerInfo],
  );
  if (changes.length === 0) return state;
  const changed: Partial<CustomerInfo> = Object.fromEntries(changes);
  const typed = withRow(state, tableId, { ...row, ...changed });
  const { orderId } = row;
  if (!orderId) return typed;
  const seen = 'customerNotes' in changed && { orderNotes: row.orderNotes };
  const typedInfo = remember(typed.typedInfo, orderId, { ...typed.typedInfo[orderId], ...changed, ...seen });
  return { ...typed, typedInfo };
}

export function activate(state: DineInState, tableId: string, tableName: string): DineInState {
  const isActive = state.activeTableId === tableId && state.activeTableName === tableName;
  return isActive ? state : { ...state, activeTableId: tableId, activeTableName: tableName };
}

export function closeTable(state: DineInState, tableId: string): DineInState {
  const { [tableId]: row, ...tableOrders } = state.tableOrders;
  const isActive = state.activeTableId === tableId;
  if (!row && !isActive) return state;
  return { ...state, tableOrders, ...(isActive && { activeTableId: null, activeTableName: '' }) };
}

/** The order has ended somewhere else: its table is free, but for what was typed since. */
export function endOrder(state: DineInState, tableId: string, orderId: string): DineInState {
  const row = rowOf(state, tableId);
  // Lines that still wait for this order get another one when the server refuses them.
  if (row.orderId !== orderId || writesOf(state, orderId).length > 0) return state;
  return row.items.length > 0 ? withRow(state, tableId, onlyTyped(row)) : closeTable(state, tableId);
}

/** Undoes that an order took the place of another one on its table: the table shows again what it showed `before`. */
export function putBack(
  state: DineInState,
  tableId: string,
  orderId: string,
  before: TableOrderRow,
  nowMs: number,
): DineInState {
  const { orderId: shownId, items } = rowOf(state, tableId);
  const { orderId: id } = before;
  if (shownId !== orderId || writesOf(state, orderId).length > 0) return state;
  return id === null || id === orderId || isClosedHere(state, { id }, nowMs)
    ? endOrder(state, tableId, orderId)
    : withRow(state, tableId, { ...before, items });
}
