/*
 * Runs the printer code against the sandbox, which records the calls to the printer module and can
 * be told to fail or to answer in a given way. The tests cover the connection and its fallback,
 * the choice of printer for bills and tickets, the stored kitchen list, the conversion of server
 * rows and the bridge's answers. Store and connection are shared by all tests, so both are put
 * back before each one.
 */
import { sandbox } from '@/platform/sandbox';
import { printerAnswerOf } from './answers';
import { disconnectBillingPrinter } from './billingPrinter';
import { PrinterBridge } from './bridge';
import { printersForKitchen, resolveBillingAddress, resolveKitchenAddress } from './choice';
import { askPrinter, printerConnection } from './connection';
import { kitchenPrintersFromRows } from './kitchenPrinters';
import { addressOfPrinter, usePrinterPrefsStore as printers } from './printerPrefsStore';
import type { KotPrintParams, PrinterConfig } from './types';

const printer = (id: string, rest: Partial<PrinterConfig> = {}): PrinterConfig => ({
  id,
  address: id,
  name: id,
  ...rest,
});
/**
 * Taken once at load, before a test has changed anything; it holds the store's actions too, which
 * a replacing setState would otherwise lose.
 */
const initial = printers.getState();
/**
 * Addresses in the order in which the module was asked to connect, failed attempts included.
 */
const connected = () =>
  sandbox.calls.filter(({ name }) => name === 'printer.connect').map(({ args }) => args[0]);
const connection = () => [printerConnection.getState(), printerConnection.getAddress()];

beforeEach(async () => {
  sandbox.reset();
  printers.setState(initial, true);
  // The connection lives outside the store and needs its own way back to idle. The reset before it
  // lifts failures left by the last test, the one after it forgets the disconnect call itself.
  await printerConnection.disconnect();
  sandbox.reset();
});

test('two requests for one printer share a connect; another printer gets its own answer', async () => {
  expect(await printerConnection.ensureConnected()).toBe(false);
  // The last argument limits the failure to one connect, so it hits 'kitchen' and spares
  // 'billing'.
  sandbox.fail('printer.connect', 'off', 1);
  const answers = [' kitchen ', 'kitchen', 'billing'].map((address) =>
    printerConnection.ensureConnected(address),
  );
  // Checked before anything is awaited: the latest request already owns the state while the
  // earlier one is still pending.
  expect(connection()).toEqual(['connecting', 'billing']);
  expect(await Promise.all(answers)).toEqual([false, false, true]);
  // Three requests, two connects: ' kitchen ' is trimmed and joins the attempt for 'kitchen', so
  // both get its false.
  expect(connected()).toEqual(['kitchen', 'billing']);
  expect(connection()).toEqual(['connected', 'billing']);

  sandbox.fail('printer.connect', 'off');
  expect(await printerConnection.ensureConnected()).toBe(false);
  // A failed ensureConnected drops the state to idle but keeps the address, unlike a failed
  // connect, which ends with ''.
  expect(connection()).toEqual(['idle', 'billing']);
});

test('how each printer answered last is known by its address, whatever another one did since', async () => {
  const reached = (address: string) => printerAnswerOf(address)?.isReached;
  await askPrinter('aa:bb');
  sandbox.fail('printer.printSimpleTest', 'off', 1);
  await PrinterBridge.printSimpleTest('lan://10.0.0.7');
  expect([reached('AA:BB'), reached('tcp://10.0.0.7:9100'), reached('unknown')]).toEqual([
    true,
    false,
    undefined,
  ]);
  // Asking a printer and printing a test page leave the shared connection alone.
  expect(connection()).toEqual(['idle', '']);
});

test('letting go of the billing printer leaves the kitchen its own', async () => {
  const disconnected = () =>
    sandbox.calls.filter(({ name }) => name === 'printer.disconnect').map(({ args }) => args[0]);
  printers.setState({ billingPrinter: printer('billing'), kitchenPrinter: printer('kitchen') });
  await printerConnection.ensureConnected('kitchen');
  await disconnectBillingPrinter();
  expect([disconnected(), connection()]).toEqual([['billing'], ['connected', 'kitchen']]);

  // Now both uses share one printer. The preference is cleared, but no second disconnect is sent,
  // since that would cut off the kitchen.
  printers.setState({ billingPrinter: printer('kitchen') });
  await disconnectBillingPrinter();
  expect([disconnected(), printers.getState().billingPrinter]).toEqual([['billing'], null]);
});

test('a chosen printer that doesn’t answer gives way to the other one', async () => {
  const seen = jest.fn();
  const stop = printerConnection.subscribe(seen);
  sandbox.fail('printer.connect', 'first is off', 1);
  await printerConnection.connect('first', 'second');
  expect(connection()).toEqual(['connected', 'second']);
  // Counts the notices for the whole handover from 'first' to 'second', so an extra or a lost
  // state change shows up here.
  expect(seen).toHaveBeenCalledTimes(3);
  stop();

  // Without a count the failure lasts, so the second address fails as well and connect rejects.
  sandbox.fail('printer.connect', 'off');
  await expect(printerConnection.connect('first', 'second')).rejects.toThrow('off');
  expect(connection()).toEqual(['idle', '']);
  // A blank address resolves quietly and never gets to the module.
  await printerConnection.connect('  ');
  expect(connected()).not.toContain('');
});

test('bills go to the billing printer, whoever was connected last; tickets to their kitchen’s', async () => {
  expect([resolveBillingAddress(), resolveKitchenAddress()]).toEqual([null, null]);
  await printerConnection.ensureConnected('last');
  // With nothing saved, the last connected printer serves both uses.
  expect([resolveBillingAddress(), resolveKitchenAddress('bar')]).toEqual(['last', 'last']);
  // An empty address falls back to the id. The saved billing printer now beats the last connected
  // one, for tickets too.
  printers.getState().setBillingPrinter({ ...printer('bill-id'), address: '' });
  expect([resolveBillingAddress(), resolveKitchenAddress()]).toEqual(['bill-id', 'bill-id']);
  expect(printersForKitchen('bar').map(addressOfPrinter)).toEqual(['bill-id']);

  printers.getState().setKitchenPrinter(printer('device'));
  printers
    .getState()
    .setKitchenPrinters([
      printer('backup', { kitchenId: 'bar', isBackup: true }),
      printer('second', { kitchenId: 'bar' }),
      printer('first', { kitchenId: 'bar', isDefault: true }),
      printer('oven', { kitchenId: 'main' }),
    ]);
  // 'bar' takes its default printer although it is listed last. 'sweets' has none of its own and,
  // like null, gets the device's kitchen printer, which goes before the billing printer.
  expect(['bar', 'main', 'sweets', null].map(resolveKitchenAddress)).toEqual([
    'first',
    'oven',
    'device',
    'device',
  ]);
  // Default first, then the plain one, then the backup, and the device's own printer at the very
  // end.
  expect(printersForKitchen('bar').map(addressOfPrinter)).toEqual(['first', 'second', 'backup', 'device']);
});

test('a kitchen’s printers are told by kitchen and address', () => {
  const { upsertKitchenPrinter, removeKitchenPrinter } = printers.getState();
  const list = () => printers.getState().kitchenPrinters.map(({ kitchenId, name }) => `${kitchenId} ${name}`);
  upsertKitchenPrinter(printer('a', { kitchenId: 'bar' }));
  upsertKitchenPrinter(printer('b', { kitchenId: 'bar' }));
  upsertKitchenPrinter(printer('a', { kitchenId: 'main' }));
  // ' bar' counts as 'bar', so this replaces the first entry. The new one goes to the end and
  // keeps its kitchenId as given, space included.
  upsertKitchenPrinter(printer('a', { kitchenId: ' bar', name: 'new' }));
  expect(list()).toEqual(['bar b', 'main a', ' bar new']);
  removeKitchenPrinter('bar', 'b');
  expect(list()).toEqual(['main a', ' bar new']);
  // Without an id the whole kitchen is emptied, the entry saved as ' bar' too; 'main' keeps its
  // printer at the same address 'a'.
  removeKitchenPrinter('bar');
  expect(list()).toEqual(['main a']);
});

test('the server’s rows become printers', () => {
  const kitchenId = { _id: 'k1', name: 'Bar' };
  // Odd values fall back: 0 copies become 1, a width of 76 becomes 80, and isBackup: 1 is false
  // because only true counts. The last three rows lack a kitchen, an address or a record and
  // vanish.
  expect(
    kitchenPrintersFromRows([
      {
        kitchenId,
        printerMac: ' AA:01 ',
        printerType: 'bluetooth',
        paperWidth: '58',
        copies: 0,
        isBackup: 1,
      },
      { kitchenId: 'k2', printerMac: '192.168.1.9', printerName: 'Oven', paperWidth: 76, isDefault: true },
      { kitchenId: null, printerMac: 'AA:02' },
      { kitchenId, printerMac: '' },
      null,
    ]),
  ).toEqual([
    {
      id: 'AA:01',
      address: 'AA:01',
      name: 'Kitchen printer',
      kitchenId: 'k1',
      kitchenName: 'Bar',
      copies: 1,
      paperWidth: 58,
      isDefault: false,
      isBackup: false,
      connectionType: 'bluetooth',
    },
    expect.objectContaining({ kitchenId: 'k2', name: 'Oven', paperWidth: 80, connectionType: 'lan' }),
  ]);
});

describe('the bridge', () => {
  // Empty jobs will do, as only their number matters for the totals.
  const jobs = Array<KotPrintParams>(3).fill({} as KotPrintParams);
  const none = { success: false, total: 0, succeeded: 0, failed: 0 };

  test('makes sense of sparse answers and turns a failed print into an answer', async () => {
    sandbox.set('printer.getPairedDevices', {
      devices: [
        { id: 'x', bonded: 'yes' },
        { name: 'P', bonded: true },
      ],
    });
    // An id alone serves as address too, and a bonded that isn't a boolean is left out rather than
    // read as true.
    expect(await PrinterBridge.getPairedDevices()).toEqual({
      devices: [
        { name: 'Unknown device', address: 'x', id: 'x' },
        { name: 'P', address: '', id: '', bonded: true },
      ],
    });
    sandbox.set('printer.printMultiKOT', { success: true, succeeded: 2 });
    // The missing counts come from the jobs: 3 sent less 2 succeeded makes 1 failed.
    expect(await PrinterBridge.printMultiKOT(jobs)).toEqual({
      success: true,
      total: 3,
      succeeded: 2,
      failed: 1,
    });
    // The sandbox would still answer with 2 succeeded; an empty list gives zeros all the same.
    expect(await PrinterBridge.printMultiKOT([])).toEqual(none);
    sandbox.fail('printer.printMultiKOT', 'off');
    expect(await PrinterBridge.printMultiKOT(jobs)).toEqual({ ...none, total: 3, failed: 3 });
    sandbox.fail('printer.discoverDevices', 'Bluetooth permission not granted');
    // A search passes its error on, unlike a print, so that the caller can tell a refusal from
    // finding nothing.
    await expect(PrinterBridge.discoverDevices()).rejects.toThrow('not granted');
  });

  test('answers for a build without the module', async () => {
    // Naming printBill alone is enough for all the calls below to get their fallback answers.
    sandbox.set('printer.missing', ['printBill']);
    expect([
      await PrinterBridge.isBluetoothEnabled(),
      await PrinterBridge.openBluetoothSettings(),
      await PrinterBridge.discoverDevices(),
      await PrinterBridge.printSimpleTest('x'),
      await PrinterBridge.printMultiKOT(jobs),
      await PrinterBridge.consumePendingQrNotificationAction(),
    ]).toEqual([
      { enabled: false, available: false },
      false,
      { devices: [] },
      { success: false },
      { ...none, total: 3, failed: 3 },
      null,
    ]);
    // Connecting resolves without an error here, and the empty call list shows that nothing
    // reached the module.
    await PrinterBridge.connectPrinter('x');
    expect(sandbox.calls).toEqual([]);
  });
});
