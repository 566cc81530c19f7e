/*
 * Joins a record's code and the detail that belongs to its type into one line, such as "VEG ·
 * Default 0% GST", or gives an empty text when neither is set.
 */
import type { InventoryMasterRecord } from '@/domain/inventory/masters/readRecords';

export function masterMeta(type: string, record: InventoryMasterRecord): string {
  const { code, taxPercent, days, unitType, defaultGstPct } = record;
  // A plain truth test would drop 0, and a tax group without tax must still read "GST 0%".
  const isSet = (value: unknown) => value !== undefined && value !== '';
  const pieces = [
    isSet(code) && `${code}`,
    type === 'tax-groups' && isSet(taxPercent) && `GST ${taxPercent}%`,
    type === 'purchase-terms' && isSet(days) && `${days} days`,
    type === 'units' && isSet(unitType) && `${unitType}`,
    type === 'categories' && isSet(defaultGstPct) && `Default ${defaultGstPct}% GST`,
  ];
  return pieces.filter(Boolean).join(' · ');
}
