import type { PosOrder } from '@/domain/orders/types';
import { ticketNamesOf } from './ticketNames';

const guests: PosOrder = { _id: '65f0c2aa11bb22cc33dd44ee', orderNumber: '1043', kotNumber: 'K-0007' };
const staffs: PosOrder = { ...guests, clientOrderId: 'till-9f31ab', createdBy: 'u1', orderType: 'counter' };
const table = { _id: 't4', tableNumber: '4' };

test.each<[string, PosOrder, names: string[]]>([
  ['at the counter', staffs, ['till-9f31ab', '1043, K-0007', '9F31AB']],
  ['at a table', { ...staffs, orderType: 'dine-in', table }, ['till-9f31ab', '1043', '9F31AB']],
  ['of a guest', { ...guests, tokenNumber: '#A007' }, [guests._id!, '1043', 'A007']],
  ['without numbers yet', { clientOrderId: 'till-9f31ab', createdBy: 'u1' }, ['till-9f31ab', '', '9F31AB']],
])('what names an order %s on its tickets', (_name, order, names) => {
  expect(Object.values(ticketNamesOf(order))).toEqual(names);
});
