/*
 * Lists the ways a pre-order can be fulfilled, and turns a stored key or typed phone number into
 * what a screen shows or accepts. Labels come from the same list that holds the options, and the
 * phone check relies on the normalized digits.
 */
import type { PreOrderFulfillmentType } from '@/domain/cart/types';
import { digitsOf } from '@/utils/phoneNumbers';

export interface PreOrderFulfillmentOption {
  key: PreOrderFulfillmentType;
  label: string;
  desc: string;
  /** An Ionicons name. */
  icon: string;
}

export const PREORDER_FULFILLMENT_OPTIONS: readonly PreOrderFulfillmentOption[] = [
  {
    key: 'pickup',
    label: 'Pickup',
    desc: 'Customer collects the order',
    icon: 'bag-handle-outline',
  },
  {
    key: 'delivery',
    label: 'Delivery',
    desc: 'Restaurant delivers to customer',
    icon: 'bicycle-outline',
  },
  {
    key: 'dine_in_reservation',
    label: 'Dine-in reservation',
    desc: 'Table booked with pre-order',
    icon: 'restaurant-outline',
  },
  {
    key: 'phone_order',
    label: 'Phone order',
    desc: 'Order taken over a call',
    icon: 'call-outline',
  },
  {
    key: 'walk_in_advance',
    label: 'Walk-in advance',
    desc: 'Customer ordering now for later',
    icon: 'walk-outline',
  },
];

/**
 * Keys match exactly, case included, so null, '' and 'DELIVERY' all give 'Pre-order'.
 */
export const fulfillmentTypeLabel = (key: string | null | undefined): string =>
  PREORDER_FULFILLMENT_OPTIONS.find((option) => option.key === key)?.label ?? 'Pre-order';

/** The last ten digits of a number as typed, or fewer. */
export const normalizePhoneDigits = (text: string | null | undefined): string => digitsOf(text).slice(-10);

/**
 * Only too few digits fail: '+91 98765-43210' has twelve, is cut to its last ten and passes.
 */
export const isValidPreorderPhone = (text: string | null | undefined): boolean =>
  normalizePhoneDigits(text).length === 10;
