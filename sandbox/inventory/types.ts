/*
 * Shapes of the stored inventory records. The values of MasterType also serve as path segments and
 * as keys of the field table in the master routes, so a new type needs an entry there.
 */
import type { StoredRecord } from '../core/store';

export type MasterType =
  'categories' | 'units' | 'tax-groups' | 'storage-locations' | 'brands' | 'waste-reasons' | 'purchase-terms';

/** A record of the inventory's lists of choices; which fields it has depends on its type. */
export interface Master extends StoredRecord {
  type: MasterType;
  name: string;
  isActive: boolean;
  code?: string;
  description?: string;
  defaultGstPct?: number;
  defaultReorderLevel?: number;
  unitType?: 'weight' | 'volume' | 'count';
  conversionRatio?: number;
  allowDecimals?: boolean;
  taxPercent?: number;
  cgstPercent?: number;
  sgstPercent?: number;
  igstPercent?: number;
  locationType?: string;
  days?: number;
}

export interface LibraryItem extends StoredRecord {
  libraryKey: string;
  name: string;
  categoryCode: string;
  categoryName: string;
  unitCode: 'KG' | 'GM' | 'LTR' | 'ML' | 'PCS';
  gstPct: number;
  storageCode: string;
  hsnCode: string;
  /**
   * Counted in unitCode: 2 with KG becomes 2000 for a material kept in grams.
   */
  reorderLevel: number;
}

export interface HsnCode extends StoredRecord {
  hsnCode: string;
  name: string;
  gstPercent: number;
  description: string;
}
