import type { BillPrintParams, KotPrintParams } from '@/domain/printers/types';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { sandbox } from '@/platform/sandbox';
import {
  type CounterPrintRequest,
  executeBillOnly,
  executeCounterPrintFlow,
  executeKotOnly,
  isPrintJobActive,
  printWhenIdle,
} from './printFlow';

const TCP = 'tcp://192.168.1.50:9100';
const BLUETOOTH = 'AA:BB:CC:DD:EE:01';
const bill = (address = TCP) => ({ address, billNumber: 'INV-1' }) as BillPrintParams;
const kot = (address = TCP, orderNumber = '1') => ({ address, orderNumber }) as KotPrintParams;

const initialSettings = usePosSettingsStore.getState();

beforeEach(() => {
  jest.useFakeTimers();
  sandbox.reset();
  usePosSettingsStore.setState({ ...initialSettings, kotBillDelaySeconds: 3 }, true);
});
afterEach(async () => {
  await jest.runAllTimersAsync();
  expect(isPrintJobActive()).toBe(false);
});
afterAll(() => jest.useRealTimers());

const printed = () =>
  sandbox.calls.filter(({ name }) => /^printer\.print/.test(name)).map(({ name }) => name.slice(13));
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
  await jest.advanceTimersByTimeAsync(2_999);
  expect(printed()).toEqual(['Bill', 'Bill']);
  await jest.advanceTimersByTimeAsync(1);
  expect(await sale).toEqual({ billOk: true, kotOk: true });
  expect(printed()).toEqual(['Bill', 'Bill', 'KOT']);
  expect(stages).toEqual(['bill', 'waiting', 'kot', 'done']);
});

test('a copy that fails can be tried once more, and a paper that never came is told', async () => {
  usePosSettingsStore.setState({ billCopies: 3 });
  sandbox.set('dialogs.answer', 'Retry');
  failing('printBill', 1);
  expect(await executeBillOnly(bill())).toBe(true);
  expect([printed().length, dialogs()]).toEqual([4, ['Bill print failed']]);

  failing('printBill');
  expect(await counterSale({ wantKot: false })).toEqual({ billOk: false, kotOk: true });
  sandbox.set('dialogs.answer', 'Skip');
  expect(await counterSale({ wantKot: false })).toEqual({ billOk: false, kotOk: true });
  expect(printed()).toHaveLength(7);
  expect(dialogs().slice(1)).toEqual(['Bill print failed', 'Bill not printed', 'Bill print failed']);

  failing('printKOT');
  const sale = counterSale({ wantBill: false, interactive: false });
  expect(await sale).toEqual({ billOk: true, kotOk: false });
  expect(dialogs().slice(4)).toEqual(['KOT not printed']);
  expect(sandbox.calls.some(({ name }) => name === 'speech.speak')).toBe(true);
});

test('tickets print one after another, also behind one that fails', async () => {
  failing('printKOT', 1);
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
  expect(printed()).toEqual(['KOT', 'KOT', 'Bill', 'KOT', 'KOT']);
});

test('a sale made while tickets print gets its papers between them, the next sale after it', async () => {
  const tickets = [1, 2, 3].map((number) => executeKotOnly(kot(TCP, `${number}`), { interactive: false }));
  await Promise.resolve();
  expect(isPrintJobActive()).toBe(true);
  expect(await executeBillOnly(bill())).toBe(false);
  expect(await counterSale({ wantKot: false })).toEqual({ billOk: false, kotOk: false });

  const sales = [printWhenIdle(() => counterSale()), printWhenIdle(() => executeBillOnly(bill()))];
  await jest.runAllTimersAsync();
  expect(await Promise.all(sales)).toEqual([{ billOk: true, kotOk: true }, true]);
  expect(await Promise.all(tickets)).toEqual([true, true, true]);
  expect(printed().indexOf('Bill')).toBeGreaterThan(0);
  expect(printed().filter((paper) => paper === 'Bill')).toHaveLength(2);
});

test('a print that is never let in says so after half a minute', async () => {
  failing('printBill', 1); // Its question stays unanswered.
  const blocking = executeBillOnly(bill());
  const waiting = printWhenIdle(() => executeBillOnly(bill()));
  await jest.advanceTimersByTimeAsync(29_999);
  expect(dialogs()).toEqual(['Bill print failed']);
  await jest.advanceTimersByTimeAsync(1);
  expect(await waiting).toBeNull();
  expect(dialogs()).toEqual(['Bill print failed', 'Not printed']);
  sandbox.set('dialogs.answer', 'Retry');
  expect(await blocking).toBe(true);
  expect(printed()).toEqual(['Bill', 'Bill']);
});

test('without Android’s permission only printers in the network print', async () => {
  sandbox.set('permissions.BLUETOOTH_CONNECT', 'denied');
  const stages: string[] = [];
  const request = { billParams: bill(BLUETOOTH), interactive: false };
  expect(await counterSale({ ...request, onStage: (stage) => stages.push(stage) })).toEqual({
    billOk: false,
    kotOk: true,
  });
  expect([printed(), stages, dialogs()]).toEqual([['KOT'], ['kot', 'done'], ['Bill not printed']]);

  expect(await counterSale({ billParams: bill(BLUETOOTH) })).toEqual({ billOk: false, kotOk: true });
  expect(await executeBillOnly(bill(BLUETOOTH))).toBe(false);
  expect(dialogs().slice(1)).toEqual(['Printer access denied', 'Printer access denied']);
  expect(await executeKotOnly(kot(BLUETOOTH), { interactive: false })).toBe(false);
  expect(await executeBillOnly(bill())).toBe(true);
});

test('a build without the printer module prints nothing and disturbs nobody', async () => {
  sandbox.set('printer.missing', ['printBill']);
  expect(await counterSale()).toEqual({ billOk: false, kotOk: false });
  expect([await executeBillOnly(bill()), await executeKotOnly(kot())]).toEqual([false, false]);
  expect([printed(), dialogs()]).toEqual([[], []]);
});
