import { orderAPI } from '@/domain/orders/api';
import { listGuestQrPendingInQueryCache } from '@/domain/orders/cachedOrderCounts';
import { readOrderList } from '@/domain/orders/replies';
import { isPaidAndWaiting } from '@/domain/orders/rules/acceptance';
import { tableIdFromOrderRow } from '@/domain/orders/rules/channels';
import {
  pickAddOnPendingFlag,
  pickCustomerTableQrFlag,
  pickOnlineOrderFlag,
  statusOf,
} from '@/domain/orders/rules/fields';
import { sortOrders } from '@/domain/orders/rules/search';
import type { PosOrder } from '@/domain/orders/types';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { refetchLists } from '@/server/cache/refetchLists';
import { cachedTable, patchTable, TABLES } from './cachedTables';
import { followTable } from './dineIn/dineInFollow';
import { isRunningOrder } from './dineIn/dineInRows';
import { resolveTableRowId } from './tableStatus';
import type { TableRow } from './types';

/*
 * In a large house the list of tables is half a megabyte. Where something has happened at one table only its open orders are
 * asked for, and its row is worked out from them.
 */

const GATHER_MS = 250;
/** When more tables than this have changed, the whole list is the smaller answer. */
const MOST_AT_ONCE = 20;

let changed = new Set<string>();

/** Something has happened at the table: reads what runs there now. Several calls in a moment become one reading. */
export function refreshTable(tableId: string): void {
  if (changed.size === 0) setTimeout(readChanged, GATHER_MS);
  changed.add(tableId);
}

function readChanged(): void {
  const tableIds = [...changed];
  changed = new Set();
  const cache = getQueryClient()?.getQueryCache();
  const isShown = !!cache?.find({ queryKey: TABLES, exact: true })?.isActive();
  if (!isShown || tableIds.length > MOST_AT_ONCE || tableIds.some(isPaidAhead)) {
    refetchLists('tables');
    return;
  }
  refetchLists(...tableIds.map((tableId) => ['tables', 'qr-orders', tableId]));
  Promise.all(tableIds.map(readOpenOrders)).catch(() => refetchLists('tables'));
}

/**
 * Whether a guest has paid before anybody accepted the order. The server doesn't count it among the open ones, but the table
 * has to show it, so the whole list is read.
 */
function isPaidAhead(tableId: string): boolean {
  return (
    isPaidAndWaiting(cachedTable(tableId)?.pendingCustomerQrOrder) ||
    listGuestQrPendingInQueryCache(getQueryClient()).some(
      (order) => isPaidAndWaiting(order) && tableIdFromOrderRow(order) === tableId,
    )
  );
}

async function readOpenOrders(tableId: string): Promise<void> {
  const question = nextQuestion();
  const { data } = await orderAPI.getOrdersByTable(tableId, { scope: 'open' });
  if ((answers.get(tableId)?.question ?? 0) > question) return;
  // Some servers tell of ended orders too.
  const running = runningAt(sortOrders(readOrderList(data).filter(isRunningOrder)));
  answers.set(tableId, { question, running });
  patchTable(tableId, (row) => ({ ...row, ...running }));
  void followTable({ _id: tableId, ...running });
}

type Running = Pick<TableRow, 'currentOrder' | 'pendingCustomerQrOrder' | 'activeOrderCount'>;

/** The row's members as the server works them out. `orders`: the open ones, newest first. */
const runningAt = (orders: readonly PosOrder[]): Running => ({
  currentOrder: orders.find((order) => !awaitsAcceptance(order)) ?? null,
  pendingCustomerQrOrder: orders.find((order) => awaitsAcceptance(order) || awaitsAddition(order)) ?? null,
  activeOrderCount: orders.length,
});

const awaitsAcceptance = (order: PosOrder) =>
  statusOf(order) === 'pending' && !!(pickCustomerTableQrFlag(order) || pickOnlineOrderFlag(order));
const awaitsAddition = (order: PosOrder) => !!(pickCustomerTableQrFlag(order) && pickAddOnPendingFlag(order));

// ----------------------------------------------------------------------------------------------------- slow answers

/**
 * Answers can overtake each other: a slow list would bring back an order that was paid meanwhile. So of two answers about a
 * table, the one to the later request counts, whether it was about this table or about all of them. `running`: what an
 * answer about this table alone has brought.
 */
const answers = new Map<string, { question: number; running?: Running }>();
let lastQuestion = 0;

export function nextQuestion(): number {
  lastQuestion += 1;
  return lastQuestion;
}

/**
 * For a change that shows before the server has it: the answers to earlier requests would undo it on the screen, so they are
 * ignored.
 */
export const dropAnswersOnTheirWay = (tableId: string) => answers.set(tableId, { question: nextQuestion() });

/** A row of the whole list, with what the answer to a later request has brought about its table. */
export function withLaterAnswer(row: TableRow, question: number): TableRow {
  const tableId = resolveTableRowId(row);
  const known = answers.get(tableId);
  if (known && known.question > question) return { ...row, ...known.running };
  answers.set(tableId, { question });
  return row;
}
