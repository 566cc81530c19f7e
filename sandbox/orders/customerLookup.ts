import { phoneDigits } from '../accounts/people';
import { newestFirst } from '../core/store';
import type { World } from '../core/world';
import { findCustomerByPhone } from '../customers/arise';

/** Whom a phone number belongs to, as far as the customer list and the orders tell. */
export function findCustomer(world: World, restaurantId: string, phone: string) {
  const digits = phoneDigits(phone);
  const isSame = (other: string) => digits.length === 10 && phoneDigits(other) === digits;
  const customer = findCustomerByPhone(world, restaurantId, digits);
  const orders = newestFirst(world.orders.all(restaurantId)).filter((order) => isSame(order.customerPhone));
  const latest = orders.find((order) => order.customerName);
  return {
    found: customer !== undefined || orders.length > 0,
    name: customer?.name || latest?.customerName || '',
    phone: digits,
    email: customer?.email || orders.find((order) => order.customerEmail)?.customerEmail || '',
    orderCount: orders.filter((order) => order.status !== 'cancelled').length,
  };
}
