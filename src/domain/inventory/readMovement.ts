/*
 * Turns a stock movement from the server into one form with a signed `change`. `txnTypeKey`
 * reduces the server's type to four kinds; the kind, the quantity and the stock before and after
 * then decide the sign. Day and time come from the same parsed timestamp, so grouping and texts
 * agree.
 */
import { entityId } from '@/utils/ids';
import { formatDecimal, isRecord, membersOf, textOf } from '@/utils/serverValues';
import { getCalendarDayKey, parseTimestamp } from '@/utils/timeFormatter';

export type MovementKind = 'DEDUCTION' | 'PURCHASE' | 'WASTAGE' | 'ADJUSTMENT';

/** A change of one ingredient's stock. */
export interface StockTransaction {
  _id: string;
  kind: MovementKind;
  /** Negative: taken out. */
  change: number;
  reason: string;
  /** '' where the record doesn't name it. */
  materialName: string;
  unit: string;
  /**
   * From the record's order; the label uses it when the reason names none.
   */
  orderNumber: string;
  actor: string;
  at: Date | null;
  /** "2027-03-05" in India; '' where the time can't be read. */
  day: string;
}

/** Servers of different versions name the kinds of movement differently. */
export function txnTypeKey(type: string): MovementKind {
  const text = type.toLowerCase();
  // Wastage is asked first, so a type that names both wastage and deduction counts as wastage.
  // Unknown types end as adjustments.
  if (text.includes('wastage')) return 'WASTAGE';
  if (text.includes('deduct')) return 'DEDUCTION';
  return /purchase|receive/.test(text) ? 'PURCHASE' : 'ADJUSTMENT';
}

export function readMovement(sent: unknown): StockTransaction {
  const record = membersOf(sent);
  const { previousStock, newStock } = record;
  const kind = txnTypeKey(textOf(record.type));
  const quantity = formatDecimal(record.quantity);
  // Tells the direction of an adjustment sent without a sign: 10 before and 8 after means out.
  // Both values must be there.
  const hasFallen =
    previousStock != null && newStock != null && formatDecimal(newStock) < formatDecimal(previousStock);
  // One sign of going out is enough. `change` then takes the negative absolute value, so −2 and 2
  // both become −2.
  const isOut = quantity < 0 || kind === 'DEDUCTION' || kind === 'WASTAGE' || hasFallen;
  // Some records carry the material as `ingredient` instead.
  const material = membersOf(isRecord(record.rawMaterial) ? record.rawMaterial : record.ingredient);
  const at = parseTimestamp(record.createdAt as string | number | undefined);
  return {
    _id: entityId(record),
    kind,
    change: isOut ? -Math.abs(quantity) : quantity,
    reason: textOf(record.reason),
    materialName: textOf(material.name_en) || textOf(material.name),
    unit: textOf(material.unit),
    orderNumber: textOf(membersOf(record.order).orderNumber),
    actor: textOf(membersOf(record.changedBy).name),
    at,
    day: at ? getCalendarDayKey(at, 'Asia/Kolkata') : '',
  };
}
