import type { PosOrder } from '@/domain/orders/types';
import { textOf } from '@/utils/serverValues';

/** "Guest 2:" and the line below it are one: apart, the second would be known if another guest has said the same. */
const linesOf = (note: unknown): string[] =>
  textOf(note)
    .replace(/:\s*\n/g, ': ')
    .split('\n');

/**
 * What a note tells and the known ones don't, line by line. Quick texts are parted by "; ": of a line that grew by one, only
 * the end is news. What stands behind news stays with it, for "Guest 2: no milk; no nuts" is about guest 2.
 */
export function newsIn(note: unknown, ...known: unknown[]): string {
  const told = known.flatMap(linesOf).flatMap((line) => line.split('; ').map(textOf));
  const newsInLine = (line: string) => {
    const parts = line.split('; ').map(textOf);
    const first = parts.findIndex((part) => !told.includes(part));
    return first < 0 ? '' : parts.slice(first).join('; ');
  };
  return linesOf(note).map(newsInLine).filter(Boolean).join('\n');
}

/** A note, and below it what another one has besides. */
export const withNotesOf = (note: string, other: unknown): string =>
  [note, newsIn(other, note)].filter(Boolean).join('\n');

/** What was written for the whole order; for one that is made ahead in a field of its own. It may tell of an allergy. */
export const notesOf = ({ customerNotes, fulfillmentNotes }: PosOrder): string =>
  withNotesOf(textOf(customerNotes), fulfillmentNotes);
