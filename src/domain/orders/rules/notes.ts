import type { PosOrder } from '@/domain/orders/types';
import { textOf } from '@/utils/serverValues';

/**
 * The note, and below it what another one has besides. What `known` has was left out on purpose. Quick texts are parted by
 * "; ": a note that grew by one isn't told twice.
 */
export function withNotesOf(note: string, other: unknown, known?: unknown): string {
  const present = [note, known].flatMap((text) => textOf(text).split(/; |\n/));
  const newsIn = (line: string) => line.split('; ').filter((part) => !present.includes(part));
  const news = textOf(other).split('\n').map(newsIn);
  return [note, ...news.map((parts) => parts.join('; '))].filter(Boolean).join('\n');
}

/** What was written for the whole order; for one that is made ahead in a field of its own. It may tell of an allergy. */
export const notesOf = ({ customerNotes, fulfillmentNotes }: PosOrder): string =>
  withNotesOf(textOf(customerNotes), fulfillmentNotes);
