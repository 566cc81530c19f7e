import type { PosOrder } from '@/domain/orders/types';
import type { TileFacts } from '@/domain/tables/tableRows';
import { hasTile, resolveTableRowId, type TableDisplayStatus } from '@/domain/tables/tableStatus';
import type { TableRow } from '@/domain/tables/types';
import { textOf } from '@/utils/serverValues';

/* Filters, sorts and groups the tables. */

export const SEAT_FILTERS = ['all', 2, 4, 6] as const;
export type SeatFilter = (typeof SEAT_FILTERS)[number];

/** A floor or a room. */
export interface Section {
  title: string;
  rows: TableRow[];
}

/** The number at the start of a table's name. Names without a number come last. */
export function parseTableSortKey(value: unknown): number {
  const number = Number.parseInt(String(value ?? '').replace(/^t\s*/i, ''), 10);
  return Number.isNaN(number) ? Number.MAX_SAFE_INTEGER : number;
}

/** Kept, because `localeCompare` would look up the language at each comparison. */
const byLetters = new Intl.Collator(undefined, { numeric: true });

export function sortTables(rows: readonly TableRow[]): TableRow[] {
  const keyed = rows.map((row) => ({
    row,
    key: parseTableSortKey(row.tableNumber),
    text: String(row.tableNumber ?? ''),
  }));
  return keyed.sort((a, b) => a.key - b.key || byLetters.compare(a.text, b.text)).map(({ row }) => row);
}

function hasSeats({ capacity }: TableRow, seats: SeatFilter): boolean {
  const count = Number(capacity);
  return seats === 'all' || (seats === 6 ? count >= 6 : count === seats);
}

export function sectionsOf(rows: readonly TableRow[], seats: SeatFilter, defaultTitle: string): Section[] {
  // In this order: floors named by numbers come first, sorted, and the others follow in the server's order. That is
  // how objects keep their keys.
  const sections: Record<string, TableRow[]> = Object.create(null);
  for (const row of rows) {
    if (!hasTile(row) || !hasSeats(row, seats)) continue;
    const title = textOf(row.section) || defaultTitle;
    sections[title] ??= [];
    sections[title].push(row);
  }
  return Object.entries(sections).map(([title, found]) => ({ title, rows: sortTables(found) }));
}

export interface Tile {
  table: TableRow;
  display: TableDisplayStatus;
  /** For shared tables: the open orders of their guests, newest first. */
  openOrders: readonly PosOrder[];
  selected: boolean;
  /** Its ticket is being printed again. */
  reprintBusy: boolean;
}

/** A row of the list: a heading, or several tiles side by side. */
export type FloorItem = { id: string; title: string; summary: string } | { id: string; tiles: Tile[] };

interface Layout extends TileFacts {
  columns: number;
  selectedId: string;
  reprintBusyId: string;
  summarize(rows: readonly TableRow[]): string;
}

const NONE: readonly PosOrder[] = [];

export function layOut(sections: readonly Section[], layout: Layout): FloorItem[] {
  const { columns, statuses, openGuestOrders, selectedId, reprintBusyId, summarize } = layout;
  const tileOf = (table: TableRow): Tile => {
    const id = resolveTableRowId(table);
    return {
      table,
      display: statuses.get(id) ?? 'available',
      openOrders: openGuestOrders.get(id) ?? NONE,
      selected: id !== '' && id === selectedId,
      reprintBusy: id !== '' && id === reprintBusyId,
    };
  };
  return sections.flatMap(({ title, rows }) => {
    const items: FloorItem[] = [{ id: `section:${title}`, title, summary: summarize(rows) }];
    for (let first = 0; first < rows.length; first += columns) {
      items.push({ id: `${title}:${first}`, tiles: rows.slice(first, first + columns).map(tileOf) });
    }
    return items;
  });
}
