import { restaurantOf } from '@/server/session/authUser';
import type { AuthRestaurant, AuthUser, RestaurantSettings } from '@/server/session/user';
import { round2 } from '@/utils/money';
import { readText } from '@/utils/serverValues';

/** "exclusive": the tax comes on top of the prices. */
export type GstMode = 'inclusive' | 'exclusive' | 'no_tax';

/** What the server keeps of a restaurant's taxes, numbers and bill texts. */
export interface RestaurantBillingSettings extends RestaurantSettings {
  gstEnabled?: boolean;
  /** The older name of `gstEnabled`. */
  includeGST?: boolean;
  gstMode?: GstMode;
  gstInclusivePricing?: boolean;
  defaultGstPercent?: number;
  cgstPercent?: number;
  sgstPercent?: number;
  igstPercent?: number;
  showGstBreakupOnBill?: boolean;
  gstNumber?: string;
  invoicePrefix?: string;
  invoiceNumberFormat?: string;
  invoiceSequenceStart?: number;
  invoiceAutoIncrement?: boolean;
  branchCode?: string;
  kotPrefix?: string;
}

/** The same with every gap filled. */
export interface BillingSettings {
  gstEnabled: boolean;
  gstMode: GstMode;
  /** Decides the amount of the tax; the other rates only how it is split. */
  defaultGstPercent: number;
  cgstPercent: number;
  sgstPercent: number;
  /** Above 0: sales to another state. */
  igstPercent: number;
  showGstBreakup: boolean;
  gstNumber: string;
  invoicePrefix: string;
  invoiceNumberFormat: string;
  invoiceSequenceStart: number;
  invoiceAutoIncrement: boolean;
  branchCode: string;
  kotPrefix: string;
}

const DEFAULT_GST_PERCENT = 5;

/** 0 for anything that is no number: a rate of 0 counts as not set. */
const rateOf = (value: unknown) => Number(value) || 0;

const codeOf = (value: unknown) => readText(value).toUpperCase();

export function readBillingSettings(
  restaurant: Pick<AuthRestaurant, 'gstNumber' | 'includeGST' | 'settings'> | null | undefined,
): BillingSettings {
  const stored: RestaurantBillingSettings = restaurant?.settings ?? {};
  const gstEnabled =
    stored.gstEnabled == null
      ? restaurant?.includeGST !== false && stored.includeGST !== false
      : Boolean(stored.gstEnabled);
  const defaultGstPercent =
    rateOf(stored.defaultGstPercent) ||
    rateOf(stored.cgstPercent) + rateOf(stored.sgstPercent) ||
    rateOf(stored.igstPercent) ||
    DEFAULT_GST_PERCENT;
  const half = round2(defaultGstPercent / 2);
  return {
    gstEnabled,
    gstMode: gstEnabled
      ? stored.gstMode || (stored.gstInclusivePricing === true ? 'inclusive' : 'exclusive')
      : 'no_tax',
    defaultGstPercent,
    cgstPercent: rateOf(stored.cgstPercent) || half,
    sgstPercent: rateOf(stored.sgstPercent) || half,
    igstPercent: rateOf(stored.igstPercent),
    showGstBreakup: stored.showGstBreakupOnBill !== false,
    gstNumber: codeOf(restaurant?.gstNumber || stored.gstNumber),
    invoicePrefix: codeOf(stored.invoicePrefix || 'INV'),
    invoiceNumberFormat: stored.invoiceNumberFormat || 'date_sequential',
    invoiceSequenceStart: Math.max(1, Number(stored.invoiceSequenceStart) || 1),
    invoiceAutoIncrement: stored.invoiceAutoIncrement !== false,
    branchCode: codeOf(stored.branchCode),
    kotPrefix: codeOf(stored.kotPrefix || 'KOT'),
  };
}

export const billingSettingsFromUser = (user: AuthUser | null | undefined): BillingSettings =>
  readBillingSettings(restaurantOf(user));

/** Every user may switch the tax of one order on or off. */
export const canToggleCheckoutGst = (_role: string | null | undefined): boolean => true;
