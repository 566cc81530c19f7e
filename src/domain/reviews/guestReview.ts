/*
 * Turns a review as the server sends it into the flat shape that `GuestReview` describes. Nested
 * values such as the table and the order are opened with `membersOf` first, and the title is put
 * together from both.
 */
import { entityId } from '@/utils/ids';
import { formatDecimal, membersOf, readFlag, textOf, textsIn } from '@/utils/serverValues';

/** What a guest has said. */
export interface GuestReview {
  _id: string;
  /** 1 to 5 stars; 0 without one. */
  rating: number;
  /**
   * False also when the server sent no usable flag, so it doesn't prove a bad review.
   */
  isPositive: boolean;
  /** "NEW", "OPEN" or "RESOLVED"; may be empty. */
  status: string;
  text: string;
  tags: string[];
  /** "Order #17 · Table 4" */
  title: string;
}

export type ReviewStatus = 'NEW' | 'OPEN' | 'RESOLVED';

export function readGuestReview(sent: unknown): GuestReview {
  const review = membersOf(sent);
  const table = membersOf(review.table);
  // The table's number goes before its name; with neither, the title ends after its subject.
  const tableName = textOf(table.tableNumber) || textOf(table.name);
  return {
    _id: entityId(review),
    rating: formatDecimal(review.rating),
    isPositive: readFlag(review.isPositive) === true,
    status: textOf(review.status),
    text: textOf(review.reviewText) || textOf(review.comment),
    tags: textsIn(review.tags),
    title: `${subjectOf(review)}${tableName && ` · Table ${tableName}`}`,
  };
}

/**
 * An order number wins over the source, so a review with both reads "Order #17".
 */
function subjectOf({ order, source }: Record<string, unknown>): string {
  const number = textOf(membersOf(order).orderNumber);
  if (number) return `Order #${number}`;
  return source === 'RESTAURANT_QR' ? 'Walk-in review' : 'Review';
}
