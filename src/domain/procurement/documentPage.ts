/*
 * Builds a complete HTML page for a purchase paper out of plain texts. `documentHtml` lays out the
 * head, the cards, the table of lines and, where they are given, the sums, and small functions
 * return the HTML of each part. Callers format amounts and dates beforehand but must not escape
 * them: that happens here, as each text enters the markup, and a text escaped twice would show its
 * entities. The styles are embedded in the page itself.
 */
import { escapeHtml } from '@/utils/escapeHtml';
import { formatDate } from '@/utils/timeFormatter';
import { dateNow } from './dates';

/* How the papers of purchases look. All texts are escaped here. */

const STYLE = `
* { box-sizing: border-box; }
body { margin: 0; padding: 24px; font: 12px/1.45 system-ui, -apple-system, Roboto, Helvetica, Arial, sans-serif; color: #0f172a; }
.header { display: flex; justify-content: space-between; gap: 16px; margin-bottom: 20px; }
.brand { margin: 0 0 4px; font-size: 18px; font-weight: 800; color: #0284c7; }
.sub { margin: 0; color: #64748b; }
.doc-title { text-align: right; }
.doc-title h1 { margin: 0; font-size: 20px; font-weight: 800; }
.doc-title p { margin: 4px 0; color: #64748b; }
.meta-grid { display: grid; grid-template-columns: 1fr 1fr; gap: 12px; margin-bottom: 18px; }
.meta-card { padding: 12px; border: 1px solid #e2e8f0; border-radius: 10px; background: #f8fafc; overflow-wrap: anywhere; }
.meta-card h3 { margin: 0 0 8px; font-size: 11px; text-transform: uppercase; letter-spacing: 0.04em; color: #64748b; }
.meta-card p { margin: 4px 0; }
table { width: 100%; margin-top: 8px; border-collapse: collapse; }
th, td { padding: 8px 10px; border: 1px solid #e2e8f0; text-align: left; vertical-align: top; }
th { font-size: 10px; text-transform: uppercase; letter-spacing: 0.03em; color: #475569; background: #f1f5f9; }
th.num, td.num { text-align: right; white-space: nowrap; }
tr { break-inside: avoid; }
/* Without it the total is printed at the foot of every page. */
tfoot { display: table-row-group; }
tfoot td { font-weight: 700; background: #f8fafc; }
.total-row td { font-size: 14px; color: #0284c7; border-top: 2px solid #0284c7; }
.sums { width: auto; min-width: 220px; max-width: 320px; margin: 16px 0 0 auto; }
.footer { margin-top: 24px; padding-top: 12px; border-top: 1px dashed #cbd5e1; text-align: center; font-size: 10px; color: #64748b; }`;

export interface Column {
  caption: string;
  /**
   * Sets the class `num` on the heading and on the cells below it, which aligns them right and
   * keeps them on one line.
   */
  isNumber?: boolean;
}

/** A first column counts the rows. */
interface DocumentTable {
  columns: readonly Column[];
  /**
   * Each row has one text per column, in the order of `columns` and without the row number, which
   * `tableHtml` puts in front.
   */
  rows: readonly (readonly string[])[];
  /** Caption and amount below the last row. */
  total?: readonly [string, string];
}

interface MetaCard {
  caption: string;
  main: string;
  /** Empty ones are left out. */
  lines: readonly (string | undefined)[];
}

interface ProcurementDocument {
  /**
   * Goes into the head of the HTML alone; the visible heading is `caption`.
   */
  title: string;
  restaurantName: string;
  caption: string;
  reference: string;
  date: string;
  cards: readonly MetaCard[];
  table: DocumentTable;
  /** A small table at the right, below the lines. */
  sums?: readonly { caption: string; amount: string; isTotal?: boolean }[];
}

const paragraph = (text: string) => `<p>${escapeHtml(text)}</p>`;

const cell = (tag: 'th' | 'td', text: string, isNumber = false) =>
  `<${tag}${isNumber ? ' class="num"' : ''}>${escapeHtml(text)}</${tag}>`;

function tableHtml({ rows, total, ...table }: DocumentTable): string {
  // The counting column is put first here and in each row alike, so that a cell's place is also
  // the place of its column.
  const columns: Column[] = [{ caption: '#' }, ...table.columns];
  const head = columns.map(({ caption, isNumber }) => cell('th', caption, isNumber)).join('');
  const body = rows.map((row, before) => {
    const cells = [String(before + 1), ...row];
    return `<tr>${cells.map((text, place) => cell('td', text, columns[place]?.isNumber)).join('')}</tr>`;
  });
  // Stands in for the body when there are no rows: one dash across the whole width.
  const none = `<tr><td colspan="${columns.length}">—</td></tr>`;
  // The caption spans all columns but the last, which holds the amount. Five columns given by the
  // caller make six with the counter, so the caption takes 5 and the amount 1.
  const foot =
    total &&
    `<tfoot><tr class="total-row"><td colspan="${columns.length - 1}">${escapeHtml(total[0])}</td>${cell('td', total[1], true)}</tr></tfoot>`;
  // No rows join to an empty string, which is falsy, so `none` takes their place. A missing total
  // has to become an empty string too, or the word "undefined" would be printed.
  return `<table><thead><tr>${head}</tr></thead><tbody>${body.join('') || none}</tbody>${foot ?? ''}</table>`;
}

const cardHtml = ({ caption, main, lines }: MetaCard) =>
  `<div class="meta-card"><h3>${escapeHtml(caption)}</h3><p><strong>${escapeHtml(main)}</strong></p>${lines
    .filter((line) => line !== undefined && line !== '')
    .map((line) => paragraph(line!))
    .join('')}</div>`;

/**
 * These rows have no heading and no counter, which is why they don't go through `tableHtml`.
 */
const sumHtml = ({ caption, amount, isTotal }: NonNullable<ProcurementDocument['sums']>[number]) =>
  `<tr${isTotal ? ' class="total-row"' : ''}>${cell('td', caption)}${cell('td', amount, true)}</tr>`;

const MOMENT: Intl.DateTimeFormatOptions = {
  day: 'numeric',
  month: 'numeric',
  year: 'numeric',
  hour: 'numeric',
  minute: '2-digit',
};

/**
 * The footer shows the moment at which the page is built, whereas `date` is printed just as the
 * caller words it.
 */
export function documentHtml(page: ProcurementDocument): string {
  const { title, restaurantName, caption, reference, date, cards, table, sums } = page;
  return `<!DOCTYPE html>
<html>
<head><meta charset="utf-8"><title>${escapeHtml(title)}</title><style>${STYLE}</style></head>
<body>
<div class="header">
<div><p class="brand">${escapeHtml(restaurantName)}</p><p class="sub">${escapeHtml(caption)}</p></div>
<div class="doc-title"><h1>${escapeHtml(caption)}</h1>${paragraph(reference)}${paragraph(date)}</div>
</div>
<div class="meta-grid">${cards.map(cardHtml).join('')}</div>
${tableHtml(table)}
${sums ? `<table class="sums">${sums.map(sumHtml).join('')}</table>` : ''}
<div class="footer">Generated by TAVOLEX · ${escapeHtml(formatDate(dateNow(), 'en-IN', MOMENT))}</div>
</body>
</html>`;
}
