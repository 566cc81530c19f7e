import { mainRestaurantId, partId, seedId } from '../core/seeding';
import { isoTime } from '../core/time';
import type { World } from '../core/world';
import { regulars } from '../orders/seed';
import { blankCustomer } from './arise';
import type { Customer } from './types';

/** In the order of their numbers. */
const details: Partial<Customer>[] = [
  { customerType: 'vip', tags: ['vip', 'Family'], birthday: '1988-03-14' },
  {},
  { allergies: 'Peanuts' },
  { customerType: 'corporate', companyName: 'Saffron Loom Pvt Ltd', gstNumber: '27EEEEE0000E1Z7' },
  { primarySource: 'online_order' },
  {},
  { customerType: 'wholesale' },
  {},
  {},
];

/** Everybody has been a customer since the first order that he paid. */
export function seedCustomers(world: World): void {
  const orders = world.orders.all(mainRestaurantId);
  details.forEach((members, index) => {
    const [name, phone] = regulars[index]!;
    const _id = seedId('customers', index + 1);
    const firstOrder = orders.find((order) => order.customerPhone === phone);
    const createdAt = firstOrder?.createdAt ?? isoTime(world.now());
    const note = {
      _id: partId('customers', index + 1, 1),
      text: 'Prefers the garden',
      createdByName: 'Imran Shaikh',
      createdAt,
    };
    world.customers.insert({
      ...blankCustomer,
      ...members,
      _id,
      restaurantId: mainRestaurantId,
      name,
      phone,
      createdAt,
      updatedAt: createdAt,
      primarySource: members.primarySource ?? (firstOrder?.table ? 'dine_in' : 'counter'),
      tagLog: (members.tags ?? []).map((tag, place) => ({
        id: partId('customers', index + 1, 11 + place),
        title: `Tag ${tag}`,
        type: 'tag',
        createdAt,
      })),
      notes: index === 0 ? [note] : [],
    });
  });
}
