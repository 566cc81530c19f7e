/*
 * Lists the master records that a restaurant starts with, by type, and adds those it lacks.
 * `addDefaultMasters` walks through the lists and asks `findActiveMaster` about each name, so it
 * can run again at any time without doubling active records. A default that was made inactive
 * comes back as a new record.
 */
import { isSameText } from '../core/texts';
import type { World } from '../core/world';
import type { Master, MasterType } from './types';

type Default = Pick<Master, 'name'> & Partial<Master>;

/**
 * The central and state parts are half of the rate each, the integrated one is the whole: 12 gives
 * 6, 6 and 12.
 */
const taxGroup = (taxPercent: number): Default => ({
  name: `GST ${taxPercent}%`,
  taxPercent,
  cgstPercent: taxPercent / 2,
  sgstPercent: taxPercent / 2,
  igstPercent: taxPercent,
});

/** The codes of categories and storage places are the ones that the master library uses. */
export const defaultMasters: Record<MasterType, Default[]> = {
  categories: [
    { name: 'Vegetables', code: 'VEG', defaultGstPct: 0 },
    { name: 'Dairy', code: 'DAIRY', defaultGstPct: 5 },
    { name: 'Spices', code: 'SPP', defaultGstPct: 5 },
    { name: 'Grains', code: 'GRN', defaultGstPct: 5 },
    { name: 'Oils', code: 'OIL', defaultGstPct: 5 },
    { name: 'Meat', code: 'MEAT', defaultGstPct: 0 },
    { name: 'Beverages', code: 'BEV', defaultGstPct: 5 },
    { name: 'Packaging', code: 'PKG', defaultGstPct: 18 },
  ],
  units: [
    { name: 'Kilogram', code: 'KG', unitType: 'weight', conversionRatio: 1000, allowDecimals: true },
    { name: 'Gram', code: 'GM', unitType: 'weight', conversionRatio: 1, allowDecimals: true },
    { name: 'Litre', code: 'LTR', unitType: 'volume', conversionRatio: 1000, allowDecimals: true },
    { name: 'Millilitre', code: 'ML', unitType: 'volume', conversionRatio: 1, allowDecimals: true },
    { name: 'Piece', code: 'PCS', unitType: 'count', conversionRatio: 1, allowDecimals: false },
  ],
  'tax-groups': [0, 5, 12, 18, 28].map(taxGroup),
  'storage-locations': [
    { name: 'Main Kitchen', code: 'KITCHEN', locationType: 'kitchen' },
    { name: 'Cold Storage', code: 'COLD', locationType: 'cold_storage' },
    { name: 'Deep Freezer', code: 'FREEZER', locationType: 'freezer' },
    { name: 'Dry Store', code: 'DRY', locationType: 'dry_storage' },
  ],
  brands: [],
  'waste-reasons': ['Expired', 'Damaged', 'Kitchen waste', 'Spoilage'].map((name) => ({ name })),
  'purchase-terms': [
    { name: 'Immediate', days: 0 },
    { name: 'Net 7', days: 7 },
    { name: 'Net 15', days: 15 },
    { name: 'Net 30', days: 30 },
  ],
};

/**
 * Keeps the order in which the lists are written above, and the numbers handed to `idOf` depend on
 * it.
 */
export const masterTypes = Object.keys(defaultMasters) as MasterType[];

/**
 * Inactive records don't count, so their names are free to be used again.
 */
export const findActiveMaster = (world: World, restaurantId: string, type: MasterType, name: string) =>
  world.masters
    .all(restaurantId)
    .find((master) => master.type === type && master.isActive && isSameText(master.name, name));

/** Adds the default records that are missing. `idOf` gives them ids that are the same after every reset. */
export function addDefaultMasters(
  world: World,
  restaurantId: string,
  idOf?: (number: number) => string,
): void {
  let number = 0;
  for (const type of masterTypes) {
    for (const master of defaultMasters[type]) {
      // Counts skipped records too, so a number belongs to a place in the lists and not to what is
      // missing: Kilogram is 9, after the eight categories.
      number += 1;
      if (findActiveMaster(world, restaurantId, type, master.name)) continue;
      // The default comes first, so it can't override the restaurant, type or active state.
      // Without `idOf` no `_id` is passed at all.
      world.masters.insert({
        ...master,
        ...(idOf && { _id: idOf(number) }),
        restaurantId,
        type,
        isActive: true,
      });
    }
  }
}
