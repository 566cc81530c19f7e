/*
 * Supplies the record a restaurant starts with, and the slug its store link is made of. The type
 * leaves out both timestamps, so whoever stores the record has to add them. The record's own id
 * doubles as its restaurantId. storeSlug splits accents from their letters and drops the marks,
 * turns each run of other signs into one hyphen and trims the ends: "A & B Café!" becomes
 * "a-b-cafe". A name without a Latin letter or digit ends up as "store", so slugs need not be
 * unique. It is defined last but read only when newRestaurant is called.
 */
import type { Restaurant, Weekday } from './types';
import { weekdays } from './types';

/**
 * A pattern copied for each weekday. If the days shared this one object, a change made in place to
 * Sunday's hours would show on Monday too.
 */
const hours = { open: '09:00', close: '22:00', closed: false };

/** A restaurant as it is right after its registration. */
export const newRestaurant = (name: string, id: string): Omit<Restaurant, 'createdAt' | 'updatedAt'> => ({
  _id: id,
  restaurantId: id,
  name,
  ownerName: '',
  phone: '',
  email: '',
  address: '',
  businessAddress: '',
  city: '',
  area: '',
  pincode: '',
  fssaiNumber: '',
  upiId: '',
  googleReviewLink: '',
  defaultPrepTime: 15,
  logo: '',
  latitude: null,
  longitude: null,
  settings: {
    gstEnabled: true,
    gstMode: 'exclusive',
    gstInclusivePricing: false,
    defaultGstPercent: 5,
    cgstPercent: 2.5,
    sgstPercent: 2.5,
    igstPercent: 0,
    showGstBreakupOnBill: true,
    gstNumber: '',
    invoicePrefix: 'INV',
    invoiceNumberFormat: 'date_sequential',
    invoiceSequenceStart: 1,
    invoiceAutoIncrement: true,
    branchCode: '',
    kotPrefix: 'KOT',
    billMessagePreset: 'premium',
    kotQuickTexts: [],
    autoAcceptTableQrOrders: false,
    qrOrderMode: 'SINGLE_ORDER_PER_TABLE',
    allowOnlinePayment: true,
    allowOfflinePayment: true,
    rawMaterialManagement: { enabled: false, autoBlockItems: true, autoDeductOnOrderStart: true },
    dhabaMode: false,
    autopilot: { autoHideOutOfStock: false, autoShowWhenStockAdded: true },
    businessDayEnabled: false,
  },
  store: {
    slug: storeSlug(name),
    settings: {
      enableCounterPickup: true,
      requireCustomerName: true,
      pickupTokenPrefix: 'A',
      allowDineInWithoutTable: false,
      enableTakeaway: true,
      enableDineIn: true,
      autoConfirmOrders: false,
      instantKot: true,
      allowOnlinePayment: true,
      allowPayAtCounter: true,
    },
  },
  delivery: {
    acceptOnlineOrders: false,
    isOpen: true,
    temporarilyClosed: false,
    busyMode: false,
    cloudKitchen: false,
    enablePickup: true,
    enableDelivery: false,
    enableDineIn: true,
    deliveryRadiusKm: 5,
    minOrderAmount: 0,
    deliveryCharge: 0,
    freeDeliveryAbove: 0,
    preparationTimeMinutes: 30,
    maxOrdersPerHour: 0,
    serviceablePincodes: [],
    businessHours: Object.fromEntries(weekdays.map((day) => [day, { ...hours }])) as Record<
      Weekday,
      typeof hours
    >,
  },
  hasHadCook: false,
  lastBillSequence: 0,
  reviewToken: '',
  receipts: {
    cloudApiEntitled: false,
    enabled: true,
    defaultOn: false,
    requireConfirmation: true,
    deliveryMode: 'device_share',
  },
});

/** "Neelkhadi Café" → "neelkhadi-cafe". */
export const storeSlug = (name: string): string =>
  name
    .normalize('NFKD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '') || 'store';
