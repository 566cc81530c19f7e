import type { PosOrder } from '@/domain/orders/types';
import { textOf } from '@/utils/serverValues';

/**
 * What a note tells and the known ones don't, line by line. Quick texts are parted by "; ": of a line that grew by one, only
 * the end is news. What stands behind news stays with it, for "Guest 2: no milk; no nuts" is about guest 2.
 */
export function newsIn(note: unknown, ...known: unknown[]): string {
  const told = known.flatMap((text) => textOf(text).split(/; |\n/).map(textOf));
  const newsInLine = (line: string) => {
    const parts = line.split('; ').map(textOf);
    const first = parts.findIndex((part) => !told.includes(part));
    return first < 0 ? '' : parts.slice(first).join('; ');
  };
  return textOf(note).split('\n').map(newsInLine).filter(Boolean).join('\n');
}

/** A note, and below it what another one has besides. */
export const withNotesOf = (note: string, other: unknown): string =>
  [note, newsIn(other, note)].filter(Boolean).join('\n');

/** What was written for the whole order; for one that is made ahead in a field of its own. It may tell of an allergy. */
export const notesOf = ({ customerNotes, fulfillmentNotes }: PosOrder): string =>
  withNotesOf(textOf(customerNotes), fulfillmentNotes);
