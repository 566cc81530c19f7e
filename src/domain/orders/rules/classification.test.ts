import type { PosOrder } from '@/domain/orders/types';
import { isCustomerQrPendingAccept, isOpenGuestQrOrderRow } from './acceptance';
import {
  inferGlobalQrOrder,
  isGuestTableQrChannel,
  isOnlineCustomerChannelOrder,
  normalizeSourceKey,
  tableIdFromOrderRow,
} from './channels';
import { recordBool } from './fields';
import { formatPaymentMethodLabel, isOrderPaidOnServer } from './payment';

const staff = { _id: 'u1', name: 'Asha' };
/** Replies and events don't keep to the types. */
const order = (fields: object) => ({ _id: 'o1', ...fields }) as PosOrder;

test.each<[object, boolean | undefined]>([
  [{ sendToKitchen: 'TRUE' }, true],
  [{ sendToKitchen: 0 }, false],
  [{ sendToKitchen: 'false', send_to_kitchen: true }, false],
  [{ sendToKitchen: ' true', send_to_kitchen: 1 }, true],
  [{ sendToKitchen: 2 }, undefined],
  [{}, undefined],
])('the flag of %j is %p', (record, flag) => {
  expect(recordBool(record, 'sendToKitchen', 'send_to_kitchen')).toBe(flag);
});

test.each<[string, object, { source: string; global?: boolean; table?: boolean }]>([
  ['staff, at a table', { orderType: 'dine-in', createdBy: staff }, { source: 'dine-in' }],
  ['staff, a parcel for table 4', { orderType: 'takeaway', table: 't4' }, { source: 'counter' }],
  ['a guest at the counter', { orderType: 'counter', onlineOrder: true }, { source: 'qr', global: true }],
  [
    'staff for an online guest',
    { orderType: 'counter', onlineOrder: true, createdBy: staff },
    { source: 'counter' },
  ],
  ['a guest by the code of all', { orderSource: 'global_qr' }, { source: 'qr', global: true }],
  [
    'a guest by a table code',
    { orderType: 'dine-in', customerTableQrOrder: 1 },
    { source: 'qr', table: true },
  ],
  [
    'a guest who waits for an answer',
    { orderType: 'dine-in', status: 'Pending', table_qr_acceptance_deadline_at: '2025-03-05' },
    { source: 'qr', table: true },
  ],
  ['the older type', { order_type: 'qr' }, { source: 'qr', table: true }],
  ['a delivery', { orderType: 'delivery' }, { source: 'counter' }],
  ['a delivery to a table', { orderType: 'delivery', table: { name: 'Garden 2' } }, { source: 'dine-in' }],
])('the channel of %s', (_name, fields, { source, global = false, table = false }) => {
  expect(normalizeSourceKey(order(fields))).toBe(source);
  expect([inferGlobalQrOrder(order(fields)), isGuestTableQrChannel(order(fields))]).toEqual([global, table]);
});

const line = { menuItem: 'm1', quantity: 1 };
const fromTable = { status: 'pending', customerTableQrOrder: 'true', items: [line] };
const fromStore = { status: 'pending', onlineOrder: true, globalQrOrder: true, items: [line] };

test.each<[string, boolean, unknown]>([
  ['a table order', true, order(fromTable)],
  ['a rejected one', false, order({ ...fromTable, qrRejectionReason: 'Closed' })],
  ['one without an id', false, fromTable],
  ['an accepted one', false, order({ ...fromTable, status: 'confirmed' })],
  ['an addition', true, order({ ...fromTable, status: 'confirmed', guestQrAddOnPending: 1 })],
  ['an addition to a served order', false, order({ ...fromTable, status: 'served', guestQrAddOnPending: 1 })],
  ['a store order', true, order(fromStore)],
  ['a store order in the kitchen', false, order({ ...fromStore, sendToKitchen: true })],
  [
    'an online order taken down by staff',
    true,
    order({
      ...fromStore,
      globalQrOrder: false,
      orderType: 'dine-in',
      createdBy: staff,
      sendToKitchen: true,
    }),
  ],
  ['a guest who has only sat down', true, order({ status: '', createdBy: { _id: ' ' } })],
  ['an empty order of staff', false, order({ status: '', createdBy: staff })],
  ['an empty order in the kitchen', false, order({ status: 'pending', sendToKitchen: 'true' })],
  [
    'the older type, kept from the kitchen',
    true,
    order({ orderType: 'qr', status: 'pending', send_to_kitchen: 0, createdBy: staff, items: [line] }),
  ],
  [
    'the older type, confirmed',
    false,
    order({ orderType: 'qr', status: 'confirmed', send_to_kitchen: 0, createdBy: staff, items: [line] }),
  ],
  [
    'a counter sale',
    false,
    order({ orderType: 'counter', status: 'pending', createdBy: staff, items: [line] }),
  ],
  ['an id', false, 'o1'],
  ['nothing', false, null],
])('%s waits for staff: %p', (_name, waits, value) => {
  expect(isCustomerQrPendingAccept(value)).toBe(waits);
});

test('a guest order at a table is open until it is billed', () => {
  const running = order({ ...fromTable, status: 'confirmed', orderType: 'dine-in' });
  const rows = [
    running,
    { ...running, billNumber: 'B-12' },
    { ...running, activeQrOrder: false },
    { ...running, isPaid: true },
    { ...running, status: 'completed' },
    order({ orderType: 'dine-in', createdBy: staff, items: [line] }),
  ];
  expect(rows.map(isOpenGuestQrOrderRow)).toEqual([true, false, false, false, false, false]);
});

test.each<[object, boolean]>([
  [{ orderType: 'delivery' }, true],
  [{ orderType: 'delivery', createdBy: staff }, false],
  [{ orderType: 'counter', customerPhone: '98200 00000' }, true],
  [{ orderType: 'counter', customerName: ' ' }, false],
  [{ orderType: 'pre-order', orderSource: 'pre_order', createdBy: staff }, true],
  [{ orderType: 'dine-in' }, false],
])('%j came without staff: %p', (fields, expected) => {
  expect(isOnlineCustomerChannelOrder(order(fields))).toBe(expected);
});

test('the spellings of a paid order, and of its table', () => {
  const paid = [
    { isPaid: true },
    { paid: true },
    { paymentStatus: ' Collected' },
    { payment_state: 'success' },
  ];
  const unpaid = [{ isPaid: 'true' }, { paymentStatus: 'pending', payment_state: 'paid' }, {}, null];
  expect([...paid, ...unpaid].map(isOrderPaidOnServer)).toEqual([
    ...paid.map(() => true),
    ...unpaid.map(() => false),
  ]);
  const tables = [
    { tableId: ' t1 ' },
    { table_id: 't1' },
    { table: 't1' },
    { tableId: '', table: { id: 't1' } },
  ];
  expect(tables.map(tableIdFromOrderRow)).toEqual(['t1', 't1', 't1', 't1']);
  expect(tableIdFromOrderRow({ table: { name: 'Garden 2' } })).toBe('');
});

test('payment methods', () => {
  expect(['UPI', 'Cash', 'pay_later', '', null, 'constructor'].map(formatPaymentMethodLabel)).toEqual([
    'UPI',
    'Cash',
    'pay_later',
    '',
    '',
    'constructor',
  ]);
});
