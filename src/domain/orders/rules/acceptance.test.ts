import type { PosOrder } from '@/domain/orders/types';
import {
  isCustomerQrPendingAccept,
  isOpenGuestQrOrderRow,
  isPaidAndWaiting,
  waitsAtTable,
} from './acceptance';

const items = [{ menuItem: 'm1', quantity: 1 }];
const staff = { _id: 'u1', name: 'Asha' };

/** As servers send them. */
const atTable: PosOrder = {
  _id: 'o1',
  status: 'pending',
  orderType: 'dine-in',
  customerTableQrOrder: true,
  onlineOrder: false,
  sendToKitchen: false,
  guestQrAddOnPending: false,
  createdBy: null,
  items,
};
const takenAlong: PosOrder = {
  ...atTable,
  orderType: 'takeaway',
  customerTableQrOrder: false,
  onlineOrder: true,
  globalQrOrder: true,
};
const cooking: PosOrder = { ...atTable, status: 'preparing', sendToKitchen: true };
const addedTo = (status: string): PosOrder => ({ ...cooking, status, guestQrAddOnPending: true });
const ofStaff: PosOrder = { _id: 'o1', status: 'pending', orderType: 'dine-in', createdBy: staff, items };

test.each<[string, unknown, waits: boolean]>([
  ['a guest orders at a table', atTable, true],
  ['the same, told in other words', { id: 7, status: 'Pending', customer_table_qr_order: 1, items }, true],
  ['staff have accepted it', { ...atTable, status: 'confirmed', sendToKitchen: true }, false],
  ['it came with its ticket already printed', { ...atTable, sendToKitchen: true }, true],
  ['staff have rejected it', { ...atTable, qrRejectionReason: 'Kitchen closed' }, false],
  ['the same, told in other words', { ...atTable, qr_rejection_reason: 'Kitchen closed' }, false],
  ['nothing tells which order it is', { ...atTable, _id: ' ' }, false],

  ['a guest adds dishes to an order that is being cooked', addedTo('preparing'), true],
  ['nobody adds anything', cooking, false],
  ['a guest wanted more of what is served by now', addedTo('served'), false],
  ['of what is paid by now', addedTo('completed'), false],
  ['of what was called off', addedTo('cancelled'), false],
  ['of what other servers call off', addedTo('canceled'), false],
  ['of what was rejected', addedTo('rejected'), false],
  ['of what was declined', addedTo('declined'), false],
  ['staff add dishes to a parcel', { ...takenAlong, status: 'preparing', guestQrAddOnPending: true }, false],

  ['a guest orders by the code for everybody', takenAlong, true],
  ['the kitchen has it already', { ...takenAlong, sendToKitchen: true }, false],
  [
    'staff take down an online order',
    { ...takenAlong, globalQrOrder: false, createdBy: staff, sendToKitchen: true },
    true,
  ],

  ['a guest has sat down and ordered nothing', { _id: 'o1', status: 'pending', items: [] }, true],
  ['a list that names only its id', { _id: 'o1' }, true],
  ['staff open a table', { ...ofStaff, items: [] }, false],
  ['the same, in a list without states', { ...ofStaff, status: '', items: [] }, false],
  ['an order without its lines that the kitchen has', { _id: 'o1', sendToKitchen: true }, false],
  ['an order of which no state is told', { _id: 'o1', items }, false],

  ['staff take an order', ofStaff, false],
  ['a guest has until eight to be answered', { ...ofStaff, tableQrAcceptanceDeadlineAt: '20:00' }, true],
  [
    'an older server keeps a guest’s order from the kitchen',
    { ...ofStaff, orderType: 'qr', sendToKitchen: 0 },
    true,
  ],
  ['the same, and the kitchen has it', { ...ofStaff, orderType: 'qr', sendToKitchen: 1 }, false],
  ['staff keep an order from the kitchen', { ...ofStaff, sendToKitchen: false }, false],
  ['an id in place of the order', 'o1', false],
  ['nothing', null, false],
])('%s', (_name, order, waits) => {
  expect(isCustomerQrPendingAccept(order)).toBe(waits);
});

test.each<[string, unknown, is: string]>([
  ['a guest waits for an answer', atTable, 'at a table, open'],
  ['a guest who takes his food along waits', takenAlong, 'open'],
  [
    'a guest has paid ahead and waits',
    { ...atTable, isPaid: true, billNumber: 'B-12' },
    'at a table, paid ahead, open',
  ],
  ['his food is being cooked', { ...cooking, isPaid: true }, ''],
  ['a guest’s food is being cooked', cooking, 'open'],
  ['he wants more', addedTo('preparing'), 'at a table, open'],
  ['he has paid meanwhile', { ...addedTo('preparing'), isPaid: true }, 'at a table'],
  ['his bill is printed', { ...cooking, billNumber: 'B-12' }, ''],
  ['his order has ended', { ...cooking, status: 'completed' }, ''],
  ['it was called off', { ...cooking, status: 'cancelled' }, ''],
  ['the server says that it is none of the open ones', { ...cooking, activeQrOrder: false }, ''],
  ['staff have taken the order', ofStaff, ''],
  ['and its money', { ...ofStaff, isPaid: true }, ''],
  ['there is none', null, ''],
])('%s', (_name, order, expected) => {
  const is = [
    waitsAtTable(order) && 'at a table',
    isPaidAndWaiting(order) && 'paid ahead',
    isOpenGuestQrOrderRow(order) && 'open',
  ];
  expect(is.filter(Boolean).join(', ')).toBe(expected);
});
