/*
 * Checks that an order whose `items` isn't a list breaks neither the search nor the sheet with its
 * details.
 */
import { screen } from '@testing-library/react-native';
import type { PosOrder } from '@/domain/orders/types';
import { renderInApp } from '@/testing/renderInApp';
import { OrderDetailSheet } from './OrderDetailSheet';
import { filterOrders } from './ordersFilter';

test('an order without a list of its lines can be looked for, and opened', async () => {
  // The cast is needed because `PosOrder` doesn't allow a number for `items`.
  const order = { _id: 'o1', tokenNumber: 'A003', items: 7 } as unknown as PosOrder;
  // Searching for a dish has to look through the lines.
  expect(filterOrders([order], { status: 'all', source: 'all', search: 'Dosa' })).toEqual([]);
  await renderInApp(<OrderDetailSheet visible order={order} onClose={jest.fn()} />);
  expect(screen.getByText('Order #A003')).toBeTruthy();
});
