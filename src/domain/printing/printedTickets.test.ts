import {
  isPrintedBefore,
  type KnownTicket,
  notePrintedTicket,
  printedShare,
  ticketOfRest,
} from './printedTickets';

jest.mock('@/server/http/client', () => ({
  apiClient: { get: jest.fn(async () => ({})), post: jest.fn(async () => ({})) },
}));

/** "2 Tea, 1 Naan" */
const dishes = (text: string) =>
  text.split(', ').map((part) => ({ name: part.slice(2), quantity: Number(part[0]) }));

const ticket = (text: string, more: Partial<KnownTicket> = {}): KnownTicket => ({
  orderKey: 'order-1',
  items: dishes(text),
  ...more,
});
const sent = (text: string, ticketKey: string) => ticket(text, { ticketKey });

let orders = 0;

test.each<[string, KnownTicket[], KnownTicket, boolean]>([
  ['nothing yet', [], ticket('2 Tea'), false],
  ['the same', [ticket('2 Tea')], ticket('2 Tea'), true],
  [
    'the same with a note',
    [ticket('1 Tea')],
    ticket('', { items: [{ name: 'Tea', quantity: 1, notes: 'hot' }] }),
    false,
  ],
  ['two that were sent one after the other', [sent('2 Tea', 'a'), sent('1 Tea', 'b')], ticket('3 Tea'), true],
  ['one of them only, twice', [sent('2 Tea', 'a'), sent('2 Tea', 'a')], ticket('3 Tea'), false],
  [
    'the till’s and the station’s own',
    [sent('1 Tea', 'a'), sent('1 Tea', 'staff-kot:1')],
    ticket('2 Tea'),
    false,
  ],
  ['more of the same is sent', [sent('2 Tea', 'a')], sent('1 Tea', 'b'), false],
  [
    'what is sent was printed by hand',
    [ticket('3 Tea')],
    { ...sent('1 Tea', 'b'), ordered: dishes('3 Tea') },
    true,
  ],
  [
    '… before more was ordered',
    [ticket('2 Tea')],
    { ...sent('1 Tea', 'b'), ordered: dishes('3 Tea') },
    false,
  ],
  [
    'taken back, and ordered anew',
    [ticket('2 Tea, 1 Naan'), ticket('1 Tea', { isCancelled: true })],
    ticket('2 Tea'),
    false,
  ],
])('on paper: %s', async (_what, before, next, isAgain) => {
  orders += 1;
  const orderKey = `order-${orders}`;
  for (const one of before) await notePrintedTicket({ ...one, orderKey });
  expect(await isPrintedBefore({ ...next, orderKey })).toBe(isAgain);
});

test('what is left of a dish after some was taken back is no news', async () => {
  for (const one of [ticket('3 Tea'), ticket('1 Tea', { isCancelled: true })]) await notePrintedTicket(one);
  expect(await printedShare(ticket('2 Tea'))).toBe('some');
});

describe('one more of a dish', () => {
  const orderKey = 'one-more';
  const added = (text: string, key: string, ordered: string) =>
    ({ ...sent(text, key), orderKey, ordered: dishes(ordered) }) as const;

  test('is on no other addition’s ticket, however old the order is that the device has read', async () => {
    const [first, second] = [added('1 Tea', 'a', '1 Tea'), added('1 Tea', 'b', '2 Tea')];
    await notePrintedTicket(second);
    expect(await isPrintedBefore(first)).toBe(false);
    expect(await isPrintedBefore(second)).toBe(true);
    await notePrintedTicket({ ...ticket('2 Tea'), orderKey });
    expect(await isPrintedBefore(first)).toBe(true);
  });

  test.each([
    ['both kinds of tickets count at one printer', undefined, true],
    ['one kind counts if the station’s has said that it may come twice', 'MAY BE PRINTED TWICE', false],
  ])('that its sender prints, too: %s', async (_what, notice, isAgain) => {
    const order = { orderKey: `printer-${isAgain}` };
    await notePrintedTicket({ ...sent('1 Tea', 'staff-kot:1'), ...order, notice });
    await notePrintedTicket({ ...sent('1 Tea', 'a'), ...order });
    const next = { ...ticket('1 Tea'), ...order, ordered: dishes('2 Tea') };
    expect(await isPrintedBefore(next, { printer: 'tcp://k' })).toBe(isAgain);
  });
});

const AGAIN = 'PRINTED AGAIN';
const REPLACES = 'REPLACES THE EARLIER TICKET';
const lines = (text: string) =>
  text.split(', ').map((part) => {
    const [name = '', notes = ''] = part.slice(2).split(' / ');
    return { name, notes, quantity: Number(part[0]), price: 10 };
  });

test.each<[what: string, before: string[], order: string, printed: string, mark: string | number]>([
  ['nothing yet', [], '2 Tea', '2 Tea', ''],
  ['all of it', ['2 Tea, 1 Naan'], '2 Tea, 1 Naan', '2 Tea, 1 Naan', AGAIN],
  ['all but a coffee', ['2 Tea'], '2 Tea, 1 Coffee', '1 Coffee', 1],
  ['all but one more', ['2 Tea'], '1 Tea, 2 Tea', '1 Tea', 1],
  ['all but two things, one after the other', ['1 Tea', '1 Tea, 1 Naan'], '2 Tea, 1 Naan', '1 Tea', 2],
  ['a dish that was taken off', ['2 Tea, 1 Naan'], '2 Tea, 1 Coffee', '2 Tea, 1 Coffee', REPLACES],
  ['too many', ['3 Tea'], '2 Tea', '2 Tea', REPLACES],
  ['too many, which it knows by now', ['3 Tea', '2 Tea'], '3 Tea', '1 Tea', 2],
  ['another note', ['1 Tea'], '1 Tea / no sugar', '1 Tea / no sugar', REPLACES],
])('before a guest pays the kitchen has %s', async (_what, before, order, printed, mark) => {
  orders += 1;
  const orderKey = `counter-${orders}`;
  for (const one of before) await notePrintedTicket({ orderKey, items: lines(one) });
  const next = { orderKey, items: lines(order) };
  const { items, notice, extensionNo } = await ticketOfRest(next);
  expect([items, notice ?? extensionNo ?? '']).toEqual([lines(printed), mark]);
  const { notice: noticeWithNote } = await ticketOfRest({ ...next, says: 'No sugar' });
  expect(noticeWithNote).toBe(before.length > 0 ? REPLACES : undefined);
});
