import { useCartStore } from '@/domain/cart/cartStore';
import type { PreOrderFulfillmentType } from '@/domain/cart/types';
import type { PreOrderFulfillmentDetails } from '@/domain/orders/types';
import { isValidPreorderPhone, normalizePhoneDigits } from '@/domain/preorders/fulfillment';
import { digitsOf } from '@/utils/phoneNumbers';

/** The wizard's answers. They go into the cart at the end; only the time is stored there at once. */
export interface PreOrderSetup {
  type: PreOrderFulfillmentType;
  name: string;
  phone: string;
  email: string;
  details: PreOrderFulfillmentDetails;
}

export function readSetup(): PreOrderSetup {
  const { customer, preOrderFulfillmentType, preOrderFulfillmentDetails } = useCartStore.getState();
  return {
    type: preOrderFulfillmentType ?? 'pickup',
    name: customer?.name ?? '',
    phone: customer?.phone ?? '',
    email: customer?.email ?? '',
    details: preOrderFulfillmentDetails ?? {},
  };
}

type Fault = readonly [title: string, text: string];

export function faultOfCustomer({ name, phone }: PreOrderSetup): Fault | null {
  if (!name.trim()) return ['Customer name', 'Customer name is required for pre-orders.'];
  if (!isValidPreorderPhone(phone)) return ['Mobile number', 'A valid 10-digit mobile number is required.'];
  return null;
}

/** Stores the answers in the cart. If something is missing, returns the alert that says so. */
export function saveSetup({ type, name, phone, email, details }: PreOrderSetup): Fault | null {
  const cart = useCartStore.getState();
  if (!cart.scheduledAtIso) return ['Schedule required', 'Set when this pre-order should be ready.'];
  if (type === 'delivery' && !details.deliveryAddress?.trim()) {
    return ['Delivery address', 'Delivery address is required.'];
  }
  cart.setCustomer({
    name: name.trim(),
    phone: normalizePhoneDigits(phone),
    ...(email.trim() && { email: email.trim() }),
  });
  cart.setPreOrderFulfillmentType(type);
  cart.setPreOrderFulfillmentDetails(trimmed(details));
  cart.setPreOrderSetupComplete(true);
  return null;
}

const trimmed = (details: PreOrderFulfillmentDetails): PreOrderFulfillmentDetails =>
  Object.fromEntries(
    Object.entries(details).map(([field, value]) => [
      field,
      typeof value === 'string' ? value.trim() : value,
    ]),
  );

/** Undefined for an empty field. A text without digits counts as one guest. */
export const guestCountOf = (text: string): number | undefined =>
  text.trim() ? Number(digitsOf(text)) || 1 : undefined;
