import { isLocalPlaceholderOrderId, mergeDineInCartLines } from '@/domain/orders/rules/cartLines';
import { withNotesOf } from '@/domain/orders/rules/notes';
import { sortOrders } from '@/domain/orders/rules/search';
import { type TicketNames, ticketNamesOf } from '@/domain/orders/rules/ticketNames';
import type { CartLine, CreateOrderPayload, PosOrder } from '@/domain/orders/types';
import { isRefusalStatus } from '@/server/http/errors';
import { entityId } from '@/utils/ids';
import {
  awaitsFirstAcceptance,
  closeTable,
  endCopies,
  endOrder,
  isClosedHere,
  isRunningOrder,
  loadOrder,
  localOrderId,
  noteCopy,
  orderRef,
  readInto,
  releaseOrder,
  rowOf,
  withRow,
  writesOf,
} from './dineInRows';
import type { DineInState, DineInWrite, TableOrderRow, WriteRefusal } from './dineInTypes';

/*
 * The outbox of the tables: how a write gets in, and what each answer of the server makes of it. Pure steps from one state
 * to the next; `dineInOutbox` sends.
 */

// --------------------------------------------------------------------------------------------------------- what a tap does

/** The typed lines are sent: they belong to the table's order from now on, or to a new one when nothing was sent yet. */
export function sendItems(
  state: DineInState,
  tableId: string,
  key: string,
  body: CreateOrderPayload,
): DineInState {
  const row = rowOf(state, tableId);
  const hasOrder = row.orderId !== null && row.sentItems.length > 0;
  const orderId = hasOrder ? row.orderId! : localOrderId(key);
  const sent: TableOrderRow = {
    ...row,
    orderId,
    ticketNames: hasOrder ? row.ticketNames : ticketNamesOf({ clientOrderId: key }),
    items: [],
    sentItems: mergeDineInCartLines(row.sentItems, row.items),
    orderNotes: withNotesOf(row.orderNotes, row.customerNotes),
    qrOrderSegments: hasOrder ? row.qrOrderSegments : [],
  };
  const write: DineInWrite = { key, tableId, orderId, kind: 'lines', body };
  return { ...withRow(state, tableId, sent), writes: [...state.writes, write], taps: state.taps + 1 };
}

export type ClosingWrite = Exclude<DineInWrite, { kind: 'lines' }>;

/** The order is collected or freed: for this device it is over. */
export function closeOrder(state: DineInState, write: ClosingWrite, nowMs: number): DineInState {
  const { tableId, orderId } = write;
  const closed = rowOf(state, tableId).orderId === orderId ? closeTable(state, tableId) : state;
  const isWaiting = state.writes.some(({ key }) => key === write.key);
  return releaseOrder(
    { ...closed, writes: isWaiting ? state.writes : [...state.writes, write], taps: state.taps + 1 },
    orderId,
    nowMs,
  );
}

/**
 * The server refused to close the order, so it runs on, with `row` back on its table. If the next guests sit there already,
 * nothing changes, for their lines would join the old order: the write, if it still waits, is tried again later.
 */
export function takeBack(state: DineInState, write: ClosingWrite, row: TableOrderRow | null): DineInState {
  const { tableId, orderId } = write;
  const left = withoutWrites(state, [write]);
  if (state.tableOrders[tableId] || left.writes.some((other) => other.tableId === tableId)) return state;
  const { [orderId]: _released, ...releasedOrders } = state.releasedOrders;
  const open = { ...left, releasedOrders };
  return row ? withRow(open, tableId, { ...row, orderId }) : open;
}

// ------------------------------------------------------------------------------------------------- what an answer does

export interface Answer {
  /** 200: done. */
  status: number;
  /** The server's sentence about a failure. */
  message?: string;
  /** The order as the write left it. */
  order?: PosOrder | null;
  /** With a refusal because the table is taken: the orders that run there. */
  openOrders?: readonly PosOrder[];
}

/**
 * What an answer changes. If the write is still there under the same order id, nothing came of it: it pauses, and with it
 * the other writes of its order.
 */
export function settleWrite(
  state: DineInState,
  write: DineInWrite,
  answer: Answer,
  nowMs: number,
): DineInState {
  if (write.kind !== 'lines') {
    const { orderId } = write;
    if (!isClosingOver(write, answer)) return state;
    return noteEnd(releaseOrder(withoutWrites(state, [write]), orderId, nowMs), orderId, answer.status);
  }
  return isLocalPlaceholderOrderId(write.orderId)
    ? settleCreation(state, write, answer, nowMs)
    : settleAddition(state, write, answer, nowMs);
}

// ------------------------------------------------------------------------------------------- what is refused and stays

const FIRST_REST_MS = 12_000;
const LONGEST_REST_MS = 60 * 60_000;
const LONGEST_PASSING_MS = 60_000;

export const noteRefusal = (
  state: DineInState,
  key: string,
  refusal: Omit<WriteRefusal, 'times'>,
): DineInState => ({
  ...state,
  writes: state.writes.map((write) =>
    write.key === key ? { ...write, refusal: { ...refusal, times: (write.refusal?.times ?? 0) + 1 } } : write,
  ),
});

/** A refused write pauses longer each time, unless somebody else has signed in. */
export function isResting({ refusal }: DineInWrite, userId: string, nowMs: number): boolean {
  if (!refusal || refusal.userId !== userId) return false;
  const sinceMs = nowMs - refusal.atMs;
  // A refusal in the future (below 0) means that the device's clock was set back.
  const longestMs = refusal.isPassing ? LONGEST_PASSING_MS : LONGEST_REST_MS;
  return sinceMs >= 0 && sinceMs < Math.min(FIRST_REST_MS * 2 ** (refusal.times - 1), longestMs);
}

/** Removes a refused write that staff give up. With the creation of an order, all other writes of that order go too. */
export function dismissWrite(state: DineInState, key: string): DineInState {
  const write = state.writes.find((one) => one.key === key);
  if (!write) return state;
  const { tableId, orderId } = write;
  const isCreation = write.kind === 'lines' && isLocalPlaceholderOrderId(orderId);
  const left = withoutWrites(state, isCreation ? writesOf(state, orderId) : [write]);
  const { [orderId]: _released, ...releasedOrders } = left.releasedOrders;
  return endOrder({ ...left, releasedOrders }, tableId, orderId);
}

// ---------------------------------------------------------------------------------------------------------- lines

function settleCreation(state: DineInState, write: DineInWrite, answer: Answer, nowMs: number): DineInState {
  const { status, order, openOrders = [] } = answer;
  const { orderId } = write;
  if (status === 200) {
    const serverId = entityId(order);
    return serverId ? confirmLines(renameOrder(state, orderId, serverId), write, order, nowMs) : state;
  }
  if (!isRefusalStatus(status)) return state;
  // The table was freed, and the server never had the order: there is nothing left to send, even if its tickets were cooked.
  if (isClosedBy('free', state, orderId)) return withoutWrites(state, writesOf(state, orderId));
  // An order that was paid here doesn't join the one that runs at the table: it waits until the table is free, and gets a
  // bill of its own.
  if (status !== 409 || isClosedBy('pay', state, orderId)) return state;
  const running = sortOrders([...openOrders]).find(
    (one) => isRunningOrder(one) && !awaitsFirstAcceptance(one) && !isClosedHere(state, orderRef(one), nowMs),
  );
  return running ? joinOrder(state, write, running) : state;
}

function settleAddition(
  state: DineInState,
  write: DineInWrite,
  { status, order }: Answer,
  nowMs: number,
): DineInState {
  const { key, tableId, orderId } = write;
  if (status === 200) return confirmLines(state, write, order, nowMs);
  if (status !== 409 && status !== 404) return state;

  // The order has ended somewhere else. If the table was freed here too, the lines are dropped; else they become an order of
  // their own.
  const waiting = writesOf(state, orderId);
  if (isClosedBy('free', state, orderId)) {
    return withoutWrites(
      state,
      waiting.filter(({ kind }) => kind === 'lines'),
    );
  }
  const newId = localOrderId(key);
  const ticketNames = ticketNamesOf({ clientOrderId: key });
  const renamed = nameTickets(renameOrder(state, orderId, newId), newId, ticketNames);
  const moved = noteEnd(renamed, orderId, status);
  const row = rowOf(moved, tableId);
  if (row.orderId !== newId) return moved;
  const sentItems = waitingLines(moved, newId);
  return withRow(moved, tableId, { ...row, ticketNames, sentItems, billGenerated: false });
}

const isClosedBy = (kind: 'pay' | 'free', state: DineInState, orderId: string) =>
  writesOf(state, orderId).some((write) => write.kind === kind);

function isClosingOver({ kind }: ClosingWrite, { status, message = '' }: Answer): boolean {
  if (status === 200 || status === 404) return true;
  return kind === 'pay' ? status === 409 : status === 400 && /no running order/i.test(message);
}

/**
 * The order has ended, so late copies of it don't count. Not after a 404: a server in trouble may not find an order that
 * still runs.
 */
const noteEnd = (state: DineInState, orderId: string, status: number) =>
  status === 404 ? state : endCopies(state, orderId);

/** The table is taken: the lines go to the order that runs there, under the same key. */
function joinOrder(state: DineInState, { tableId, orderId }: DineInWrite, running: PosOrder): DineInState {
  const id = entityId(running);
  const renamed = renameOrder(state, orderId, id);
  const moved = noteCopy(nameTickets(renamed, id, ticketNamesOf(running)), running);
  const row = rowOf(moved, tableId);
  if (row.orderId !== id) return moved;
  const joined = readInto(moved, row, running);
  const sentItems = mergeDineInCartLines(joined.sentItems, waitingLines(moved, id));
  return withRow(moved, tableId, { ...joined, sentItems });
}

/** Lines have gone to another order while their ticket is being printed. */
function nameTickets(state: DineInState, orderId: string, ticketNames: TicketNames): DineInState {
  const keys = writesOf(state, orderId).map(({ key }) => key);
  const tickets = state.tickets.map((ticket) =>
    keys.includes(ticket.key) ? { ...ticket, ticketNames } : ticket,
  );
  return { ...state, tickets };
}

/** The server has the lines. When none are left to send, the table shows the server's order. */
function confirmLines(
  state: DineInState,
  write: DineInWrite,
  order: PosOrder | null | undefined,
  nowMs: number,
): DineInState {
  const left = withoutWrites(state, [write]);
  return order ? loadOrder(left, write.tableId, order, { nowMs }) : left;
}

/** The lines that the server doesn't have yet, as the table shows them. */
export function waitingLines(state: Pick<DineInState, 'writes'>, orderId: string | null): CartLine[] {
  const items = writesOf(state, orderId).flatMap((write) => (write.kind === 'lines' ? write.body.items : []));
  return mergeDineInCartLines(
    items.map(({ menuItem, name, quantity, notes, price = 0 }) => ({
      menuItem: { _id: menuItem, name, price },
      quantity,
      price,
      notes,
    })),
  );
}

function renameOrder(state: DineInState, from: string, to: string): DineInState {
  const rename = <T extends { orderId: string | null }>(holder: T): T =>
    holder.orderId === from ? { ...holder, orderId: to } : holder;
  const isNew = isLocalPlaceholderOrderId(from);
  const { [from]: releasedAt, ...others } = state.releasedOrders;
  // An order of the server that has ended stays noted under its old id too: the server's lists may still name it.
  const released = isNew ? others : state.releasedOrders;
  const { [from]: typed, ...typedInfo } = state.typedInfo;
  return {
    ...state,
    writes: state.writes.map(rename),
    tableOrders: Object.fromEntries(
      Object.entries(state.tableOrders).map(([tableId, row]) => [tableId, rename(row)]),
    ),
    releasedOrders: releasedAt === undefined ? state.releasedOrders : { ...released, [to]: releasedAt },
    // What staff typed about the guests goes on with a new order that gets its id from the server. After an order that has
    // ended, other guests may sit there.
    typedInfo: typed && isNew ? { ...typedInfo, [to]: typed } : state.typedInfo,
  };
}

const withoutWrites = (state: DineInState, gone: readonly DineInWrite[]): DineInState => ({
  ...state,
  writes: state.writes.filter(({ key }) => !gone.some((write) => write.key === key)),
});
