import {
  type BillingSettings,
  type GstMode,
  type RestaurantBillingSettings,
  readBillingSettings,
} from '@/domain/billing/billingSettings';
import { previewInvoiceNumber } from '@/domain/billing/invoiceNumber';
import type { AuthRestaurant } from '@/server/session/user';
import { round2 } from '@/utils/money';
import { textOf } from '@/utils/serverValues';

type Kept = Pick<BillingSettings, 'gstEnabled' | 'gstMode' | 'showGstBreakup' | 'invoiceNumberFormat'>;

/** Taxes and numbers as they are typed. */
export interface TaxForm extends Kept {
  defaultGstPercent: string;
  invoicePrefix: string;
  invoiceSequenceStart: string;
  branchCode: string;
  kotPrefix: string;
}

export function taxFormOf(restaurant: AuthRestaurant): TaxForm {
  const settings = readBillingSettings(restaurant);
  return {
    gstEnabled: settings.gstEnabled,
    gstMode: settings.gstMode,
    defaultGstPercent: String(settings.defaultGstPercent),
    showGstBreakup: settings.showGstBreakup,
    invoicePrefix: settings.invoicePrefix,
    invoiceNumberFormat: settings.invoiceNumberFormat,
    invoiceSequenceStart: String(settings.invoiceSequenceStart),
    branchCode: settings.branchCode,
    kotPrefix: settings.kotPrefix,
  };
}

/** A comma stands for the point on some keyboards. */
const numberOf = (text: string) => Number(text.trim().replace(',', '.'));

/** A typed 0 isn't: bills and books take a rate of 0 for none, and charge the usual one. */
export const isGstPercentAllowed = (text: string): boolean =>
  text.trim() === '' || (numberOf(text) > 0 && numberOf(text) <= 100);

export const isNoGstTyped = (text: string): boolean => text.trim() !== '' && numberOf(text) === 0;

export function typedTaxSettings(form: TaxForm) {
  const code = (text: string, fallback = '') => text.trim().toUpperCase() || fallback;
  return {
    ...form,
    defaultGstPercent: numberOf(form.defaultGstPercent) || 5,
    invoicePrefix: code(form.invoicePrefix, 'INV'),
    invoiceSequenceStart: Math.max(1, Math.floor(numberOf(form.invoiceSequenceStart)) || 1),
    branchCode: code(form.branchCode),
    kotPrefix: code(form.kotPrefix, 'KOT'),
  };
}

/**
 * The settings to send for these members of the form, with those that follow from them. Bills fall back on a usual rate where
 * `restaurant` has none, the server's books don't: while tax is charged, they get the rate that the form shows.
 */
export function taxChange(
  form: TaxForm,
  changed: Partial<TaxForm>,
  restaurant: AuthRestaurant,
): RestaurantBillingSettings {
  const typed = typedTaxSettings(form);
  const stored: RestaurantBillingSettings = restaurant.settings ?? {};
  const isRateMissing = typed.gstEnabled && Number(stored.defaultGstPercent) !== typed.defaultGstPercent;
  const half = round2(typed.defaultGstPercent / 2);
  const settings: { [Name in keyof TaxForm]: RestaurantBillingSettings } = {
    gstEnabled: { gstEnabled: typed.gstEnabled },
    gstMode: { gstMode: typed.gstMode, gstInclusivePricing: typed.gstMode === 'inclusive' },
    defaultGstPercent: {
      defaultGstPercent: typed.defaultGstPercent,
      cgstPercent: half,
      sgstPercent: half,
    },
    showGstBreakup: { showGstBreakupOnBill: typed.showGstBreakup },
    invoicePrefix: { invoicePrefix: typed.invoicePrefix },
    invoiceNumberFormat: { invoiceNumberFormat: typed.invoiceNumberFormat },
    invoiceSequenceStart: { invoiceSequenceStart: typed.invoiceSequenceStart },
    branchCode: { branchCode: typed.branchCode },
    kotPrefix: { kotPrefix: typed.kotPrefix },
  };
  const names = new Set(Object.keys(changed) as (keyof TaxForm)[]);
  if (isRateMissing) names.add('defaultGstPercent');
  if (changed.gstEnabled) names.add('defaultGstPercent').add('gstMode');
  return Object.assign({}, ...[...names].map((name) => settings[name]));
}

/** How tax is charged once it is switched on again: without a way of its own, bills would go out without tax. */
export function gstModeWhenOn(restaurant: AuthRestaurant): GstMode {
  const stored: RestaurantBillingSettings = restaurant.settings ?? {};
  if (stored.gstMode && stored.gstMode !== 'no_tax') return stored.gstMode;
  return 'exclusive';
}

/** The number that the next bill gets once the form is saved. */
export function nextInvoiceNumber(form: TaxForm, restaurant: AuthRestaurant): string {
  const typed = typedTaxSettings(form);
  const next = Number(/\d+$/.exec(textOf(restaurant.settings?.nextBillNumber))?.[0] ?? 0);
  // Numbering goes on from the bills that are written, unless the starting number is higher.
  const isStart = next === readBillingSettings(restaurant).invoiceSequenceStart;
  return previewInvoiceNumber({
    ...typed,
    invoiceSequenceStart: isStart ? typed.invoiceSequenceStart : Math.max(typed.invoiceSequenceStart, next),
  });
}
