/*
 * Turns a table's row into the words and colours that staff see: its name, its shape, the look of
 * its status badge and a summary line for a section. Labels come from the translation table that
 * the caller passes in, so texts must be built again when the language changes. Statuses are
 * derived from row and orders together, not read from the row's own field.
 */
import type { PosOrder } from '@/domain/orders/types';
import { formatMsg } from '@/i18n/formatMsg';
import type { TranslationTable } from '@/i18n/translations';
import { Colors } from '@/theme';
import { deriveDisplayStatus, type TableDisplayStatus } from './tableStatus';
import type { TableRow } from './types';

/* How tables are named and described. */

/** "T" in front, unless it is there already. */
export const formatName = (text: string): string => (/^t/i.test(text) ? text : `T${text}`);

/** What staff call a table: "T4" for number 4. */
export const tableLabel = ({ tableNumber, _id }: TableRow): string =>
  formatName(String(tableNumber ?? _id?.slice(-4) ?? '').trim() || '?');

interface StatusLook {
  label: string;
  dot: string;
  badgeBg: string;
  badgeText: string;
}

/**
 * The Record type makes a new display status a compile error until it has a look here.
 */
export const buildStatusCfg = (t: TranslationTable): Record<TableDisplayStatus, StatusLook> => ({
  available: { label: t.tableBadgeAvailable, dot: '#1D9E75', badgeBg: '#E1F5EE', badgeText: '#085041' },
  qr_pending: { label: t.tableBadgeQrPending, dot: '#EA580C', badgeBg: '#FFEDD5', badgeText: '#9A3412' },
  occupied: { label: t.tableBadgeOccupied, dot: '#E24B4A', badgeBg: '#FCEBEB', badgeText: '#A32D2D' },
  reserved: { label: t.tableBadgeReserved, dot: Colors.warning, badgeBg: '#FAEEDA', badgeText: '#D97706' },
  cleaning: { label: t.tableBadgeCleaning, dot: '#999999', badgeBg: '#F5F5F5', badgeText: '#666666' },
});

export function tableShapeLabel({ shape, tableShape, capacity }: TableRow, t: TranslationTable): string {
  const text = (shape || tableShape || '').trim();
  if (!text) {
    const seats = Number(capacity);
    // Without a shape the seats decide: 8 or more is long, exactly 2 is round. Anything else is
    // square, also a missing capacity, which becomes NaN and fails both tests.
    return seats >= 8 ? t.shapeLong : seats === 2 ? t.shapeRound : t.shapeSquare;
  }
  const known: Record<string, string> = { round: t.shapeRound, square: t.shapeSquare, long: t.shapeLong };
  // A shape without a translation, such as "Oval", is shown as it was entered, only trimmed.
  return known[text.toLowerCase()] ?? text;
}

/** "5 tables · 2 avail · 1 pend · 1 busy" */
export function getSectionGroupSummary(
  rows: readonly TableRow[],
  t: TranslationTable,
  orders: readonly PosOrder[],
): string {
  const statuses = rows.map((row) => deriveDisplayStatus(row, orders));
  const count = (wanted: TableDisplayStatus) => statuses.filter((status) => status === wanted).length;
  // Reserved tables and those being cleaned appear only in the total, so the three groups can add
  // up to less.
  return formatMsg(t.tableSectionMeta, {
    total: rows.length,
    avail: count('available'),
    pend: count('qr_pending'),
    occ: count('occupied'),
  });
}
