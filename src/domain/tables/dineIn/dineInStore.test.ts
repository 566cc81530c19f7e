import type { PosOrder } from '@/domain/orders/types';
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
