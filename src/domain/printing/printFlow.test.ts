/*
 * Runs the printing of bills and kitchen tickets against a sandbox device that records the calls
 * made to it. Small helpers read back from that record what was printed and what the user was
 * asked, while planned failures and preset answers steer the flow. The clock is faked, so pauses
 * and waits can be stepped to the millisecond. One group swaps the print calls for slow ones, to
 * see which paper waits for which. The flow remembers broken-off tickets at module level, so they
 * outlast a single test.
 */
import { PrinterBridge } from '@/domain/printers/bridge';
import type { BillPrintParams, KotPrintParams } from '@/domain/printers/types';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { PrinterError } from '@/platform/printer/printerError';
import { sandbox } from '@/platform/sandbox';
import { pause } from '@/utils/pause';
import {
  type CounterPrintRequest,
  executeBillOnly,
  executeCounterPrintFlow,
  executeKotOnly,
  isBillPrintBlocked,
  isPrintJobActive,
} from './printFlow';

/**
 * The two kinds of address behave differently: a printer in the network needs no permission, one
 * on Bluetooth does.
 */
const TCP = 'tcp://192.168.1.50:9100';
const BLUETOOTH = 'AA:BB:CC:DD:EE:01';
const bill = (address = TCP) => ({ address, billNumber: 'INV-1' }) as BillPrintParams;
const kot = (address = TCP, orderNumber = '1') => ({ address, orderNumber }) as KotPrintParams;

const initialSettings = usePosSettingsStore.getState();

beforeEach(() => {
  jest.useFakeTimers();
  sandbox.reset();
  // With true the state is replaced, not merged, so copies or an order of papers set by an earlier
  // test don't linger.
  usePosSettingsStore.setState({ ...initialSettings, kotBillDelaySeconds: 3 }, true);
});
afterEach(async () => {
  // Lets every pending pause run out first; a job still active after that would hold its printer's
  // queue into the next test.
  await jest.runAllTimersAsync();
  expect(isPrintJobActive()).toBe(false);
});
afterAll(() => jest.useRealTimers());

/**
 * Cutting 13 characters removes "printer.print" and leaves "Bill" or "KOT". Failed attempts are in
 * the list too, since the record holds calls, not papers.
 */
const printed = () =>
  sandbox.calls.filter(({ name }) => /^printer\.print/.test(name)).map(({ name }) => name.slice(13));
const notices = () =>
  sandbox.calls
    .filter(({ name }) => name === 'printer.printKOT')
    .map(({ args }) => (args[0] as KotPrintParams).notice);
/**
 * The first argument of a dialog is its title, which is enough to tell the questions and alerts
 * apart.
 */
const dialogs = () =>
  sandbox.calls.filter(({ name }) => name.startsWith('dialogs')).map(({ args }) => args[0]);

/** The next prints fail. */
const failing = (operation: 'printBill' | 'printKOT', times?: number) =>
  sandbox.fail(`printer.${operation}`, 'out of paper', times);

const counterSale = (request: Partial<CounterPrintRequest> = {}) =>
  executeCounterPrintFlow({
    wantBill: true,
    wantKot: true,
    billParams: bill(),
    kotParams: kot(),
    ...request,
  });

test('a sale’s ticket and bill follow the settings’ order, copies and pause', async () => {
  usePosSettingsStore.setState({ printKotBeforeBill: false, billCopies: 2 });
  const stages: string[] = [];
  const sale = counterSale({ onStage: (stage) => stages.push(stage) });
  // The two copies follow each other at once; the pause of 3 seconds begins after the whole paper.
  // One millisecond short of it, the ticket must not be out yet.
  await jest.advanceTimersByTimeAsync(2_999);
  expect(printed()).toEqual(['Bill', 'Bill']);
  await jest.advanceTimersByTimeAsync(1);
  expect(await sale).toEqual({ billOk: true, kotOk: true });
  expect(printed()).toEqual(['Bill', 'Bill', 'KOT']);
  expect(stages).toEqual(['bill', 'waiting', 'kot', 'done']);
});

test('a kitchen ticket that broke off says so when it comes whole, for the kitchen may cook its first half', async () => {
  sandbox.set('dialogs.answer', 'Retry');
  // In the first round nothing had reached the paper, so the retry needs no notice; in the second
  // round part of it had.
  for (const nothingSent of [true, false]) {
    sandbox.fail('printer.printKOT', new PrinterError('Paper end', nothingSent), 1);
    expect(await executeKotOnly(kot())).toBe(true);
  }
  expect(await executeKotOnly(kot())).toBe(true);
  const whole = 'REPLACES A HALF-PRINTED TICKET';
  // Two attempts per round, then one more ticket. The last is without a notice because the
  // successful replacement has taken the torn ticket off the list.
  expect(notices()).toEqual([undefined, undefined, undefined, whole, undefined]);
});

test('a copy that fails can be tried once more, and a paper that never came is told', async () => {
  usePosSettingsStore.setState({ billCopies: 3 });
  sandbox.set('dialogs.answer', 'Retry');
  failing('printBill', 1);
  expect(await executeBillOnly(bill())).toBe(true);
  // Three copies and the one failed attempt make four calls: the retry goes on with the missing
  // copies and doesn't start over.
  expect([printed().length, dialogs()]).toEqual([4, ['Bill print failed']]);

  failing('printBill');
  expect(await counterSale({ wantKot: false })).toEqual({ billOk: false, kotOk: true });
  sandbox.set('dialogs.answer', 'Skip');
  expect(await counterSale({ wantKot: false })).toEqual({ billOk: false, kotOk: true });
  // Four calls from before, two from the sale that was retried and one from the sale that was
  // skipped.
  expect(printed()).toHaveLength(7);
  // A second failure after "Retry" ends in an alert. After "Skip" there is none, for the user
  // knows already.
  expect(dialogs().slice(1)).toEqual(['Bill print failed', 'Bill not printed', 'Bill print failed']);

  failing('printKOT');
  // With nobody to ask, the failure goes straight to the alert and is spoken as well.
  const sale = counterSale({ wantBill: false, interactive: false });
  expect(await sale).toEqual({ billOk: true, kotOk: false });
  expect(dialogs().slice(4)).toEqual(['KOT not printed']);
  expect(sandbox.calls.some(({ name }) => name === 'speech.speak')).toBe(true);
});

test('tickets print one after another, also behind one that fails', async () => {
  failing('printKOT', 1);
  // All three are requested before the first has printed, so their order comes from the printer's
  // queue.
  const tickets = ['1', '2', '3'].map((number) =>
    executeKotOnly(kot(TCP, number), { interactive: false, copies: 1 }),
  );
  expect(await Promise.all(tickets)).toEqual([false, true, true]);
  const numbers = sandbox.calls
    .filter(({ name }) => name === 'printer.printKOT')
    .map(({ args }) => (args[0] as KotPrintParams).orderNumber);
  expect(numbers).toEqual(['1', '2', '3']);
});

test('a question about one ticket holds up neither the next ones nor a sale', async () => {
  failing('printKOT', 1); // Its question stays unanswered.
  const asking = executeKotOnly(kot(TCP, '1'), { copies: 2 });
  expect(await executeKotOnly(kot(TCP, '2'), { interactive: false })).toBe(true);
  expect(await executeBillOnly(bill())).toBe(true);
  sandbox.set('dialogs.answer', 'Retry');
  expect(await asking).toBe(true);
  // The first call is the failed one. The second ticket and the bill pass while its question is
  // open, and after the answer both copies of the first ticket are still due.
  expect(printed()).toEqual(['KOT', 'KOT', 'Bill', 'KOT', 'KOT']);
});

describe('with printers that take their time', () => {
  /** What comes out, after how many seconds. */
  let papers: string[];
  // Printing time by address; a printer that isn't listed prints at once.
  let seconds: Record<string, number>;

  beforeEach(() => {
    papers = [];
    seconds = {};
    const start = Date.now();
    // Notes each paper with the seconds since the start of the test. A bill has no order number
    // here, hence the two spaces in "Bill  1".
    const print = (kind: string) => async (paper: { address: string; orderNumber?: string }) => {
      await pause((seconds[paper.address] ?? 0) * 1_000);
      papers.push(`${kind} ${paper.orderNumber ?? ''} ${(Date.now() - start) / 1_000}`);
      return { success: true };
    };
    jest.spyOn(PrinterBridge, 'printKOT').mockImplementation(print('KOT'));
    jest.spyOn(PrinterBridge, 'printBill').mockImplementation(print('Bill'));
  });
  afterEach(() => jest.restoreAllMocks());

  test('a sale’s ticket waits for the kitchen’s printer only, its bill only for its own', async () => {
    const KITCHEN = 'tcp://192.168.1.51:9100';
    seconds = { [KITCHEN]: 8, [TCP]: 1 };
    const rush = ['1', '2', '3', '4', '5', '6'].map((number) =>
      executeKotOnly(kot(KITCHEN, number), { copies: 1 }),
    );
    const sale = counterSale({ kotParams: kot(KITCHEN, '7') });
    const reprint = executeBillOnly(bill());
    // The bill is counted before its print first awaits anything, so it shows here although no
    // time has passed.
    expect(isBillPrintBlocked()).toBe(true);
    await jest.runAllTimersAsync();
    expect(await sale).toEqual({ billOk: true, kotOk: true });
    // The sale's ticket is seventh in the kitchen and comes out at 7 × 8 = 56 seconds. After the
    // pause of 3 and 1 second of printing, its bill follows at 60. The reprint has the other
    // printer to itself and is done after 1.
    expect([await reprint, await Promise.all(rush)]).toEqual([true, Array(6).fill(true)]);
    // Longer than half a minute, but the queue moves.
    expect(papers).toEqual([
      'Bill  1',
      'KOT 1 8',
      'KOT 2 16',
      'KOT 3 24',
      'KOT 4 32',
      'KOT 5 40',
      'KOT 6 48',
      'KOT 7 56',
      'Bill  60',
    ]);
    expect(dialogs()).toEqual([]);
  });

  test('the ticket doesn’t wait for the bill that is still being numbered', async () => {
    // The pause after the ticket ends at 3 seconds, long before the number arrives at 14, so it
    // adds nothing to the bill's wait.
    const billParams = pause(14_000).then(() => bill());
    const sale = counterSale({ billParams });
    await jest.runAllTimersAsync();
    await sale;
    expect(papers).toEqual(['KOT 1 0', 'Bill  14']);
  });

  test('behind a printer that stands still for half a minute, the user is told which paper waits', async () => {
    seconds = { [TCP]: 100 };
    const blocking = executeBillOnly(bill());
    const waiting = executeBillOnly({ ...bill(), billNumber: 'INV-2', totalAmount: 420 });
    await jest.advanceTimersByTimeAsync(29_999);
    expect(dialogs()).toEqual([]);
    await jest.advanceTimersByTimeAsync(1);
    expect(sandbox.calls.at(-1)?.args.slice(0, 2)).toEqual([
      'Bill not printed',
      'INV-2 · ₹420: the printer has been busy for a while. Check it, then tap Print.',
    ]);
    // Too late for the first bill, whose 100 seconds are already running; the second then takes 1
    // and is out at 101.
    seconds = { [TCP]: 1 };
    sandbox.set('dialogs.answer', 'Print');
    await jest.runAllTimersAsync();
    expect([await blocking, await waiting, papers]).toEqual([true, true, ['Bill  100', 'Bill  101']]);
  });
});

test('without Android’s permission only printers in the network print', async () => {
  sandbox.set('permissions.BLUETOOTH_CONNECT', 'denied');
  const stages: string[] = [];
  const request = { billParams: bill(BLUETOOTH), interactive: false };
  expect(await counterSale({ ...request, onStage: (stage) => stages.push(stage) })).toEqual({
    billOk: false,
    kotOk: true,
  });
  // The refused bill leaves neither a "bill" nor a "waiting" stage, and the ticket on the network
  // printer is untouched by it.
  expect([printed(), stages, dialogs()]).toEqual([['KOT'], ['kot', 'done'], ['Bill not printed']]);

  expect(await counterSale({ billParams: bill(BLUETOOTH) })).toEqual({ billOk: false, kotOk: true });
  expect(await executeBillOnly(bill(BLUETOOTH))).toBe(false);
  // A user who is there gets the refusal explained, and no "not printed" alert on top of it.
  expect(dialogs().slice(1)).toEqual(['Printer access denied', 'Printer access denied']);
  expect(await executeKotOnly(kot(BLUETOOTH), { interactive: false })).toBe(false);
  expect(await executeBillOnly(bill())).toBe(true);
});

test('a build without the printer module prints nothing and disturbs nobody', async () => {
  // One missing print method is enough for the whole module to count as absent, so tickets are
  // turned down too, without a dialog.
  sandbox.set('printer.missing', ['printBill']);
  expect(await counterSale()).toEqual({ billOk: false, kotOk: false });
  expect([await executeBillOnly(bill()), await executeKotOnly(kot())]).toEqual([false, false]);
  expect([printed(), dialogs()]).toEqual([[], []]);
});

test('the same dishes once more don’t replace a ticket that broke off and was never printed again', async () => {
  sandbox.set('dialogs.answer', 'Skip');
  const orderedAt = Date.now();
  sandbox.fail('printer.printKOT', new PrinterError('Paper end', false), 1);
  // The first ticket breaks off and is skipped. Ten minutes later the same dishes are a new order,
  // beyond the limit of one minute, and leave the torn ticket on the list; the one dated 900 ms
  // after it still matches and carries the notice.
  for (const laterMs of [0, 10 * 60_000, 900]) {
    await executeKotOnly({ ...kot(), orderedAt: orderedAt + laterMs });
  }
  expect(notices()).toEqual([undefined, undefined, 'REPLACES A HALF-PRINTED TICKET']);
});

test('a ticket that broke off before the guest paid is replaced by that of his order, whatever he added', async () => {
  sandbox.set('dialogs.answer', 'Skip');
  sandbox.fail('printer.printKOT', new PrinterError('Paper end', false), 1);
  // Has no order time, so it is matched by its token alone; the order number and the dishes may
  // change until the order is made.
  const draft = { ...kot(TCP, 'DRAFT'), tokenNumber: '4F2A1C' };
  expect(await executeKotOnly(draft)).toBe(false);
  const ordered = { ...draft, orderNumber: '6', orderedAt: Date.now() };
  // The other token comes first to show that a foreign order neither gets the notice nor uses it
  // up.
  for (const tokenNumber of ['77777A', '4F2A1C']) await executeKotOnly({ ...ordered, tokenNumber });
  expect(notices().slice(-2)).toEqual([undefined, 'REPLACES A HALF-PRINTED TICKET']);
});
