import type { PosOrder } from '@/domain/orders/types';
import { canCallOff, canCollectPayment } from './withoutTable';

const guests: PosOrder = { _id: 'g', orderType: 'takeaway', onlineOrder: true, status: 'confirmed' };
const staffs: PosOrder = { _id: 's', orderType: 'counter', createdBy: 'u', status: 'confirmed' };

test.each<[string, PosOrder, offers: string]>([
  ['a guest’s order that waits for an answer', { ...guests, status: 'pending' }, ''],
  ['an accepted one', guests, 'payment calling off'],
  ['one that was packed', { ...guests, status: 'completed' }, 'payment calling off'],
  ['one that is paid', { ...guests, isPaid: true }, ''],
  [
    'a guest without a table',
    { ...guests, orderType: 'dine-in', nameOnlyDineIn: true },
    'payment calling off',
  ],
  ['a guest at a table', { ...guests, orderType: 'dine-in', table: { tableNumber: '4' } }, ''],
  ['a sale to be paid later', staffs, 'payment calling off'],
  [
    'a parcel for somebody at a table',
    { ...staffs, orderType: 'takeaway', table: { tableNumber: '4' } },
    'payment calling off',
  ],
  ['one that was packed', { ...staffs, status: 'completed' }, 'payment calling off'],
  ['one that the server lacks', { ...staffs, syncPending: true }, 'payment'],
  ['one that was called off', { ...staffs, status: 'cancelled' }, ''],
  ['a pre-order that was called off', { ...staffs, orderType: 'pre-order', preOrderStatus: 'CANCELLED' }, ''],
  ['somebody who never came', { ...staffs, orderType: 'pre-order', preOrderStatus: 'NO_SHOW' }, ''],
])('%s offers %p', (_name, order, offers) => {
  const offered = [canCollectPayment(order) && 'payment', canCallOff(order) && 'calling off'];
  expect(offered.filter(Boolean).join(' ')).toBe(offers);
});
