import { isServerId } from '@/utils/ids';
import { formatTimeOnly, getCalendarDayKey, TIME_ZONE } from '@/utils/timeFormatter';
import { quantityText } from './amounts';
import { layoutDestination } from './destination';
import { type Letters, Sheet } from './sheet';
import { dishOnPaper, hasLostPicture, placeOnPaper, plain, plainName, plainNote } from './text';
import type { KotPreviewParams, Line } from './types';

const dayOf = (at: Date) => getCalendarDayKey(at, TIME_ZONE);

/** "8:05 pm"; of another day "23/6, 8:05 pm", as of a pre-order or after midnight. */
function orderTime(at: Date, printedAt: Date): string {
  const [, month, day] = dayOf(at).split('-').map(Number);
  return dayOf(at) === dayOf(printedAt) ? formatTimeOnly(at) : `${day}/${month}, ${formatTimeOnly(at)}`;
}

/** An order without a number is named by its id. That isn't printed: the token already shows its last characters. */
const isOnlyId = (order: string): boolean => order.startsWith('local:') || isServerId(order);

/** Printed where letters or pictures had to be left out: they may have named an allergy. */
const NOT_ALL = 'NOT ALL PRINTED - ASK THE TILL';

/** A ticket that a cook reads from a distance: table, notes and dishes are large. */
export function layoutKot(
  kot: KotPreviewParams,
  columns: number,
  { measure, printable }: Letters,
  printedAt: Date,
): Line[] {
  const sheet = new Sheet(columns, measure);
  const large = { bold: true, tall: true };
  const extension = kot.extensionNo && kot.extensionNo > 0 ? ` - ADD-ON ${kot.extensionNo}` : '';
  const order = plain(kot.orderNumber);
  const token = plain(kot.tokenNumber);

  sheet.centred(`KOT${extension}`, large);
  sheet.centred(plain(kot.kitchenName), { bold: true });
  sheet.rule();
  sheet.pair(placeOnPaper(kot.tableName), token && `Token ${token}`, large);
  sheet.pair(
    order && !isOnlyId(order) ? `Order ${order}` : '',
    orderTime(kot.orderedAt ? new Date(kot.orderedAt) : printedAt, printedAt),
  );
  // The label keeps a guest who calls himself "2 x Butter Chicken" from looking like a dish.
  sheet.left(plainName(kot.customerName), undefined, 'Customer ');
  sheet.left(plain(kot.dueAt), large);
  layoutDestination(sheet, kot.destination);
  sheet.rule();
  // Notice and note stand before the dishes: they may say that nothing is to be cooked.
  const notice = plain(kot.notice);
  // Two in one are easier to read from a distance on a line each.
  for (const part of notice.split('. ')) sheet.left(part, large);
  if (notice) sheet.rule();
  const tellMissing = (isMissing: boolean, texts: string[]) => {
    if (isMissing || texts.some((text) => printable(text) !== text)) sheet.left(NOT_ALL, large);
  };
  const note = plainNote(kot.customerNotes);
  const isPartLost = hasLostPicture(kot.customerNotes);
  if (isPartLost || note.length > 0) {
    sheet.left('NOTE', { bold: true });
    for (const line of note) sheet.marked(printable(line), '* ', large);
    tellMissing(isPartLost, note);
    sheet.rule();
  }
  for (const item of kot.items) {
    const name = plain(item.name);
    sheet.left(dishOnPaper(item, printable), large, `${quantityText(item.quantity).padStart(2)} x `);
    const notes = plainNote(item.notes);
    for (const line of notes) sheet.marked(printable(line), '   * ', { bold: true });
    tellMissing(!name || hasLostPicture(item.notes), [name, ...notes]);
  }
  sheet.rule();
  return sheet.lines;
}
