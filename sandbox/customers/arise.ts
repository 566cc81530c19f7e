/*
 * Turns paying guests into customers. `keepCustomer` takes the phone number as identity and adds a
 * record only when the restaurant has none with that number.
 */
import { phoneDigits } from '../accounts/people';
import type { StoredRecord } from '../core/store';
import type { World } from '../core/world';
import { isPaid } from '../orders/rules';
import type { Order } from '../orders/types';
import type { Customer } from './types';

/**
 * Only the number asked for is brought into form, so customers have to be stored with plain digits
 * to be found.
 */
export const findCustomerByPhone = (world: World, restaurantId: string, phone: string) =>
  world.customers.all(restaurantId).find((customer) => customer.phone === phoneDigits(phone));

export const blankCustomer: Omit<Customer, keyof StoredRecord> = {
  name: '',
  phone: '',
  alternatePhone: '',
  email: '',
  address: '',
  birthday: '',
  anniversary: '',
  gender: '',
  customerType: 'regular',
  companyName: '',
  gstNumber: '',
  allergies: '',
  dietaryPreferences: '',
  preferredTable: '',
  primarySource: 'manual',
  tags: [],
  tagLog: [],
  notes: [],
};

/**
 * The flags go before the order type: a dine-in order placed by table QR counts as `qr_order`.
 */
export function sourceOf(order: Order): Customer['primarySource'] {
  if (order.onlineOrder) return 'online_order';
  if (order.customerTableQrOrder) return 'qr_order';
  return order.orderType === 'dine-in' ? 'dine_in' : 'counter';
}

/** Whoever pays and leaves a phone number becomes a customer. */
export function keepCustomer(world: World, order: Order): void {
  const { restaurantId, customerName: name, customerEmail: email } = order;
  const phone = phoneDigits(order.customerPhone);
  // A known customer is left untouched, even if this order carries another name or e-mail address.
  if (!isPaid(order) || phone.length !== 10 || findCustomerByPhone(world, restaurantId, phone)) return;
  world.customers.insert({
    ...blankCustomer,
    restaurantId,
    name,
    phone,
    email,
    primarySource: sourceOf(order),
  });
}
