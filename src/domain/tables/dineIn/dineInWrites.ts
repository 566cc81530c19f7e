import { isLocalPlaceholderOrderId, mergeDineInCartLines } from '@/domain/orders/rules/cartLines';
import { sortOrders } from '@/domain/orders/rules/search';
import { ticketNamesOf } from '@/domain/orders/rules/ticketNames';
import type { CartLine, CreateOrderPayload, PosOrder } from '@/domain/orders/types';
import { isRefusalStatus } from '@/server/http/errors';
import { entityId } from '@/utils/ids';
import {
  awaitsFirstAcceptance,
  closeTable,
  endCopies,
  endOrder,
  isClosedHere,
  isOldCopy,
  isRunningOrder,
  linesOfOrder,
  localOrderId,
  noteCopy,
  orderRef,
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
 * The server refused to close the order, so it runs on, with `row` back on its table. Not once the next guests sit there:
 * their lines would join it. Then the write stays, if it still waits, and is tried again.
 */
export function takeBack(state: DineInState, write: ClosingWrite, row: TableOrderRow | null): DineInState {
  const { key, tableId, orderId } = write;
  const left = without(state, key);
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

/** A write that stays under the same order id has got nowhere: it rests, and its order with it. */
export function settleWrite(
  state: DineInState,
  write: DineInWrite,
  answer: Answer,
  nowMs: number,
): DineInState {
  if (write.kind !== 'lines') {
    const { key, orderId } = write;
    if (!isClosingOver(write, answer)) return state;
    return noteEnd(releaseOrder(without(state, key), orderId, nowMs), orderId, answer.status);
  }
  return isLocalPlaceholderOrderId(write.orderId)
    ? settleCreation(state, write, answer, nowMs)
    : settleAddition(state, write, answer);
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

/** A refused write waits longer each time, unless somebody else has signed in. */
export function isResting({ refusal }: DineInWrite, userId: string, nowMs: number): boolean {
  if (!refusal || refusal.userId !== userId) return false;
  const sinceMs = nowMs - refusal.atMs;
  // Below 0 the device's clock was set back.
  const longestMs = refusal.isPassing ? LONGEST_PASSING_MS : LONGEST_REST_MS;
  return sinceMs >= 0 && sinceMs < Math.min(FIRST_REST_MS * 2 ** (refusal.times - 1), longestMs);
}

/** Staff give a refused write up, and with the creation of an order all that was done to it. */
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
    return serverId ? confirmLines(renameOrder(state, orderId, serverId), write, serverId, order) : state;
  }
  if (!isRefusalStatus(status)) return state;
  // Whatever was on its tickets, the table was freed and the server never had the order.
  if (isClosedBy('free', state, orderId)) return withoutWrites(state, writesOf(state, orderId));
  // What was paid for goes on a bill of its own, when the table is free again.
  if (status !== 409 || isClosedBy('pay', state, orderId)) return state;
  const running = sortOrders([...openOrders]).find(
    (one) => isRunningOrder(one) && !awaitsFirstAcceptance(one) && !isClosedHere(state, orderRef(one), nowMs),
  );
  return running ? joinOrder(state, write, running) : state;
}

function settleAddition(state: DineInState, write: DineInWrite, { status, order }: Answer): DineInState {
  const { key, tableId, orderId } = write;
  if (status === 200) return confirmLines(state, write, orderId, order);
  if (status !== 409 && status !== 404) return state;

  // The order has ended somewhere else.
  const waiting = writesOf(state, orderId);
  if (isClosedBy('free', state, orderId)) {
    return withoutWrites(
      state,
      waiting.filter(({ kind }) => kind === 'lines'),
    );
  }
  const newId = localOrderId(key);
  const moved = noteEnd(renameOrder(state, orderId, newId), orderId, status);
  const row = rowOf(moved, tableId);
  if (row.orderId !== newId) return moved;
  const ticketNames = ticketNamesOf({ clientOrderId: key });
  const sentItems = waitingLines(moved, newId);
  return withRow(moved, tableId, { ...row, ticketNames, sentItems, billGenerated: false });
}

const isClosedBy = (kind: 'pay' | 'free', state: DineInState, orderId: string) =>
  writesOf(state, orderId).some((write) => write.kind === kind);

function isClosingOver({ kind }: ClosingWrite, { status, message = '' }: Answer): boolean {
  if (status === 200 || status === 404) return true;
  return kind === 'pay' ? status === 409 : status === 400 && /no running order/i.test(message);
}

/** An order that isn't found may turn up again: a server in trouble finds nothing. */
const noteEnd = (state: DineInState, orderId: string, status: number) =>
  status === 404 ? state : endCopies(state, orderId);

/** The table is taken: the lines go to the order that runs there, under the same key. */
function joinOrder(state: DineInState, { tableId, orderId }: DineInWrite, running: PosOrder): DineInState {
  const id = entityId(running);
  const moved = noteCopy(renameOrder(state, orderId, id), running);
  const row = rowOf(moved, tableId);
  if (row.orderId !== id) return moved;
  const sentItems = mergeDineInCartLines(linesOfOrder(running), waitingLines(moved, id));
  return withRow(moved, tableId, { ...row, ticketNames: ticketNamesOf(running), sentItems });
}

/** The server has the lines. With the last ones its order says what the table shows. */
function confirmLines(
  state: DineInState,
  { key, tableId }: DineInWrite,
  orderId: string,
  order: PosOrder | null | undefined,
): DineInState {
  const left = without(state, key);
  if (!order) return left;
  const row = left.tableOrders[tableId];
  const isWaiting = writesOf(left, orderId).length > 0;
  const noted = noteCopy(left, order);
  if (row?.orderId !== orderId || isWaiting || isOldCopy(left, order)) return noted;
  return withRow(noted, tableId, {
    ...row,
    ticketNames: ticketNamesOf(order),
    sentItems: linesOfOrder(order),
  });
}

/** What the order still waits for, as its table shows it. */
function waitingLines(state: DineInState, orderId: string): CartLine[] {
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
  // The server's lists may go on naming an order that has ended there.
  const released = isNew ? others : state.releasedOrders;
  const { [from]: typed, ...typedInfo } = state.typedInfo;
  return {
    ...state,
    writes: state.writes.map(rename),
    tableOrders: Object.fromEntries(
      Object.entries(state.tableOrders).map(([tableId, row]) => [tableId, rename(row)]),
    ),
    releasedOrders: releasedAt === undefined ? state.releasedOrders : { ...released, [to]: releasedAt },
    // After an order that has ended, others may sit there.
    typedInfo: typed && isNew ? { ...typedInfo, [to]: typed } : state.typedInfo,
  };
}

const without = (state: DineInState, key: string): DineInState => ({
  ...state,
  writes: state.writes.filter((write) => write.key !== key),
});

const withoutWrites = (state: DineInState, gone: readonly DineInWrite[]): DineInState => ({
  ...state,
  writes: state.writes.filter((write) => !gone.includes(write)),
});
