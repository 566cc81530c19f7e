/*
 * Gives `withWaitingSales` a server list and one waiting sale, and compares the whole result,
 * including its order. Sales are matched by `clientOrderId`, so the differing `_id`s show whose
 * record was listed.
 */
import type { PosOrder } from '@/domain/orders/types';
import { withWaitingSales } from './unpaidSales';

jest.mock('socket.io-client', () => ({ io: () => ({ on: jest.fn(), connected: false }) }));

const other: PosOrder = { _id: 'other', clientOrderId: null };
const sale: PosOrder = { _id: 'sale', clientOrderId: 'sale', paymentStatus: 'pending', syncPending: true };
const booked: PosOrder = { _id: 'booked', clientOrderId: 'sale', paymentStatus: 'pending' };
const ahead: PosOrder = { clientOrderId: 'sale', orderType: 'pre-order', paymentStatus: 'paid' };

// In the third row only the waiting sale is paid, so the server's order is listed as paid. In the
// fourth both are, so the server's order keeps its `preOrderStatus`.
test.each<[string, PosOrder[], PosOrder, PosOrder[]]>([
  ['is listed once', [other], sale, [sale, other]],
  ['is the server’s order as soon as that is listed', [booked, other], sale, [booked, other]],
  [
    'stays paid when the server has it as unpaid',
    [booked],
    { ...sale, paymentStatus: 'paid' },
    [{ ...booked, paymentStatus: 'paid' }],
  ],
  [
    'was paid ahead, and the kitchen has begun with it',
    [{ ...ahead, _id: 'booked', preOrderStatus: 'PREPARING' }],
    { ...sale, ...ahead },
    [{ ...ahead, _id: 'booked', preOrderStatus: 'PREPARING' }],
  ],
])('a sale that waits %s', (_what, orders, waiting, listed) => {
  expect(withWaitingSales(orders, [waiting])).toEqual(listed);
});
