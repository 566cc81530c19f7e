import type { PosOrder } from '@/domain/orders/types';
import {
  inferGlobalQrOrder,
  isGuestTableQrChannel,
  isOnlineCustomerChannelOrder,
  normalizeSourceKey,
  shouldPlayQrOrderVoice,
  tableIdFromOrderRow,
} from './channels';
import { recordBool } from './fields';
import { deliveryChargeOf, formatPaymentMethodLabel, isOrderPaidOnServer } from './payment';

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
  [
    'staff, a table kept for tonight',
    { orderType: 'pre-order', table: 't4', createdBy: staff },
    { source: 'counter' },
  ],
  ['a guest at the counter', { orderType: 'counter', onlineOrder: true }, { source: 'qr', global: true }],
  ...['takeaway', 'dine-in', 'pre-order', 'delivery'].map(
    (orderType): [string, object, { source: string; global: boolean }] => [
      `a guest by an older code of all (${orderType})`,
      { orderType, onlineOrder: true },
      { source: 'qr', global: true },
    ],
  ),
  [
    'staff for a guest at home',
    { orderType: 'delivery', onlineOrder: true, createdBy: staff },
    { source: 'counter' },
  ],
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
  [
    'a guest who was answered',
    { orderType: 'dine-in', status: 'confirmed', tableQrAcceptanceDeadlineAt: '2025-03-05' },
    { source: 'dine-in' },
  ],
  ['the older type', { order_type: 'qr' }, { source: 'qr', table: true }],
  [
    'a guest who pays online for a dish at a table',
    { orderType: 'dine-in', onlineOrder: true, createdBy: staff },
    { source: 'qr', table: true },
  ],
  [
    'a guest by a table code, told as an online order, too',
    { orderType: 'dine-in', customerTableQrOrder: true, onlineOrder: true },
    { source: 'qr', table: true },
  ],
  ['a guest whose order has no type', { onlineOrder: true }, { source: 'qr', table: true }],
  [
    'a parcel from a table code',
    { orderType: 'takeaway', customerTableQrOrder: true },
    { source: 'counter' },
  ],
  [
    'the code of all, at a table',
    { orderType: 'dine-in', customerTableQrOrder: true, globalQrOrder: true },
    { source: 'qr', global: true },
  ],
  ['a delivery', { orderType: 'delivery' }, { source: 'counter' }],
  ['a delivery to a table', { orderType: 'delivery', table: { name: 'Garden 2' } }, { source: 'dine-in' }],
])('the channel of %s', (_name, fields, { source, global = false, table = false }) => {
  expect(normalizeSourceKey(order(fields))).toBe(source);
  expect([inferGlobalQrOrder(order(fields)), isGuestTableQrChannel(order(fields))]).toEqual([global, table]);
  expect(shouldPlayQrOrderVoice(order(fields))).toBe(global || table);
});

test.each<[object, boolean]>([
  [{ orderType: 'dine-in', onlineOrder: true }, true],
  [{ orderType: 'dine-in', customerTableQrOrder: true }, true],
  [{ orderType: 'dine-in', globalQrOrder: true }, true],
  [{ orderType: 'dine-in', orderSource: 'table_qr' }, true],
  [{ orderType: 'pre-order', orderSource: 'pre_order', createdBy: staff }, true],
  ...['takeaway', 'pre-order', 'delivery', 'room-service', 'drive-through'].flatMap(
    (orderType): [object, boolean][] => [
      [{ orderType }, true],
      [{ orderType, createdBy: staff }, false],
    ],
  ),
  [{ orderType: 'counter', customerPhone: '98200 00000' }, true],
  [{ orderType: 'counter', customerName: 'Asha', createdBy: staff }, false],
  [{ orderType: 'counter', customerName: ' ' }, false],
  [{ orderType: 'dine-in', customerName: 'Asha' }, false],
])('%j came without staff: %p', (fields, expected) => {
  expect(isOnlineCustomerChannelOrder(order(fields))).toBe(expected);
});

test('the spellings of a paid order, and of its table', () => {
  const paid = [
    { isPaid: true },
    { paid: true },
    { paymentStatus: 'paid' },
    { paymentStatus: 'complete' },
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
  expect([{ table: { name: 'Garden 2' } }, 'o1', null].map(tableIdFromOrderRow)).toEqual(['', '', '']);
});

const delivery = { orderType: 'delivery', subtotal: 210, taxAmount: 10.5, totalAmount: 250.5 };

test.each<[string, PosOrder, charge: number]>([
  ['the server names it', { ...delivery, deliveryCharge: 25 }, 25],
  ['it was free', { ...delivery, deliveryCharge: 0 }, 0],
  ['only the total has it', delivery, 30],
  ['ordered ahead', { ...delivery, orderType: 'pre-order', preOrderFulfillmentType: 'delivery' }, 30],
  ['one rupee', { ...delivery, totalAmount: 221.5 }, 1],
  ['free, and the total is rounded', { ...delivery, totalAmount: 221 }, 0],
  ['nothing tells what the dishes cost', { ...delivery, subtotal: undefined }, 0],
  ['not brought to anybody', { ...delivery, orderType: 'takeaway' }, 0],
])('what a guest pays for the way: %s', (_name, brought, charge) => {
  expect(deliveryChargeOf(brought)).toBe(charge);
});

test('payment methods', () => {
  const methods = ['UPI', 'Cash', 'pay_later', '', null, 'constructor'];
  const names = ['UPI', 'Cash', 'pay_later', '', '', 'constructor'];
  expect(methods.map((method) => formatPaymentMethodLabel(method))).toEqual(names);
});
