/*
 * Sends bills and kitchen tickets through the whole printing path to simulated printers that
 * listen on real sockets, and reads back what arrived. Most tests switch a printer's mode and then
 * check order, retries and failures. Behind them stands one rule: a job may be repeated only while
 * nothing of it has been sent. These tests run on real time, so the limits are shortened.
 */
import { createPrinters, type Printers } from '@sandbox/printers';
import bluetooth from 'react-native-bluetooth-classic';
import { events } from '@/platform/events';
import { pause } from '@/utils/pause';
import { TavolexPrinter } from './index';
import { loadLogo } from './logo';
import { PrinterError } from './printerError';
import { untilTaken } from './queue';
import { sendOverTcp, type TcpLibrary } from './tcp';
import type { BillPrintParams, KotPrintParams } from './types';

// Node's own sockets take the place of the native library, so connecting, refusing and breaking
// off really happen.
jest.mock('react-native-tcp-socket', () => jest.requireActual('node:net'));
jest.mock('react-native-bluetooth-classic', () => ({
  onDeviceDisconnected: jest.fn(),
  connectToDevice: jest.fn(async () => {}),
  writeToDevice: jest.fn(async () => {}),
}));
jest.mock('./loadTypesetter', () => ({}));
jest.mock('./logo', () => ({ loadLogo: jest.fn() }));
jest.mock('./notifier', () => ({ notifier: {} }));
// Only the limits for the printers are replaced; the module's other exports stay real. The 600 ms
// for sending decide when a slow printer is given up.
jest.mock('./limits', () => ({
  ...jest.requireActual('./limits'),
  PRINTER_LIMITS: { connectMs: 200, sendMs: () => 600 },
}));

let printers: Printers;

beforeEach(async () => {
  // Port 0 lets the system choose free ports, so test runs don't collide.
  printers = await createPrinters({ ports: { billing: 0, kitchen: 0, bar: 0 } });
});
afterEach(() => printers.close());

/**
 * Printers are looked up by their usual number, such as 9100, but reached at the port they were
 * really given.
 */
const addressOf = (port: number) => `tcp://127.0.0.1:${printers.find(port)!.address.port}`;
/**
 * Reduces each job to its order number, in the order in which the printer lists them.
 */
const ticketsOn = (port: number) => printers.jobs({ port }).map(({ text }) => text.match(/Order (\S+)/)?.[1]);

const bill = (address: string): BillPrintParams => ({
  address,
  paperWidth: 42,
  restaurantName: 'Rasoi',
  shopName: 'Rasoi',
  orderNumber: '',
  billNumber: '',
  invoiceNumber: 'INV-7',
  orderType: 'counter',
  items: [{ name: 'Paneer Tikka', quantity: 2, price: 280 }],
  totalAmount: 560,
});

/**
 * `lines` sets the length of the ticket, for tests that need one to take longer or to break off
 * midway.
 */
const kot = (address: string, orderNumber: string, lines = 1): KotPrintParams => ({
  address,
  paperWidth: 32,
  orderNumber,
  tokenNumber: '7',
  tableName: 'T5',
  items: Array.from({ length: lines }, () => ({ name: 'Paneer Tikka', quantity: 1, price: 0 })),
});

test('a bill and a kitchen ticket arrive, each on its own printer', async () => {
  // Both are started before either is awaited, so the two printers work side by side.
  const results = await Promise.all([
    TavolexPrinter.printBill(bill(addressOf(9100))),
    TavolexPrinter.printKOT(kot(addressOf(9101), '7')),
  ]);
  expect(results).toEqual([{ success: true }, { success: true }]);
  expect(printers.jobs({ port: 9100 })).toMatchObject([
    { cuts: 1, unknown: [], text: expect.stringContaining('INV-7') },
  ]);
  expect(printers.jobs({ port: 9101 })).toMatchObject([
    { cuts: 1, unknown: [], text: expect.stringContaining('T5') },
  ]);
});

test('tickets of one printer come in the order they were sent, under whichever form of its address', async () => {
  const busy: boolean[] = [];
  const status = events.on('TavolPrinterQueueStatus', (change) => busy.push(change.busy));
  // The same printer under three spellings: with tcp, bare, and with LAN. They must share one
  // queue.
  const bare = addressOf(9101).replace('tcp://', '');
  const addresses = [addressOf(9101), bare, `LAN://${bare}`];
  // The tickets have 9, 8 and 7 lines: the longest goes first, so the order would suffer if a
  // shorter one could overtake it.
  await Promise.all(
    addresses.map((address, index) => TavolexPrinter.printKOT(kot(address, `A${index}`, 9 - index))),
  );
  status.remove();
  expect(ticketsOn(9101)).toEqual(['A0', 'A1', 'A2']);
  // The last status must say idle, or a listener would go on showing a busy printer.
  expect(busy.at(-1)).toBe(false);
  expect(await TavolexPrinter.getPoolStatus()).toMatchObject({ queueBusy: false, queueOutstanding: 0 });
});

test('a printer that is off fails its own tickets only, and prints again once it is back', async () => {
  await printers.find(9101)!.setMode('off');
  // Left running while the other printer gets its ticket, which shows that the failure stays with
  // its own printer.
  const failed = TavolexPrinter.printKOT(kot(addressOf(9101), 'lost'));
  await Promise.all([
    TavolexPrinter.printKOT(kot(addressOf(9100), 'other')),
    expect(failed).rejects.toThrow('ECONNREFUSED'),
  ]);
  // The failed ticket is not kept for later: after the return only 'next' is printed.
  await printers.find(9101)!.setMode('ok');
  await TavolexPrinter.printKOT(kot(addressOf(9101), 'next'));
  expect(ticketsOn(9101)).toEqual(['next']);
  expect(ticketsOn(9100)).toEqual(['other']);
});

test('a printer that was only busy with another device’s bill gets the ticket after it, once', async () => {
  const printer = printers.find(9101)!;
  await printer.setMode('off');
  // Connections are refused for 2.5 seconds, and the retries have to last longer than that.
  setTimeout(() => void printer.setMode('ok'), 2_500);
  await expect(TavolexPrinter.printKOT(kot(addressOf(9101), 'late'))).resolves.toEqual({ success: true });
  expect(ticketsOn(9101)).toEqual(['late']);
});

test('the same for a bill that was long in the making', async () => {
  const start = Date.now();
  // The clock stands still but for one jump of 2.5 seconds while the logo loads, which makes the
  // bill seem slow to prepare without a real wait.
  const clock = jest.spyOn(Date, 'now').mockReturnValue(start);
  jest.mocked(loadLogo).mockImplementation(async () => {
    clock.mockReturnValue(start + 2_500);
    return null;
  });
  const printer = printers.find(9100)!;
  await printer.setMode('off');
  // The first attempt is refused, so the bill arrives only if time spent on preparing it doesn't
  // use up the retries.
  setTimeout(() => void printer.setMode('ok'), 200);
  const printing = TavolexPrinter.printBill({ ...bill(addressOf(9100)), logoUrl: 'https://slow.example' });
  await expect(printing).resolves.toEqual({ success: true });
  clock.mockRestore();
});

test('a printer that takes a moment to say that it is busy is tried as often', async () => {
  let refusals = 0;
  // Each refusal takes 250 ms itself. The job must still get its fourth call, the one that
  // returns.
  await untilTaken(async () => {
    if (refusals === 3) return;
    await pause(250);
    refusals += 1;
    // `true` says that nothing was sent, which is what permits another attempt.
    throw new PrinterError('busy', true);
  });
  expect(refusals).toBe(3);
});

test('Android is given a Bluetooth address in capitals, however it was saved', async () => {
  // The spaces around the address have to go as well as the small letters.
  await TavolexPrinter.printKOT(kot(' aa:bb:cc:00:11:22', '1'));
  expect(bluetooth.connectToDevice).toHaveBeenCalledWith('AA:BB:CC:00:11:22', expect.anything());
});

test('a ticket that broke off half-way is reported and not sent again', async () => {
  // The printer takes the beginning of the ticket and then breaks off.
  await printers.find(9101)!.setMode('break', 1);
  const start = Date.now();
  await expect(TavolexPrinter.printKOT(kot(addressOf(9101), 'half', 20))).rejects.toThrow();
  // A quick answer shows that no retry was waited for, since part of the ticket may be on paper
  // already.
  expect(Date.now() - start).toBeLessThan(500);
  // One job without a cut: the half ticket, and no second copy.
  expect(printers.jobs({ port: 9101 })).toMatchObject([{ cuts: 0 }]);
});

test('a printer too slow to finish in time is given up, and holds up no other', async () => {
  await printers.find(9101)!.setMode('slow');
  // Not awaited yet, so the ticket for the third printer has to get through while this one is held
  // up.
  const slow = TavolexPrinter.printMultiKOT({
    jobs: [kot(addressOf(9101), 'slow', 40), kot(addressOf(9100), 'quick')],
  });
  await TavolexPrinter.printKOT(kot(addressOf(9102), 'other'));
  expect(ticketsOn(9102)).toEqual(['other']);
  // Several tickets together resolve with counts instead of rejecting, so one failure doesn't hide
  // the success of the other.
  await expect(slow).resolves.toEqual({ success: false, total: 2, succeeded: 1, failed: 1 });
  expect(ticketsOn(9100)).toEqual(['quick']);
});

test('an address that leads nowhere fails in time', async () => {
  // This socket reports no event at all, neither a connection nor an error, so only the time limit
  // can end the attempt.
  const socket = { on: jest.fn(), resume: jest.fn(), destroy: jest.fn() };
  const silent = { createConnection: () => socket } as unknown as TcpLibrary;
  const limits = { connectMs: 20, sendMs: () => 20 };
  const target = { host: '10.255.255.1', port: 9100 };
  await expect(sendOverTcp(silent, target, new Uint8Array(9), limits)).rejects.toMatchObject({
    nothingSent: true,
  });
  // A socket given up must be closed too, or it would stay open behind the failure.
  expect(socket.destroy).toHaveBeenCalled();
  // A blank address is refused with a message of its own.
  await expect(TavolexPrinter.printKOT(kot(' ', '1'))).rejects.toThrow('No printer chosen');
});
