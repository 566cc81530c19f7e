import { seedId } from '@sandbox/core/seeding';
import { type Bench, type Caller, emptyBooks, openBench } from '@sandbox/testing/bench';
import { QueryClient } from '@tanstack/react-query';
import type { PosOrder } from '@/domain/orders/types';
import type { TableRow } from '@/domain/tables/types';
import { Device, type Person } from '@/testing/devices/device';
import type { Load } from '@/testing/devices/freshModules';
import { Surroundings } from '@/testing/devices/surroundings';
import type { TableInHand } from './tableInHand';

const TABLE = seedId('tables', 1);

const open = (load: Load) => ({
  ...load<typeof import('./openTable')>('@/screens/tables/openTable'),
  ...load<typeof import('./guestOrders')>('@/screens/tables/guestOrders'),
  ...load<typeof import('./freeTable')>('@/screens/tables/freeTable'),
  ...load<typeof import('./tableTickets')>('@/screens/tables/tableTickets'),
  ...load<typeof import('./tableSubject')>('@/screens/tables/tableSubject'),
  ...load<typeof import('@/domain/tables/dineIn/dineInActions')>('@/domain/tables/dineIn/dineInActions'),
  ...load<typeof import('@/domain/tables/dineIn/dineInStorage')>('@/domain/tables/dineIn/dineInStorage'),
  ...load<typeof import('@/domain/tables/dineIn/dineInStore')>('@/domain/tables/dineIn/dineInStore'),
  ...load<typeof import('@/domain/cart/cartStore')>('@/domain/cart/cartStore'),
  ...load<typeof import('@/domain/holds/holdOrderStore')>('@/domain/holds/holdOrderStore'),
  ...load<typeof import('@/domain/billing/posUiStore')>('@/domain/billing/posUiStore'),
  ...load<typeof import('@/domain/notifications/toastStore')>('@/domain/notifications/toastStore'),
  ...load<typeof import('@/domain/tables/dineIn/dineInOverlay')>('@/domain/tables/dineIn/dineInOverlay'),
  ...load<typeof import('@/domain/tables/tableRows')>('@/domain/tables/tableRows'),
  ...load<typeof import('@/screens/dineIn/billAndCollect')>('@/screens/dineIn/billAndCollect'),
  ...load<typeof import('@/domain/orders/acceptedDishes')>('@/domain/orders/acceptedDishes'),
  ...load<typeof import('@/screens/orders/card/acceptFromCard')>('@/screens/orders/card/acceptFromCard'),
  ...load<typeof import('@/domain/onlineOrders/changes')>('@/domain/onlineOrders/changes'),
  ...load<typeof import('@/domain/sync/refusals')>('@/domain/sync/refusals'),
  ...load<typeof import('@/domain/settings/posSettingsStore')>('@/domain/settings/posSettingsStore'),
  ...load<typeof import('@/server/offline/offlineMutationQueue')>('@/server/offline/offlineMutationQueue'),
  ...load<typeof import('@/server/cache/queryClientSingleton')>('@/server/cache/queryClientSingleton'),
});

class Waiter extends Device<ReturnType<typeof open>> {
  protected readonly open = open;
  protected override install = () => this.app.followSignedInRestaurant();
}

let bench: Bench;
let around: Surroundings;
let waiter: Waiter;
let till: Caller;

beforeAll(async () => {
  bench = await openBench();
});

beforeEach(async () => {
  emptyBooks(bench.world, { qrOrderMode: 'SHARED_SEATING', businessDayEnabled: false });
  around = new Surroundings(bench, () => 0.3);
  till = bench.as(2);
  waiter = new Waiter('A', around);
  await waiter.startWork();
  waiter.app.usePosUiStore.getState().openTablePicker();
});

async function guestOrders(name: string, paid = false): Promise<PosOrder> {
  const items = [{ name: 'Masala Chai', quantity: 1 }];
  const body = { via: 'table', tableNumber: '1', customerName: name, items, paid };
  return (await till.post('/__sandbox/guest/order', body)).body.data;
}

/** The table as the picker hands it over, with the order that staff have chosen. */
async function inHand(chosenOrderId?: string): Promise<TableInHand> {
  const rows: TableRow[] = (await till.get('/tables')).body.data;
  const orders: PosOrder[] = (await till.get('/orders?scope=all')).body.data;
  return { row: rows.find(({ _id }) => _id === TABLE)!, orders, chosenOrderId };
}

const staffOrder = async (): Promise<string> => {
  const items = [{ menuItem: 'custom-x', name: 'Soup', price: 90, quantity: 1 }];
  return (await till.post('/orders', { orderType: 'dine-in', tableId: TABLE, items })).body.data._id;
};

const statusOf = (id: string | undefined) =>
  bench.world.orders.everything().find(({ _id }) => _id === id)?.status;
const shown = () => waiter.app.useDineInStore.getState().tableOrders[TABLE];
const ui = () => waiter.app.usePosUiStore.getState();
const type = (name: string) => {
  waiter.app.useDineInStore.getState().selectTable(TABLE, 'T1');
  waiter.app.useDineInStore.getState().addItemToTable({ _id: `custom-${name}`, name, price: 10 });
};
const told = () => waiter.app.useToastStore.getState().queue[0]?.title;
const answer = (text: string) => waiter.app.device.set('dialogs.answer', text);

async function done(work: Promise<unknown>): Promise<void> {
  let isDone = false;
  void work.finally(() => {
    isDone = true;
  });
  while (!isDone) await around.calm();
  await around.advance(1_000);
  await around.calm();
}

test('looking at a guest’s order accepts nothing, and opens that of no other guest', async () => {
  const [first, second] = [await guestOrders('Ravi'), await guestOrders('Asha')];
  const table = await inHand(second._id);
  for (const known of [table.orders, table.orders.slice(0, 1)]) {
    expect(waiter.app.tapOnTile(table.row, known)).toEqual({ opens: 'orders' });
  }
  await done(waiter.app.openTableForAction(table, 'order'));
  expect(shown()).toMatchObject({ orderId: second._id, customerName: 'Asha' });
  expect(ui()).toMatchObject({ showTablePicker: false });
  expect([statusOf(first._id), statusOf(second._id)]).toEqual(['pending', 'pending']);
});

test('an order that can’t be had opens nothing, not another one of the table', async () => {
  await staffOrder();
  const gone = await guestOrders('Ravi');
  const table = { ...(await inHand(gone._id)), orders: [] };
  table.row = { ...table.row, pendingCustomerQrOrder: null };
  bench.world.orders.remove(bench.world.orders.everything().find(({ _id }) => _id === gone._id)!);
  await done(waiter.app.openTableForAction(table, 'order'));
  expect(waiter.dialogs()).toEqual([['Table', 'Failed to load table order. Try again.']]);
  expect([shown(), ui().showTablePicker]).toEqual([undefined, true]);
});

test('a bill shows the order view while lines wait to be sent', async () => {
  const id = await staffOrder();
  type('Y');
  await done(waiter.app.openTableForAction(await inHand(id), 'bill'));
  expect(shown()).toMatchObject({ orderId: id, items: [{ menuItem: { name: 'Y' } }], billGenerated: false });
  expect(ui()).toMatchObject({ showDineInCart: true, dineInCartInitialView: 'order' });
});

test('a set-up pre-order in the cart is kept when a table is opened', async () => {
  const { useCartStore, useHoldOrderStore } = waiter.app;
  const cart = useCartStore.getState();
  cart.setOrderType('pre-order');
  cart.setScheduledAt('2026-03-06T12:00:00Z');
  cart.setPreOrderSetupComplete(true);
  cart.addItem({ _id: 'd1', name: 'Cake', price: 500 });
  await done(waiter.app.confirmTable((await inHand()).row));
  expect(useCartStore.getState()).toMatchObject({ orderType: 'dine-in', items: [] });
  expect(useHoldOrderStore.getState().holdOrders).toMatchObject([{ scheduledAtIso: '2026-03-06T12:00:00Z' }]);
});

test('lines that were only typed open without network', async () => {
  const { row, orders } = await inHand();
  type('Y');
  waiter.app.useDineInStore.getState().selectTable(seedId('tables', 2), 'T2');
  waiter.setOnline(false);
  const { tableOrders } = waiter.app.useDineInStore.getState();
  const [shownRow] = waiter.app.mergeDineInRunningOrdersIntoTables([row], tableOrders);
  expect(waiter.app.tapOnTile(shownRow!, orders)).toEqual({ opens: 'actions', chosenOrderId: null });
  await done(waiter.app.openTableForAction({ row: shownRow!, orders }, 'addItems'));
  expect([waiter.dialogs(), told()]).toEqual([[], 'Table ready']);
  expect(waiter.app.useDineInStore.getState().activeTableId).toBe(TABLE);
});

describe('a guest’s order', () => {
  test('is accepted with what was typed for the table, after a question when that was for another guest', async () => {
    const mine = await staffOrder();
    await done(waiter.app.openTableForAction(await inHand(mine), 'order'));
    type('Y');
    const guest = await guestOrders('Ravi');
    answer('Cancel');
    await done(waiter.app.acceptGuestQrOrderFromTable(await inHand(guest._id), false));
    expect([statusOf(guest._id), shown()?.orderId]).toEqual(['pending', mine]);
    answer('Switch');
    await done(waiter.app.acceptGuestQrOrderFromTable(await inHand(guest._id), false));
    expect([statusOf(guest._id), shown()?.orderId]).toEqual(['confirmed', guest._id]);
    expect(shown()?.items).toMatchObject([{ menuItem: { name: 'Y' } }]);
  });

  test('waits for the network to be accepted, but is never rejected later', async () => {
    const guest = await guestOrders('Ravi');
    const table = await inHand(guest._id);
    waiter.setOnline(false);
    await done(waiter.app.rejectGuestQrOrder(table, 'TABLE_ISSUE'));
    expect(waiter.dialogs().map(([title]) => title)).toEqual(['Could not reject']);
    await done(waiter.app.acceptGuestQrOrderFromTable(table, false));
    expect(waiter.dialogs()).toHaveLength(1);
    expect(shown()?.orderId).toBe(guest._id);
    waiter.setOnline(true);
    await done(waiter.app.flushQueuedMutations());
    expect(statusOf(guest._id)).toBe('confirmed');
  });

  test('is told as rejected when only the reply to that got lost', async () => {
    const guest = await guestOrders('Ravi');
    const rejection = waiter.app.rejectGuestQrOrder(await inHand(guest._id), 'KITCHEN_BUSY');
    await (await around.until(waiter, 'reply to PUT')).go('lost');
    await done(rejection);
    expect([statusOf(guest._id), told(), waiter.dialogs()]).toEqual(['cancelled', 'Order rejected', []]);
  });

  test('that was rejected while its acceptance waited for the network: staff and the kitchen hear of it at once', async () => {
    waiter.keepSettings({ 'tavolex-printer-prefs-v1': { kitchenPrinter: { id: 'k', address: 'tcp://k' } } });
    await waiter.startWork();
    const { acceptGuestQrOrderFromTable, setRefusalListener, tellRefusal } = waiter.app;
    setRefusalListener(tellRefusal);
    const guest = await guestOrders('Ravi');
    const table = await inHand(guest._id);
    answer('Full order KOT');
    await done(waiter.app.printGuestQrKotNow(table));
    waiter.setOnline(false);
    await done(acceptGuestQrOrderFromTable(table, false));
    await till.put(`/orders/${guest._id}/status`, { status: 'cancelled' });
    waiter.setOnline(true);
    await done(waiter.app.flushQueuedMutations());
    expect(waiter.dialogs().at(-1)).toEqual([
      'Could not accept',
      expect.stringContaining('This order is cancelled.'),
    ]);
    expect(around.tickets.map(({ notice }) => notice)).toEqual([undefined, 'CANCELLED - DO NOT PREPARE']);
  });

  const acceptAddition: Record<string, (table: TableInHand) => Promise<unknown>> = {
    'at the table': (table) => waiter.app.acceptGuestQrOrderFromTable(table, false),
    'on the orders tab': ({ orders: [order] }) => waiter.app.acceptFromCard(order!),
    'in Online Orders': ({ orders: [order] }) =>
      waiter.app.changeOnlineOrder(order!, 'accept', 'k').catch(() => undefined),
    'with all others': ({ orders }) => waiter.app.changeOnlineOrders(orders, 'accept', 'k'),
    'for their bill': (table) => {
      const cache = new QueryClient({ defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY } } });
      cache.setQueryData(['tables', 'default'], [table.row]);
      waiter.app.attachQueryClient(cache);
      answer('Accept');
      return waiter.app.openTableForAction(table, 'bill');
    },
  };
  const withAddition = async (): Promise<string> => {
    const { _id: orderId } = await guestOrders('Ravi');
    await till.put(`/orders/${orderId}/status`, { status: 'confirmed' });
    const items = [{ name: 'Filter Coffee', quantity: 2 }];
    await till.post('/__sandbox/guest/add-on', { orderId, items });
    return orderId!;
  };

  test.each(Object.keys(acceptAddition))(
    'whose additions are accepted %s without a network: the kitchen gets their ticket at once',
    async (place) => {
      waiter.keepSettings({
        'tavolex-printer-prefs-v1': { kitchenPrinter: { id: 'k', address: 'tcp://k' } },
      });
      emptyBooks(bench.world, { qrOrderMode: 'SINGLE_ORDER_PER_TABLE' });
      await waiter.startWork();
      const table = await inHand(await withAddition());
      waiter.setOnline(false);
      await done(acceptAddition[place]!(table));
      expect(around.tickets).toMatchObject([
        { items: [{ name: 'Filter Coffee', quantity: 2 }], notice: 'MAY BE PRINTED TWICE - COOK ONCE' },
      ]);
      const toasts = waiter.app.useToastStore.getState().queue.map(({ title }) => title);
      expect(toasts).not.toContain('The kitchen doesn’t know yet');
    },
  );

  test.each(Object.keys(acceptAddition))(
    'whose additions are accepted %s without a network or a printer: staff hear that the kitchen doesn’t know',
    async (place) => {
      emptyBooks(bench.world, { qrOrderMode: 'SINGLE_ORDER_PER_TABLE' });
      await waiter.startWork();
      const table = await inHand(await withAddition());
      waiter.setOnline(false);
      await done(acceptAddition[place]!(table));
      const toasts = waiter.app.useToastStore.getState().queue.map(({ title }) => title);
      expect(toasts).toContain('The kitchen doesn’t know yet');
    },
  );

  test.each([
    ['at the table', 'without'],
    ['on the orders tab', 'without'],
    ['on the orders tab', 'with'],
    ['in Online Orders', 'without'],
    ['in Online Orders', 'with'],
    ['with all others', 'without'],
    ['with all others', 'with'],
  ])(
    'whose additions are accepted %s, %s network, after another till has refused them with its payment: staff hear of the dishes',
    async (place, network) => {
      waiter.app.installAcceptances();
      const orderId = await withAddition();
      const table = await inHand(orderId);
      const pay = () => till.put(`/orders/${orderId}/mark-paid`, { paymentMethod: 'cash' });
      if (network === 'with') await pay();
      else waiter.setOnline(false);
      await done(acceptAddition[place]!(table));
      await pay();
      waiter.setOnline(true);
      await done(waiter.app.flushQueuedMutations());
      expect(waiter.dialogs()).toEqual([
        ['Could not accept', expect.stringMatching(/^Table 1: 2 × Filter Coffee\..*in no order/)],
      ]);
    },
  );

  test('that another tablet has accepted meanwhile isn’t cancelled with the food', async () => {
    const guest = await guestOrders('Ravi');
    const table = await inHand(guest._id);
    await till.put(`/orders/${guest._id}/status`, { status: 'confirmed' });
    await done(waiter.app.rejectGuestQrOrder(table, 'KITCHEN_BUSY'));
    expect(waiter.dialogs()).toEqual([['Could not reject', 'Another device has answered already.']]);
    expect(statusOf(guest._id)).toBe('confirmed');

    const other = await guestOrders('Asha');
    await done(waiter.app.rejectGuestQrOrder(await inHand(other._id), 'KITCHEN_BUSY'));
    expect([statusOf(other._id), told()]).toEqual(['cancelled', 'Order rejected']);
  });

  test('is accepted with all that its ticket brings, also with what the guest has just added', async () => {
    waiter.keepSettings({ 'tavolex-printer-prefs-v1': { kitchenPrinter: { id: 'k', address: 'tcp://k' } } });
    await waiter.startWork();
    const { _id: orderId } = await guestOrders('Ravi');
    const table = await inHand(orderId);
    await till.post('/__sandbox/guest/add-on', { orderId, items: [{ name: 'Filter Coffee', quantity: 2 }] });
    await done(waiter.app.acceptGuestQrOrderFromTable(table, true));
    const printed = around.tickets.map(({ items }) => items.map(({ name }) => name));
    const accepted = bench.world.orders.everything().find(({ _id }) => _id === orderId);
    expect([printed, accepted]).toMatchObject([
      [['Masala Chai', 'Filter Coffee']],
      { status: 'confirmed', guestQrAddOnPending: false },
    ]);
  });

  test('that the server refuses: staff read its reason, also where it speaks of a token', async () => {
    const message = 'Token A003 was cancelled by the guest.';
    const refuse = (path: string, status: number) =>
      till.post('/__sandbox/faults', { path, status, body: { success: false, message } });
    const table = await inHand((await guestOrders('Ravi'))._id);
    const { acceptGuestQrOrderFromTable, freeTableWithoutBill, rejectGuestQrOrder } = waiter.app;
    const steps = [
      () => acceptGuestQrOrderFromTable(table, false),
      () => rejectGuestQrOrder(table, 'KITCHEN_BUSY'),
    ];
    for (const step of steps) {
      await refuse('/orders/*/status', 409);
      await done(step());
    }
    answer('Free table');
    await refuse('/tables/*/free', 409);
    await done(freeTableWithoutBill(table, () => undefined));
    const told = waiter.dialogs().filter(([title]) => String(title).startsWith('Could not'));
    expect(told).toEqual([
      ['Could not accept', message],
      ['Could not reject', message],
      ['Could not free table', message],
    ]);
  });

  test('stays with staff while its ticket can’t be printed first', async () => {
    const guest = await guestOrders('Ravi');
    await done(waiter.app.acceptGuestQrOrderFromTable(await inHand(guest._id), true));
    expect(waiter.dialogs().map(([title]) => title)).toEqual(['KOT not printed']);
    expect([statusOf(guest._id), shown()]).toEqual(['pending', undefined]);
  });
});

describe.each(['SHARED_SEATING', 'SINGLE_ORDER_PER_TABLE'] as const)(
  'a guest who has paid ahead (%s)',
  (mode) => {
    beforeEach(async () => {
      emptyBooks(bench.world, { qrOrderMode: mode, businessDayEnabled: false });
      await waiter.startWork();
    });

    test('at a free table is accepted, and leaves no bill', async () => {
      const { hasGone, subjectOf, tapOnTile } = waiter.app;
      const { _id } = await guestOrders('Ravi', true);
      const found = await inHand();
      const tap = tapOnTile(found.row, found.orders);
      expect(tap).toMatchObject({ opens: 'actions' });
      const table = { ...found, ...tap };
      const subject = subjectOf(table);
      expect([subject, hasGone(table, subject)]).toEqual([{ asks: 'order', orderId: _id }, false]);

      type('Y');
      ui().openTablePicker();
      await done(waiter.app.acceptGuestQrOrderFromTable(table, false));
      expect([statusOf(_id), told(), waiter.dialogs()]).toEqual(['confirmed', 'Order accepted', []]);
      expect([shown()?.orderId, ui()]).toMatchObject([
        null,
        { showTablePicker: true, showDineInCart: false },
      ]);
      expect(
        hasGone(await inHand(tap.opens === 'actions' ? (tap.chosenOrderId ?? undefined) : ''), subject),
      ).toBe(true);
    });

    test('at a table that others have taken leaves them their bill', async () => {
      const { hasGone, subjectOf, tapOnTile } = waiter.app;
      const [mine, guest] = [await staffOrder(), await guestOrders('Ravi', true)];
      const found = await inHand();
      expect(tapOnTile(found.row, found.orders)).toEqual({ opens: 'orders' });
      const [running, waiting] = [await inHand(mine), await inHand(guest._id)];
      expect(
        [running, waiting].map((table) => [subjectOf(table).asks, hasGone(table, subjectOf(table))]),
      ).toEqual([
        [null, false],
        ['order', false],
      ]);
      await done(waiter.app.openTableForAction(running, 'bill'));
      expect([shown(), ui()]).toMatchObject([{ orderId: mine }, { dineInCartInitialView: 'billing' }]);
      await done(waiter.app.acceptGuestQrOrderFromTable(waiting, false));
      expect([statusOf(guest._id), shown()?.orderId, waiter.dialogs()]).toEqual(['confirmed', mine, []]);
    });
  },
);

test('a dish that a guest has just added is cooked and billed only when staff say so', async () => {
  const mine = await staffOrder();
  await done(waiter.app.openTableForAction(await inHand(mine), 'order'));
  await till.post('/__sandbox/guest/add-on', {
    orderId: mine,
    items: [{ name: 'Masala Chai', quantity: 2 }],
  });
  const isWaiting = () =>
    bench.world.orders.everything().find(({ _id }) => _id === mine)?.guestQrAddOnPending;

  answer('Cancel');
  await done(waiter.app.openTableForAction(await inHand(mine), 'bill'));
  expect(waiter.dialogs()).toMatchObject([
    ['New dishes from the guest', expect.stringMatching(/^2 × Masala Chai/)],
  ]);
  expect([isWaiting(), ui().showDineInCart]).toEqual([true, true]);
  answer('Bill without them');
  await done(waiter.app.openTableForAction(await inHand(mine), 'bill'));
  expect([isWaiting(), shown()?.sentItems.length, ui().dineInCartInitialView]).toEqual([true, 1, 'billing']);
  answer('Accept');
  ui().openTablePicker();
  await till.post('/__sandbox/faults', { path: '/orders/*/status', status: 422 });
  await done(waiter.app.openTableForAction(await inHand(mine), 'bill'));
  expect([waiter.dialogs().at(-1)?.[0], ui().showTablePicker]).toEqual(['Could not accept', true]);
  await done(waiter.app.openTableForAction(await inHand(mine), 'bill'));
  expect([isWaiting(), shown()?.sentItems.length]).toEqual([false, 2]);
});

test.each(['free', 'taken by the guests before them'])(
  'guests get their bill while a gateway fails, though their table was last read when it was %s',
  async (state) => {
    emptyBooks(bench.world, { qrOrderMode: 'SINGLE_ORDER_PER_TABLE', businessDayEnabled: false });
    await waiter.startWork();
    const before = state === 'free' ? null : await staffOrder();
    const { row } = await inHand();
    if (before) await till.put(`/orders/${before}/mark-paid`, { paymentMethod: 'cash' });
    const { _id } = await guestOrders('Ravi');
    await till.put(`/orders/${_id}/status`, { status: 'confirmed' });
    // Events have brought the order into the lists.
    const { orders } = await inHand();
    await till.post('/__sandbox/faults', { path: '/*', times: 0, status: 502, body: '<html></html>' });

    const lists = { orders, guestOrders: null };
    const shownRow = () => waiter.app.assembleTableRows([row], lists, new Map(), {})[0]!;
    await done(waiter.app.openTableForAction({ row: shownRow(), orders }, 'bill'));
    expect([waiter.dialogs(), ui().dineInCartInitialView]).toEqual([[], 'billing']);
    const bill = waiter.app.generateTableBill({ tableId: TABLE, tableName: 'T1' });
    await done(bill);
    expect([await bill, shown()]).toMatchObject(['ready', { orderId: _id, sentItems: [{ quantity: 1 }] }]);

    await done(waiter.app.collectOrder(TABLE, 'cash', () => undefined));
    // The lists still have it as unpaid.
    expect(waiter.app.subjectOf({ row: shownRow(), orders }).orderId).not.toBe(_id);
  },
);

test('the ticket of a running order holds also what the server doesn’t have yet', async () => {
  waiter.keepSettings({ 'tavolex-printer-prefs-v1': { kitchenPrinter: { id: 'k', address: 'tcp://k' } } });
  await waiter.startWork();
  const table = await inHand(await staffOrder());
  await done(waiter.app.openTableForAction(table, 'addItems'));
  type('Y');
  waiter.setOnline(false);
  await done(waiter.app.sendLines(TABLE, () => undefined));
  await done(waiter.app.printRunningTableKot(table));
  expect(around.tickets.map(({ items }) => items.map(({ name }) => name))).toEqual([['Soup', 'Y']]);
});

test('a running order’s ticket that brings only a new note doesn’t say that it is printed again', async () => {
  waiter.keepSettings({ 'tavolex-printer-prefs-v1': { kitchenPrinter: { id: 'k', address: 'tcp://k' } } });
  await waiter.startWork();
  const table = await inHand(await staffOrder());
  await done(waiter.app.openTableForAction(table, 'order'));
  for (const notes of ['', 'Peanut allergy', '']) {
    waiter.app.useDineInStore.getState().setCustomerInfo(TABLE, { notes });
    await done(waiter.app.printRunningTableKot(table));
  }
  expect(around.tickets.map(({ notice, customerNotes }) => [notice, customerNotes])).toEqual([
    [undefined, undefined],
    ['REPLACES THE EARLIER TICKET', 'Peanut allergy'],
    ['PRINTED AGAIN', undefined],
  ]);
});

describe('without a network the ticket that staff ask for', () => {
  const MAYBE_TWICE = 'MAY BE PRINTED TWICE - COOK ONCE';
  beforeEach(async () => {
    waiter.keepSettings({ 'tavolex-printer-prefs-v1': { kitchenPrinter: { id: 'k', address: 'tcp://k' } } });
    await waiter.startWork();
  });
  const printed = async (table: TableInHand) => {
    waiter.setOnline(false);
    await done(waiter.app.printRunningTableKot(table));
    return around.tickets.map(({ notice = 'unmarked' }) => notice);
  };

  test('says that another device may print a guest’s order, too', async () => {
    const { _id } = await guestOrders('Ravi');
    await till.put(`/orders/${_id}/status`, { status: 'confirmed' });
    expect(await printed(await inHand(_id))).toEqual([MAYBE_TWICE]);
  });

  test.each([
    ['says that the one which has sent the dishes may have printed them', {}, [MAYBE_TWICE]],
    ['says so, too, where only guests’ tickets are asked for', { guestTicketsOff: true }, [MAYBE_TWICE]],
    ['is mostly the first one where none comes by itself', { printKotOnOrderSave: false }, ['unmarked']],
  ])('%s', async (_what, settings, notices) => {
    waiter.app.usePosSettingsStore.setState(settings);
    expect(await printed(await inHand(await staffOrder()))).toEqual(notices);
  });

  test('is the first one of dishes that the server doesn’t have yet', async () => {
    const table = await inHand();
    waiter.setOnline(false);
    type('Y');
    await done(waiter.app.sendLines(TABLE, () => undefined));
    expect(await printed({ ...table, chosenOrderId: shown()?.orderId })).toEqual(['unmarked']);
  });
});

test('a device that can’t print a guest’s ticket says why, before it asks what to print', async () => {
  const { _id } = await guestOrders('Ravi');
  await done(waiter.app.printGuestOrderTicket(_id!, null, 'table_qr_orders_sheet'));
  expect(waiter.dialogs()).toEqual([['KOT not printed', expect.stringMatching('No kitchen printer')]]);
});

test('a guest’s order that waits is printed as the tablet shows it when the server can’t be asked', async () => {
  waiter.keepSettings({ 'tavolex-printer-prefs-v1': { kitchenPrinter: { id: 'k', address: 'tcp://k' } } });
  await waiter.startWork();
  const table = await inHand((await guestOrders('Ravi'))._id);
  answer('Full order KOT');
  waiter.setOnline(false);
  await done(waiter.app.printGuestQrKotNow(table));
  // The Wi-Fi lives, but nothing comes of it.
  waiter.setOnline(true);
  await till.post('/__sandbox/faults', { path: '/orders/*', times: 0, status: 502 });
  await done(waiter.app.printGuestQrKotNow(table));
  expect(waiter.dialogs().map(([title]) => title)).toEqual(['Print KOT', 'Print KOT']);
  const dishes = [{ name: 'Masala Chai', quantity: 1 }];
  expect(around.tickets).toMatchObject([
    { notice: 'MAY BE PRINTED TWICE - COOK ONCE', customerName: 'Ravi', tableName: 'T1', items: dishes },
    { notice: 'PRINTED AGAIN', items: dishes },
  ]);
});

test('a table whose bill is out says so before anybody looks for a dish', async () => {
  const mine = await staffOrder();
  await done(waiter.app.openTableForAction(await inHand(mine), 'order'));
  waiter.app.useDineInStore.getState().markBillGenerated(TABLE);
  ui().openTablePicker();
  await done(waiter.app.openTableForAction(await inHand(mine), 'addItems'));
  expect(waiter.dialogs().map(([title]) => title)).toEqual(['Bill already generated']);
  expect(ui().showTablePicker).toBe(true);
});

test('whoever signs in next finds no open table, nor what a notification asked of another restaurant', async () => {
  const request = { orderId: 'a'.repeat(24), tableName: '1' };
  const signIn = async (person: Person) => {
    await waiter.signIn(person);
    await around.calm();
    const { showDineInCart, showTablePicker, pendingQrOrdersNav } = ui();
    return [showDineInCart, showTablePicker, pendingQrOrdersNav];
  };
  ui().openDineInCart('billing');
  ui().setPendingQrOrdersNav(request);
  expect(await signIn(2)).toEqual([false, false, request]);
  expect(await signIn('theirs')).toEqual([false, false, null]);
});

test('freeing a table frees the order that staff see, after a question', async () => {
  const [mine, guest] = [await staffOrder(), await guestOrders('Ravi')];
  const onFreed = jest.fn();
  answer('Cancel');
  await done(waiter.app.freeTableWithoutBill(await inHand(mine), onFreed));
  expect([statusOf(mine), onFreed.mock.calls]).toEqual(['confirmed', []]);
  answer('Free table');
  await done(waiter.app.freeTableWithoutBill(await inHand(mine), onFreed));
  expect([statusOf(mine), statusOf(guest._id)]).toEqual(['cancelled', 'pending']);
  expect(onFreed).toHaveBeenCalledTimes(1);
  // The other guest still sits at the table, so it isn't "freed".
  expect(told()).toBe('Order cancelled');
});

test.each([
  ['from this device', { kitchenPrinter: { id: 'k', address: 'tcp://k' } }, ['CANCELLED - DO NOT PREPARE']],
  ['from whoever reads that it doesn’t know', {}, []],
])('without a network the kitchen hears of a freed table %s', async (_from, printers, notices) => {
  waiter.keepSettings({ 'tavolex-printer-prefs-v1': printers });
  await waiter.startWork();
  const table = await inHand(await staffOrder());
  waiter.setOnline(false);
  answer('Free table');
  await done(waiter.app.freeTableWithoutBill(table, () => undefined));
  expect(around.tickets.map(({ notice }) => notice)).toEqual(notices);
  const titles = waiter.app.useToastStore.getState().queue.map(({ title }) => title);
  expect(titles.includes('The kitchen doesn’t know yet')).toBe(notices.length === 0);
});

test('without a network the kitchen hears of a freed table though the ticket of its dishes is still being printed', async () => {
  waiter.keepSettings({ 'tavolex-printer-prefs-v1': { kitchenPrinter: { id: 'k', address: 'tcp://k' } } });
  await waiter.startWork();
  const table = await inHand();
  waiter.setOnline(false);
  type('Y');
  await done(waiter.app.sendLines(TABLE, () => new Promise(() => undefined)));
  answer('Free table');
  await done(waiter.app.freeTableWithoutBill(table, () => undefined));
  expect(around.tickets.map(({ notice }) => notice)).toEqual(['CANCELLED - DO NOT PREPARE']);
});

test('without a network the kitchen isn’t told of dishes that it never had', async () => {
  const table = await inHand();
  waiter.setOnline(false);
  type('Y');
  await done(waiter.app.sendLines(TABLE, () => undefined));
  answer('Free table');
  await done(waiter.app.freeTableWithoutBill(table, () => undefined));
  expect(told()).toBe('Table freed');
});

test('without a network the kitchen isn’t told of a freed table whose guest nobody had accepted', async () => {
  waiter.keepSettings({ 'tavolex-printer-prefs-v1': { kitchenPrinter: { id: 'k', address: 'tcp://k' } } });
  await waiter.startWork();
  const table = await inHand((await guestOrders('Ravi'))._id);
  waiter.setOnline(false);
  answer('Free table');
  await done(waiter.app.freeTableWithoutBill(table, () => undefined));
  expect([around.tickets.length, told()]).toEqual([0, 'Table freed']);
});

test('whoever frees a table is asked again when a colleague has sent more meanwhile', async () => {
  const mine = await staffOrder();
  const freeing = waiter.app.freeTableWithoutBill(await inHand(mine), () => undefined);
  await around.calm();
  const items = [{ menuItem: 'custom-t', isCustom: true, customName: 'Tikka', quantity: 2, price: 90 }];
  await till.post(`/orders/${mine}/add-items`, { items });
  answer('Free table');
  await done(freeing);
  expect(waiter.dialogs()).toEqual([
    ['Free this table?', expect.stringMatching('without a bill')],
    ['Free this table?', expect.stringMatching(': 2 × Tikka')],
  ]);
  expect(statusOf(mine)).toBe('cancelled');
});

test('a table whose bill was paid while staff were asked isn’t told to be freed without one', async () => {
  const mine = await staffOrder();
  const onFreed = jest.fn();
  const freeing = waiter.app.freeTableWithoutBill({ ...(await inHand()), chosenOrderId: null }, onFreed);
  await around.calm();
  await till.put(`/orders/${mine}/mark-paid`, { paymentMethod: 'cash' });
  answer('Free table');
  await done(freeing);
  expect([onFreed.mock.calls, told()]).toEqual([[], 'Order has ended']);
});

test('a table that others have taken while staff were asked isn’t freed', async () => {
  const mine = await staffOrder();
  await done(waiter.app.openTableForAction(await inHand(mine), 'order'));
  const table = { ...(await inHand()), chosenOrderId: null };
  const onFreed = jest.fn();
  const freeing = waiter.app.freeTableWithoutBill(table, onFreed);
  await around.calm();
  await till.put(`/orders/${mine}/mark-paid`, { paymentMethod: 'cash' });
  const next = await staffOrder();
  waiter.app.useDineInStore.getState().releaseTableSessionForPaidOrder(TABLE, mine);
  const order = bench.world.orders.everything().find(({ _id }) => _id === next);
  waiter.app.useDineInStore.getState().loadExistingOrder(TABLE, 'T1', order as unknown as PosOrder);
  answer('Free table');
  await done(freeing);
  expect([statusOf(next), onFreed.mock.calls, told()]).toEqual(['confirmed', [], 'Order has ended']);
});
