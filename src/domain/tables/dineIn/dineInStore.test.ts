import type { PosOrder } from '@/domain/orders/types';
import { localCartMatchesRequestedOrder } from './dineInRows';
import { useDineInStore } from './dineInStore';

const tables = useDineInStore.getState;
const tea = { _id: 'tea', name: 'Tea', price: '20' };
const largeTea = { ...tea, name: 'Tea (Large)', price: 30 };
const typed = () =>
  tables()
    .getActiveTableOrder()
    ?.items.map(({ menuItem, quantity, price }) => `${quantity} ${menuItem.name} ${price}`);

beforeEach(() => {
  tables().reset();
  tables().selectTable('t1', 'T1');
});

test('a dish in two sizes stands on the table as two lines', () => {
  tables().addItemToTable(tea);
  tables().addItemToTable(largeTea, 2.7, { variantId: 'l', variantName: 'Large' });
  tables().addItemToTable(tea, 0.5);
  expect(typed()).toEqual(['2 Tea 20', '2 Tea (Large) 30']);
  expect([tables().getItemQty('tea'), tables().getActiveTableTotal()]).toEqual([4, 100]);

  const [, large] = tables().getActiveTableOrder()!.items;
  tables().updateItemQty(large!, 5);
  tables().decrementMenuItemOnActiveTable('tea');
  expect(typed()).toEqual(['1 Tea 20', '5 Tea (Large) 30']);
  tables().removeItemFromTable('tea');
  expect(typed()).toEqual([]);
});

test('what guests said who left without an order is not for the next ones', () => {
  tables().addItemToTable(tea);
  tables().setCustomerInfo('t1', { name: 'Ravi', notes: 'Peanut allergy' });
  tables().selectTable('t1', 'T1');
  expect(tables().getActiveTableOrder()).toMatchObject({ customerNotes: 'Peanut allergy' });
  tables().removeItemFromTable('tea');
  tables().selectTable('t1', 'T1');
  expect(tables().getActiveTableOrder()).toMatchObject({ customerName: '', customerNotes: '' });
});

test('nothing is typed once the bill is out, nor without a table', () => {
  tables().addItemToTable(tea);
  tables().markBillGenerated();
  expect(tables().addItemToTable(tea)).toBe(false);
  tables().updateItemQty('tea', 9);
  expect(typed()).toEqual(['1 Tea 20']);
  tables().closeTable();
  expect(tables().addItemToTable(tea)).toBe(false);
  expect(tables()).toMatchObject({ activeTableId: null, tableOrders: {} });
});

const order = (id: string, name: string): PosOrder => ({
  _id: id,
  status: 'confirmed',
  customerName: `Guest of ${id}`,
  items: [
    { snapshotName: name, price: 10, quantity: 1 },
    { snapshotName: 'Asked for', awaitingGuestQrAddonAccept: true },
  ],
});

test('an order of the server leaves what was typed, and replaces another one only by tap', () => {
  tables().addItemToTable(tea);
  expect(tables().loadExistingOrder('t1', 'T1', order('A', 'Cake'))).toBe(false);
  expect(tables().loadExistingOrder('t1', 'T1', order('A', 'Cake'), { byTap: true })).toBe(true);
  tables().markBillGenerated();
  expect(tables().loadExistingOrder('t1', 'T1', order('B', 'Soup'))).toBe(false);
  expect(tables().loadExistingOrder('t1', 'T1', order('A', 'Pie'))).toBe(true);
  expect(tables().tableOrders.t1).toMatchObject({
    orderId: 'A',
    sentItems: [{ menuItem: { name: 'Pie' } }],
    billGenerated: true,
  });
  expect(tables().loadExistingOrder('t1', 'T1', order('B', 'Soup'), { byTap: true })).toBe(true);
  expect(tables().tableOrders.t1).toMatchObject({ customerName: 'Guest of B', billGenerated: false });
  tables().releaseTableSessionForPaidOrder('t1', 'B');
  expect(tables().tableOrders.t1).toMatchObject({ orderId: null, sentItems: [], items: [{ quantity: 1 }] });
});

test('a table that is loaded in the background doesn’t become the active one', () => {
  tables().loadExistingOrder('t2', 'T2', order('A', 'Cake'));
  expect(tables()).toMatchObject({ activeTableId: 't1', tableOrders: { t2: { orderId: 'A' } } });
  const { tableOrders } = tables();
  tables().loadExistingOrder('t2', 'T2', order('A', 'Cake'));
  expect(tables().tableOrders).toBe(tableOrders);
  tables().closeTable('t1');
  expect(tables().loadExistingOrder('t3', 'T3', order('B', 'Soup'))).toBe(true);
  expect(tables().activeTableId).toBeNull();
});

test('what staff typed about guests, also nothing, wins over each newer copy of their order', () => {
  const copy = (customerNotes: string) => ({ ...order('A', 'Cake'), customerPhone: '98', customerNotes });
  const load = (next: PosOrder) => {
    tables().loadExistingOrder('t1', 'T1', next, { byTap: true });
    const { customerName, customerPhone, customerNotes } = tables().tableOrders.t1!;
    return [customerName, customerPhone, customerNotes];
  };
  expect(load(copy('No onion'))).toEqual(['Guest of A', '98', 'No onion']);
  tables().setCustomerInfo('t1', { name: 'Guest of A', phone: '97', notes: '' });
  expect(load(copy('No onion'))).toEqual(['Guest of A', '97', '']);
  expect(load({ ...copy(''), customerName: 'Asha' })).toEqual(['Asha', '97', '']);
  // Another guest of the table has an order of his own.
  expect(load(order('B', 'Soup'))).toEqual(['Guest of B', '', '']);
  expect(load(copy('No onion'))).toEqual(['Guest of A', '97', '']);
  tables().setCustomerInfo('t1', { notes: 'Nut allergy' });
  expect(load(order('B', 'Soup'))).toEqual(['Guest of B', '', '']);
});

test('the note for dishes that nobody has sent goes with them, whatever order their table has', () => {
  const note = () => tables().tableOrders.t1?.customerNotes;
  tables().addItemToTable(tea);
  tables().setCustomerInfo('t1', { notes: 'Peanut allergy' });
  const taken = { ...order('A', 'Cake'), customerNotes: 'No sugar' };
  tables().loadExistingOrder('t1', 'T1', taken, { byTap: true });
  expect(note()).toBe('No sugar\nPeanut allergy');
  tables().releaseTableSessionForPaidOrder('t1', 'A');
  expect(note()).toBe('Peanut allergy');
});

test('a note that was sent with added dishes stays at their table, though an older server doesn’t take it', () => {
  const load = () => tables().loadExistingOrder('t1', 'T1', order('A', 'Cake'));
  load();
  const sent = { customerNotes: 'Peanut allergy', orderNotes: 'Peanut allergy' };
  useDineInStore.setState(({ tableOrders }) => ({ tableOrders: { t1: { ...tableOrders.t1!, ...sent } } }));
  load();
  expect(tables().tableOrders.t1).toMatchObject(sent);
});

test('copies are remembered of the 500 orders that changed last', () => {
  const load = (id: string, updatedAt: string) =>
    tables().loadExistingOrder(id, id, { ...order(id, 'Cake'), updatedAt });
  for (let place = 0; place < 600; place++) {
    load(`order ${place}`, '2');
    load('steady', String(1_000 + place));
  }
  expect(Object.keys(tables().newestCopies)).toHaveLength(500);
  expect([load('steady', '1'), load('order 599', '1')]).toEqual([true, true]);
  expect(tables().newestCopies).toMatchObject({ steady: '1599', 'order 599': '2' });
});

test('a copy that comes late is old, also after a newer one that was not shown, or was the last', () => {
  const copy = (id: string, updatedAt: string, fields: PosOrder = {}) => ({
    ...order(id, updatedAt),
    updatedAt,
    ...fields,
  });
  tables().addItemToTable(tea);
  tables().loadExistingOrder('t1', 'T1', copy('A', '2'));
  expect(tables().loadExistingOrder('t1', 'T1', copy('A', '1'), { byTap: true })).toBe(false);
  expect(tables().loadExistingOrder('t1', 'T1', copy('A', '2'), { byTap: true })).toBe(true);
  tables().loadExistingOrder('t2', 'T2', copy('B', '2', { paymentStatus: 'paid' }));
  expect(tables().loadExistingOrder('t2', 'T2', copy('B', '1'))).toBe(false);
});

test.each<[string | null, string | null, boolean]>([
  ['A', 'local:1', true],
  ['A', null, true],
  ['A', 'B', false],
  [' A ', 'A', true],
  [null, 'B', true],
])('asked for order %p, lines of order %p fit: %p', (requested, held, fits) => {
  expect(localCartMatchesRequestedOrder(requested, held)).toBe(fits);
});
