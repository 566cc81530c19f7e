/*
 * Writes the texts of a movement in the stock history: quantity, ingredient, source and time. The
 * source is mostly found in the free text of `reason`, so `txnSourceLabel` tries patterns from the
 * most telling to the least, and falls back to the shortened reason or a fixed label. The sign of
 * `change` is written here, and `exactStockDisplay` gets the amount without it.
 */
import { serverNow } from '@/server/session/serverClock';
import { formatAbsolute, formatRelative, formatTimeOnly } from '@/utils/timeFormatter';
import { exactStockDisplay } from './quantities';
import type { StockTransaction } from './readMovement';

/** "−0.15 KG", "+1.5 L". */
export const txnQtyWithUnit = ({ change, unit }: StockTransaction): string =>
  `${change < 0 ? '−' : '+'}${exactStockDisplay(Math.abs(change), unit)}`;

export const txnMaterialTitle = ({ materialName }: StockTransaction, fallback = ''): string =>
  materialName || fallback.trim() || 'Ingredient';

/**
 * Up to 36 characters stay whole; a text of 42 becomes its first 34 and "…".
 */
const shortened = (text: string) => (text.length > 36 ? `${text.slice(0, 34)}…` : text);

/** An order's number. Of a long id staff know the end. */
function orderToken(reference: string): string {
  const text = reference.trim();
  // "ORD-20270101-00ab" has 17 characters and becomes "1-00AB"; "42" stays as it is.
  const isLong = text.length > 10 || (text.startsWith('ORD') && text.length > 8);
  return (isLong ? text.slice(-6).toUpperCase() : text) || '—';
}

export function txnSourceLabel({ kind, reason, orderNumber }: StockTransaction): string {
  switch (kind) {
    case 'WASTAGE':
      return reason || 'Wastage recorded';
    case 'PURCHASE': {
      // `\w+` ends at the first other character: "By invoice # 4711-B" gives "4711".
      const [, invoice] = reason.match(/invoice\s*#?\s*(\w+)/i) ?? [];
      if (invoice) return `Invoice #${invoice}`;
      // Must be asked before the next pattern, which would also match an entry that mentions a PO.
      if (/purchase\s*entry/i.test(reason)) return 'Purchase Entry';
      if (/receive|po|purchase\s*order/i.test(reason)) return 'Goods Received';
      return shortened(reason) || 'Purchase Entry';
    }
    case 'ADJUSTMENT': {
      const [, label] = ADJUSTMENTS.find(([words]) => reason.toLowerCase().includes(words)) ?? [];
      return label ?? (shortened(reason) || 'Stock adjustment');
    }
    case 'DEDUCTION': {
      // `orderNumber` steps in when the reason doesn't have the form "Order …".
      const [, order = orderNumber] = reason.match(/^order\s+(.+)$/i) ?? [];
      return order ? `Order #${orderToken(order)}` : shortened(reason) || 'Kitchen deduction';
    }
  }
}

/**
 * The words must be in lower case, because the reason is lowered before the comparison. The first
 * match wins.
 */
const ADJUSTMENTS = [
  ['stock added', 'Manual stock added'],
  ['stock reduced', 'Manual stock reduced'],
  ['stock updated via edit', 'Stock edited'],
  ['initial stock', 'Opening stock'],
] as const;

const DAY_MS = 86_400_000;

export function formatHistoryTime(at: Date | null, now = serverNow()): string {
  if (!at) return '';
  // Under 24 hours the time alone is shown, also for a time slightly ahead of `now`.
  const ageMs = now - at.getTime();
  if (ageMs < DAY_MS) return formatTimeOnly(at);
  // `formatRelative` says "Yesterday" up to 48 hours back, also below the heading of the day before.
  const isRelative = ageMs >= 2 * DAY_MS && ageMs < 7 * DAY_MS;
  return isRelative ? formatRelative(at, { now }) : formatAbsolute(at, { now });
}
