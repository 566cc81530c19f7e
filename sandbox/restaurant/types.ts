import type { Static } from '@sinclair/typebox';
import type { KitchenStation } from '../accounts/types';
import type { StoredRecord } from '../core/store';
import type { StoreChange } from './onlineOrdering';

type InvoiceNumberFormat = 'sequential' | 'date_sequential' | 'branch_sequential' | 'fy_sequential';

export interface RestaurantSettings {
  gstEnabled: boolean;
  gstMode: 'inclusive' | 'exclusive' | 'no_tax';
  gstInclusivePricing: boolean;
  defaultGstPercent: number;
  cgstPercent: number;
  sgstPercent: number;
  igstPercent: number;
  showGstBreakupOnBill: boolean;
  gstNumber: string;

  invoicePrefix: string;
  invoiceNumberFormat: InvoiceNumberFormat;
  invoiceSequenceStart: number;
  invoiceAutoIncrement: boolean;
  branchCode: string;
  kotPrefix: string;

  billMessagePreset: string;
  kotQuickTexts: string[];

  autoAcceptTableQrOrders: boolean;
  qrOrderMode: 'SINGLE_ORDER_PER_TABLE' | 'SHARED_SEATING';
  allowOnlinePayment: boolean;
  allowOfflinePayment: boolean;

  rawMaterialManagement: { enabled: boolean; autoBlockItems: boolean; autoDeductOnOrderStart: boolean };
  dhabaMode: boolean;
  autopilot: { autoHideOutOfStock: boolean; autoShowWhenStockAdded: boolean };

  businessDayEnabled: boolean;
}

/** The public ordering page that guests reach through a link or a QR code. */
type StoreSettings = Required<Static<typeof StoreChange>>;

export interface OpeningHours {
  open: string;
  close: string;
  closed: boolean;
}

export const weekdays = [
  'monday',
  'tuesday',
  'wednesday',
  'thursday',
  'friday',
  'saturday',
  'sunday',
] as const;
export type Weekday = (typeof weekdays)[number];

export interface DeliverySettings {
  acceptOnlineOrders: boolean;
  isOpen: boolean;
  temporarilyClosed: boolean;
  busyMode: boolean;
  cloudKitchen: boolean;
  enablePickup: boolean;
  enableDelivery: boolean;
  enableDineIn: boolean;
  deliveryRadiusKm: number;
  minOrderAmount: number;
  deliveryCharge: number;
  freeDeliveryAbove: number;
  preparationTimeMinutes: number;
  maxOrdersPerHour: number;
  serviceablePincodes: string[];
  businessHours: Record<Weekday, OpeningHours>;
}

/** A restaurant as it is stored: `_id` and `restaurantId` are the same. `restaurantView` makes what clients see. */
export interface Restaurant extends StoredRecord {
  name: string;
  ownerName: string;
  phone: string;
  email: string;
  address: string;
  /** The address that guests see and bills carry. */
  businessAddress: string;
  city: string;
  area: string;
  pincode: string;
  fssaiNumber: string;
  upiId: string;
  googleReviewLink: string;
  defaultPrepTime: number;
  logo: string;
  latitude: number | null;
  longitude: number | null;
  settings: RestaurantSettings;
  store: { slug: string; settings: StoreSettings };
  delivery: DeliverySettings;
  /** Whether a cook's account was ever made. What was ordered before that is on no board. */
  hasHadCook: boolean;
  /** The sequence number of the last bill; 0 before the first one. */
  lastBillSequence: number;
  /** The kind of business for which the master library was installed. */
  libraryPreset?: string;
  /** Of the review code that stands on the counter. */
  reviewToken: string;
  receipts: {
    cloudApiEntitled: boolean;
    enabled: boolean;
    defaultOn: boolean;
    requireConfirmation: boolean;
    deliveryMode: 'device_share' | 'cloud_api';
  };
}

export interface Kitchen extends StoredRecord {
  name: string;
  station: KitchenStation;
}

export interface KitchenPrinter extends StoredRecord {
  kitchenId: string;
  /** "AA:BB:…" or "tcp://host:port". */
  printerMac: string;
  printerName: string;
  printerType: 'bluetooth' | 'network';
  copies: number;
  paperWidth: 58 | 80;
  isDefault: boolean;
  isBackup: boolean;
}
