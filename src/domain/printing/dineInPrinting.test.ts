import type { PosOrderItem } from '@/domain/orders/types';
import { PrinterBridge } from '@/domain/printers/bridge';
import { printerConnection } from '@/domain/printers/connection';
import { usePrinterPrefsStore as printers } from '@/domain/printers/printerPrefsStore';
import type { KotPrintParams, PrinterConfig } from '@/domain/printers/types';
import { usePosSettingsStore as settings } from '@/domain/settings/posSettingsStore';
import { sandbox } from '@/platform/sandbox';
import { pause } from '@/utils/pause';
import { type DineInKotRequest, printDineInBillAsync, printDineInKotAsync } from './dineInPrinting';
import { MAY_COME_TWICE, notePrintedTicket } from './printedTickets';
import { executeCounterPrintFlow, executeKotOnly } from './printFlow';

jest.mock('@/server/http/client', () => ({
  apiClient: { get: jest.fn(async () => ({ data: {} })), post: jest.fn(async () => ({ data: {} })) },
}));

const initial = { settings: settings.getState(), printers: printers.getState() };
const printer = (address: string, rest: Partial<PrinterConfig> = {}): PrinterConfig => ({
  id: address,
  address: `tcp://${address}`,
  name: address,
  ...rest,
});

const naan: PosOrderItem = { menuItem: { name: 'Naan', price: 40 }, price: 45, quantity: 2, notes: 'crisp' };
const beer: PosOrderItem = { name: 'Beer', quantity: 1, kitchenId: 'bar', kitchenName: 'Bar' };

beforeEach(async () => {
  jest.useFakeTimers({ now: 1_700_000_000_000 });
  sandbox.reset();
  settings.setState(initial.settings, true);
  printers.setState(initial.printers, true);
  await printerConnection.disconnect();
  printers.getState().setBillingPrinter(printer('till'));
  printers.getState().setKitchenPrinter(printer('kitchen'));
  printers.getState().setKitchenPrinters([printer('bar', { kitchenId: 'bar', paperWidth: 58 })]);
});
afterAll(() => jest.useRealTimers());

const sent = (operation: string) =>
  sandbox.calls.filter(({ name }) => name === `printer.${operation}`).map(({ args }) => args[0]);
const tickets = () => sent('printKOT') as KotPrintParams[];
const where = () =>
  tickets().map(({ address, items }) => `${address.slice(6)}: ${items.map(({ name }) => name)}`);

async function send(request: Partial<DineInKotRequest> = {}) {
  const printing = printDineInKotAsync({ lines: [naan], orderLabel: 'local:order-abc123', ...request });
  await jest.runAllTimersAsync();
  return (await printing).success;
}

test('a ticket carries what the kitchen needs and nothing blank', async () => {
  const request = { tableName: 'T5', customerName: ' Asha ', customerNotes: ' ', extensionNo: 0 };
  expect(await send({ ...request, lines: [naan, { ...beer, kitchenId: '', quantity: 0 }] })).toBe(true);
  expect(tickets()).toEqual([
    {
      address: 'tcp://kitchen',
      paperWidth: 42,
      orderNumber: 'local:order-abc123',
      tokenNumber: 'ABC123',
      tableName: 'T5',
      customerName: 'Asha',
      items: [{ name: 'Naan', quantity: 2, price: 45, notes: 'crisp' }],
    },
  ]);
  expect([await send({ lines: [] }), await send({ copies: 3 })]).toEqual([true, true]);
  expect(tickets()).toHaveLength(4);
});

test('each kitchen gets its lines on its own printer and paper', async () => {
  expect(await send({ lines: [beer] })).toBe(true);
  expect(await send({ lines: [naan, beer] })).toBe(true);
  expect(where()).toEqual(['bar: Beer', 'kitchen: Naan', 'bar: Beer']);
  expect(tickets().map(({ paperWidth, kitchenName }) => [paperWidth, kitchenName])).toEqual([
    [32, undefined],
    [42, undefined],
    [32, 'Bar'],
  ]);
});

test('a kitchen without a printer fails its own ticket only, and only when it has something to cook', async () => {
  printers.getState().setKitchenPrinter(null);
  printers.getState().setBillingPrinter(null);
  await printerConnection.disconnect();
  expect(await send({ lines: [naan, beer] })).toBe(false);
  expect(await send({ lines: [{ ...naan, quantity: 0 }, beer] })).toBe(true);
  expect(where()).toEqual(['bar: Beer', 'bar: Beer']);
});

test('of a divided order, a kitchen whose printer is off is tried five times and holds up no other', async () => {
  printers.getState().setKitchenPrinter(printer('bar'));
  printers
    .getState()
    .setKitchenPrinters([printer('bar', { kitchenId: 'bar' }), printer('oven', { kitchenId: 'oven' })]);
  const tries: string[] = [];
  const start = Date.now();
  const print = jest.spyOn(PrinterBridge, 'printKOT').mockImplementation(async ({ address, orderNumber }) => {
    tries.push(`${orderNumber} on ${address.slice(6)} after ${(Date.now() - start) / 1_000} s`);
    return { success: address !== 'tcp://bar' };
  });
  const lines = [beer, { ...naan, kitchenId: 'oven' }];
  const orders = ['A', 'B'].map((orderLabel) => printDineInKotAsync({ lines, orderLabel }));
  await jest.advanceTimersByTimeAsync(110_000);
  expect(await orders[0]).toEqual({ success: false });
  expect(tries.filter((text) => text.startsWith('A'))).toEqual([
    'A on bar after 0 s',
    'A on oven after 0 s',
    'A on bar after 5 s',
    'A on bar after 20 s',
    'A on bar after 50 s',
    'A on bar after 110 s',
  ]);
  expect(tries).toContain('B on oven after 0 s');
  await jest.runAllTimersAsync();
  print.mockRestore();
});

test('a ticket that somebody prints by hand between two of its tries says that it comes again', async () => {
  const order = { lines: [naan], orderLabel: 'A', orderKey: 'order-a' };
  sandbox.fail('printer.printKOT', 'off', 1);
  const ticket = printDineInKotAsync({ ...order, kotTrigger: 'serverPush' });
  await jest.advanceTimersByTimeAsync(100);
  expect(await send({ ...order, kotTrigger: 'manual' })).toBe(true);
  expect(await ticket).toMatchObject({ success: true });
  expect(tickets().map(({ notice }) => notice)).toEqual([undefined, undefined, 'PRINTED AGAIN']);
});

test('a ticket that staff ask for while the counter’s own one is coming out says that it is printed again', async () => {
  const notices: unknown[] = [];
  const print = jest.spyOn(PrinterBridge, 'printKOT').mockImplementation(async ({ notice }) => {
    await pause(3_000);
    notices.push(notice);
    return { success: true };
  });
  const items = [{ name: 'Naan', quantity: 2, notes: 'crisp' }];
  const sale = executeCounterPrintFlow({
    wantBill: false,
    wantKot: true,
    billParams: null,
    kotParams: { address: 'tcp://kitchen', orderNumber: '7', items } as KotPrintParams,
    onPrinted: () => void notePrintedTicket({ orderKey: 'sale-7', items }),
  });
  await send({ orderKey: 'sale-7', kotTrigger: 'manual' });
  await sale;
  expect(notices).toEqual([undefined, 'PRINTED AGAIN']);
  print.mockRestore();
});

let orders = 0;

test.each<[string, PosOrderItem[], string | undefined, string | undefined]>([
  ['with one more dish replaces the first', [naan, beer], undefined, 'REPLACES THE EARLIER TICKET'],
  ['with one more of a dish, too', [naan, naan], undefined, 'REPLACES THE EARLIER TICKET'],
  ['that is no different comes again', [naan], undefined, 'PRINTED AGAIN'],
  ['has nothing to do with it if the dishes are others', [{ ...beer, kitchenId: '' }], undefined, undefined],
  ['with an addition leaves the first one to be cooked', [naan, beer], 'sent-2', undefined],
])('once a table’s order is on paper, the next ticket %s', async (_what, lines, ticketKey, notice) => {
  printers.getState().setKitchenPrinters([]);
  orders += 1;
  const order = { orderKey: `table-${orders}` };
  const inOneKitchen = lines.map((line) => ({ ...line, kitchenId: '' }));
  await send({ ...order, lines: [naan], ticketKey: 'sent-1', isFirst: true });
  await send({ ...order, lines: inOneKitchen, ticketKey, kotTrigger: 'manual' });
  expect(tickets().map((ticket) => ticket.notice)).toEqual([undefined, notice]);
});

test('a ticket that replaces the first one also warns of its new dishes, which another device may bring', async () => {
  const order = { orderKey: 'guest-1', notice: MAY_COME_TWICE };
  await send({ ...order, lines: [naan], ticketKey: 'guest-1:NEW', isFirst: true });
  for (const _time of [1, 2]) await send({ ...order, lines: [naan, naan], kotTrigger: 'manual' });
  expect(tickets().map(({ notice }) => notice)).toEqual([
    MAY_COME_TWICE,
    `REPLACES THE EARLIER TICKET. ${MAY_COME_TWICE}`,
    'PRINTED AGAIN',
  ]);
});

test('a dish that two kitchens cook is news for both, until the ticket is printed again', async () => {
  // Of the same name: one comes from the bar.
  const lines = [naan, { ...naan, kitchenId: 'bar' }];
  printers.getState().setKitchenPrinters([printer('kitchen', { kitchenId: 'bar' })]);
  for (const ticketKey of [undefined, 'sent-1']) {
    const request = { lines, orderKey: `order-${ticketKey}`, ticketKey, isFirst: true };
    expect([await send(request), await send(request)]).toEqual([true, true]);
    const again = 'PRINTED AGAIN';
    const notices = tickets().map(({ notice }) => notice);
    expect(notices.slice(-4)).toEqual([undefined, undefined, again, again]);
  }
});

test('a copy that jams is printed alone, on the kitchen’s backup printer when there is one', async () => {
  const oven = (address: string, isBackup: boolean) => printer(address, { kitchenId: 'oven', isBackup });
  printers.getState().setKitchenPrinter(null);
  printers.getState().setKitchenPrinters([oven('spare', true), oven('oven', false)]);
  const papers: string[] = [];
  const print = jest.spyOn(PrinterBridge, 'printKOT').mockImplementation(async ({ address }) => {
    const success = papers.length === 0 || address === 'tcp://spare';
    if (success) papers.push(address.slice(6));
    return { success };
  });
  expect(await send({ lines: [{ ...naan, kitchenId: 'oven' }], copies: 2 })).toBe(true);
  expect(papers).toEqual(['oven', 'spare']);
  print.mockRestore();
});

test('with two kitchens and two copies, a jam at the second makes no third paper', async () => {
  const papers: string[] = [];
  let jams = 1;
  const print = jest.spyOn(PrinterBridge, 'printKOT').mockImplementation(async ({ address }) => {
    if (address === 'tcp://bar' && papers.includes('bar') && jams-- > 0) return { success: false };
    papers.push(address.slice(6));
    return { success: true };
  });
  printers.getState().setKitchenPrinters([printer('bar', { kitchenId: 'bar' })]);
  expect(await send({ lines: [naan, beer], copies: 2 })).toBe(true);
  expect(papers.filter((address) => address === 'bar')).toHaveLength(1);
  expect(papers.filter((address) => address === 'kitchen')).toHaveLength(3);
  print.mockRestore();
});

test('what switched-off tickets answer depends on who wanted them', async () => {
  settings.setState({ printKotOnOrderSave: false });
  expect([await send(), await send({ kotTrigger: 'manual' })]).toEqual([true, true]);
  expect(tickets()).toHaveLength(1);
  settings.setState({ kotEnabled: false });
  const triggers = ['default', 'acceptAuto', 'manual', 'serverPush'] as const;
  const answers = [];
  for (const kotTrigger of triggers) answers.push(await send({ kotTrigger }));
  expect(answers).toEqual([true, true, false, false]);
  expect(tickets()).toHaveLength(1);
});

test('a Bluetooth printer needs Android’s permission; tickets that print by themselves don’t ask for it', async () => {
  sandbox.set('permissions.BLUETOOTH_SCAN', 'denied');
  expect(await send()).toBe(true);
  printers.getState().setKitchenPrinter({ id: 'AA:01', address: 'AA:01', name: 'K' });
  expect([await send({ kotTrigger: 'serverPush' }), await send({ lines: [naan, beer] })]).toEqual([
    false,
    false,
  ]);
  expect(where()).toEqual(['kitchen: Naan', 'bar: Beer']);
  expect(sandbox.calls.filter(({ name }) => name === 'dialogs.alert')).toHaveLength(1);
});

describe('a table’s bill', () => {
  const bill = { orderId: '64b000000000000000abcdef', tableName: 'T5', totalAmount: 90, lines: [naan] };
  const payment = async (orderId = bill.orderId, totalAmount = bill.totalAmount) => {
    const printing = printDineInBillAsync({ ...bill, orderId, totalAmount });
    await jest.runAllTimersAsync();
    return printing;
  };
  const dialogs = () =>
    sandbox.calls.filter(({ name }) => name.startsWith('dialogs')).map(({ args }) => args[0]);
  const skipped = { success: true, skipped: true };

  test('comes once a minute, on the billing printer, also when a ticket is printing', async () => {
    await printerConnection.ensureConnected('tcp://kitchen');
    const ticket = executeKotOnly({} as KotPrintParams, { copies: 1, interactive: false });
    expect(await Promise.all([payment(), payment()])).toEqual([{ success: true }, skipped]);
    await ticket;
    expect(sent('printBill')).toEqual([
      expect.objectContaining({
        address: 'tcp://till',
        billNumber: 'ABCDEF',
        orderType: 'dine-in',
        totalAmount: 90,
        tableName: 'T5',
        items: [{ name: 'Naan', quantity: 2, price: 45, notes: 'crisp' }],
      }),
    ]);
    jest.setSystemTime(Date.now() + 59_000);
    expect(await payment()).toEqual(skipped);
    // Another tablet has added a dish.
    expect([await payment('b9', 90), await payment('b9', 135)]).toEqual([
      { success: true },
      { success: true },
    ]);
    jest.setSystemTime(Date.now() + 1_001);
    expect(await payment()).toEqual({ success: true });
    await payment(' ab1 ');
    await payment('');
    await payment('');
    expect(sent('printBill').map((sentBill) => (sentBill as { billNumber: string }).billNumber)).toEqual([
      'ABCDEF',
      'B9',
      'B9',
      'ABCDEF',
      'AB1',
      'ORDER',
      'ORDER',
    ]);
  });

  test('follows the settings when it is paid and prints in any case when the table asks for it', async () => {
    settings.setState({ printOnPayment: false });
    expect(await payment('b1')).toEqual(skipped);
    settings.setState({ printOnPayment: true, autoPrintBill: false });
    expect(await payment('b1')).toEqual(skipped);
    expect(await printDineInBillAsync({ ...bill, orderId: 'b1', when: 'generate' })).toEqual({
      success: true,
    });
  });

  test('comes at each tap of somebody who asks for it', async () => {
    const ask = () => printDineInBillAsync({ ...bill, orderId: 'a1', when: 'again' });
    expect(await payment('a1')).toEqual({ success: true });
    expect([await ask(), await ask()]).toEqual([{ success: true }, { success: true }]);
    expect(await Promise.all([ask(), ask()])).toEqual([{ success: true }, skipped]);
    jest.setSystemTime(Date.now() - 3_600_000);
    expect([await ask(), await payment('a1')]).toEqual([{ success: true }, skipped]);
    expect(sent('printBill')).toHaveLength(5);
  });

  test('is a receipt, as in the books, where counter sales are taxed', async () => {
    await payment('c1');
    expect(sent('printBill').at(-1)).toMatchObject({ receiptType: 'customer_receipt', includeGST: false });
  });

  test('that can’t be printed is told, and the next try isn’t held back', async () => {
    sandbox.fail('printer.connect', 'off', 1);
    expect(await payment('b2')).toEqual({ success: false });
    expect(dialogs()).toEqual(['Bill not printed']);
    sandbox.fail('printer.printBill', 'off', 2);
    sandbox.set('dialogs.answer', 'Retry');
    expect(await payment('b2')).toEqual({ success: false });
    expect(dialogs().slice(1)).toEqual(['Bill print failed', 'Bill not printed']);
    expect(await payment('b2')).toEqual({ success: true });

    printers.getState().setBillingPrinter(null);
    await printerConnection.disconnect();
    expect(await payment('b3')).toEqual({ success: false });
  });
});
