import type { PosOrder } from '@/domain/orders/types';
import { textOf } from '@/utils/serverValues';

/** What was written for the whole order; for one that is made ahead in a field of its own. It may tell of an allergy. */
export const notesOf = ({ customerNotes, fulfillmentNotes }: PosOrder): string =>
  [...new Set([customerNotes, fulfillmentNotes].map(textOf))].filter(Boolean).join('\n');
