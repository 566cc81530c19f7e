import { type Static, Type } from '@sinclair/typebox';
import { isAdmin, isManager, isOwner } from '../accounts/rights';
import type { User } from '../accounts/types';
import { merge } from '../core/merge';
import { OneOf } from '../core/schemas';
import type { RestaurantSettings } from './types';

const Percent = Type.Number({ minimum: 0, maximum: 100 });

const taxes = {
  gstEnabled: Type.Boolean(),
  gstMode: OneOf('inclusive', 'exclusive', 'no_tax'),
  gstInclusivePricing: Type.Boolean(),
  defaultGstPercent: Percent,
  cgstPercent: Percent,
  sgstPercent: Percent,
  igstPercent: Percent,
  showGstBreakupOnBill: Type.Boolean(),
  gstNumber: Type.String({ maxLength: 20 }),
};

const numbers = {
  invoicePrefix: Type.String({ maxLength: 20 }),
  invoiceNumberFormat: OneOf('sequential', 'date_sequential', 'branch_sequential', 'fy_sequential'),
  invoiceSequenceStart: Type.Integer({ minimum: 0 }),
  invoiceAutoIncrement: Type.Boolean(),
  branchCode: Type.String({ maxLength: 20 }),
  kotPrefix: Type.String({ maxLength: 20 }),
};

const texts = {
  billMessagePreset: OneOf(
    'premium',
    'namaste',
    'welcome_guest',
    'atithi_devo_bhava',
    'cafe_branded',
    'hindi_english',
    'none',
  ),
  kotQuickTexts: Type.Array(Type.String({ maxLength: 80 }), { maxItems: 12 }),
};

const guests = {
  autoAcceptTableQrOrders: Type.Boolean(),
  qrOrderMode: OneOf('SINGLE_ORDER_PER_TABLE', 'SHARED_SEATING'),
};

const trade = {
  allowOnlinePayment: Type.Boolean(),
  allowOfflinePayment: Type.Boolean(),
  rawMaterialManagement: Type.Partial(
    Type.Object({
      enabled: Type.Boolean(),
      autoBlockItems: Type.Boolean(),
      autoDeductOnOrderStart: Type.Boolean(),
    }),
  ),
  dhabaMode: Type.Boolean(),
  autopilot: Type.Partial(
    Type.Object({ autoHideOutOfStock: Type.Boolean(), autoShowWhenStockAdded: Type.Boolean() }),
  ),
};

/** What may be sent of the settings; the rest, such as the next bill number, is the server's own. */
export const SettingsChange = Type.Partial(
  Type.Object({
    ...taxes,
    ...numbers,
    ...texts,
    ...guests,
    ...trade,
    /** The older name of `gstEnabled`. */
    includeGST: Type.Boolean(),
  }),
);

/** The settings after a change. Objects in them are merged too, lists are replaced. */
export function changeSettings(
  settings: RestaurantSettings,
  { includeGST, ...change }: Static<typeof SettingsChange>,
): RestaurantSettings {
  const changed = merge(settings, {
    ...(includeGST === undefined ? {} : { gstEnabled: includeGST }),
    ...change,
  });
  return { ...changed, gstNumber: changed.gstNumber.trim().toUpperCase() };
}

function mayChange(user: User, key: string): boolean {
  if (key in guests) return isAdmin(user);
  return key in trade ? isOwner(user) : isManager(user);
}

/**
 * Whether the user may make this change. Some screens send all settings back: a member that stays as it is needs no
 * right.
 */
export const mayChangeSettings = (
  user: User,
  before: RestaurantSettings,
  after: RestaurantSettings,
): boolean =>
  (Object.keys(after) as (keyof RestaurantSettings)[]).every(
    (key) => JSON.stringify(before[key]) === JSON.stringify(after[key]) || mayChange(user, key),
  );
