import { isPrintedBefore, type KnownTicket, notePrintedTicket } from './printedTickets';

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
