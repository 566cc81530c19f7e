import type { CartLine } from '@/domain/orders/types';
import { heardSoFar, noteAnswer, noteSilence } from '@/server/offline/internet';
import { useAuthStore } from '@/server/session/authStore';
import { isPrintedAtStations, noteStationTicket } from './stationTickets';

jest.mock('@/server/offline/askServer', () => ({ isServerReached: async () => false }));

beforeEach(() => {
  jest.useFakeTimers();
  useAuthStore.setState({ user: { _id: 'w1' } });
});
afterEach(() => jest.useRealTimers());

const lines = [
  { menuItem: { _id: 'd1', name: 'Dosa' }, quantity: 2 },
  { menuItem: { _id: 'd2', name: 'Lassi' }, quantity: 1 },
] as CartLine[];

let tables = 0;

/** When a waiter who has just sent the dishes knows more, in seconds, and whether the stations print them. */
async function learns(answeredAt: number, ...tickets: { at: number; units: number; hasNone?: boolean }[]) {
  tables += 1;
  const tableName = `T${tables}`;
  const startMs = Date.now();
  const seconds = () => (Date.now() - startMs) / 1_000;
  for (const { at, units, hasNone } of tickets) {
    const event = { actorUserId: 'w1', dispatchKey: 'staff-kot:1', tableName, items: [{ quantity: units }] };
    setTimeout(() => noteStationTicket({ ...event, printJobId: hasNone ? '' : 'p1' }), at * 1_000);
  }
  const known = isPrintedAtStations({ tableName, lines, sentAtMs: startMs }, () => seconds() >= answeredAt);
  const answer = known.then((isPrinted) => [isPrinted, Math.round(seconds())]);
  await jest.advanceTimersByTimeAsync(50_000);
  return answer;
}

test('a waiter is told of a missing ticket when the stations’ tickets are late after the server’s answer', async () => {
  const [kitchen, bar] = [
    { at: 31, units: 2 },
    { at: 39, units: 1 },
  ];
  expect(await learns(30, kitchen, bar)).toEqual([true, 39]);
  expect(await learns(1, { at: 2, units: 2 })).toEqual([false, 11]);
  expect(await learns(1, { at: 2, units: 3, hasNone: true })).toEqual([false, 2]);
  expect(await learns(60)).toEqual([false, 40]);
});

test('a waiter whose line is dead learns at once that the kitchen has no ticket', async () => {
  noteSilence(heardSoFar());
  expect(await learns(60)).toEqual([false, 0]);
  noteAnswer();
});
