import { useNotificationPreferencesStore } from '@/domain/notifications/notificationPreferencesStore';
import { sandbox } from '@/platform/sandbox';
import { apiClient } from '@/server/http';
import { openKitchenBoard, useKitchenBoard } from './boardStore';
import type { KitchenOrderCard } from './types';

const mockSocket = { hear: (_event: object) => {} };
jest.mock('socket.io-client', () => ({
  io: () => ({
    connected: true,
    on: (name: string, hear: (event: object) => void) => {
      if (name === 'kitchen:new-order') mockSocket.hear = hear;
    },
    off: jest.fn(),
  }),
}));

const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);
const shown = () => useKitchenBoard.getState().cards?.map(({ _id }) => _id);

let listed: KitchenOrderCard[];
let answer: () => Promise<unknown>;
let close: () => void;

beforeEach(async () => {
  jest.useFakeTimers();
  sandbox.reset();
  useNotificationPreferencesStore.getState().setVoiceLanguage('en');
  listed = [order('old', 'naan')];
  answer = async () => ({ data: listed });
  jest.spyOn(apiClient, 'get').mockImplementation(async () => ({ data: await answer() }));
  close = openKitchenBoard({ _id: 'cook', role: 'crew', staffRole: 'COOK' });
  await pass(1_000);
});
afterEach(() => {
  close();
  jest.useRealTimers();
});

const order = (_id: string, ...dishes: string[]): KitchenOrderCard => ({
  _id,
  status: 'confirmed',
  orderType: 'takeaway',
  createdBy: 'cashier',
  items: dishes.map((name) => ({ _id: `${_id} ${name}`, name, quantity: 1 })),
});

/** What the cook is called for in these moments, and again when the list confirms it. */
async function called(tell: () => void): Promise<string[]> {
  const before = sandbox.calls.length;
  tell();
  await pass(20_000);
  const speech = sandbox.calls.slice(before).filter(({ name }) => name === 'speech.speak');
  return speech.map(({ args }) => String(args[0]));
}

test('the cook is called once for each order and each addition, whoever tells of it', async () => {
  const hear = ({ _id, ...fields }: KitchenOrderCard) => mockSocket.hear({ orderId: _id, ...fields });
  const parcel = order('parcel', 'dal');
  const ofParcel = () => {
    listed = [parcel, ...listed];
    hear({ ...parcel, dispatchKey: 'staff-kot:parcel:kitchen:1' });
  };
  expect(await called(ofParcel)).toEqual(['New parcel order received। one dal।']);
  // What guests add has no ticket of its own.
  const ofAddition = () => {
    listed = [order('parcel', 'dal', 'tea'), order('old', 'naan')];
    hear(order('parcel', 'tea'));
  };
  expect(await called(ofAddition)).toEqual(['Additional order received। one tea।']);
  const ofMissedEvents = () => {
    listed = [order('parcel', 'dal', 'tea'), order('old', 'naan', 'soup')];
  };
  expect(await called(ofMissedEvents)).toEqual(['Additional order received। one soup।']);
  const ofGuestsTable = () => {
    const guest = { ...order('guest'), orderType: 'dine-in', createdBy: null };
    hear(guest);
    listed = [{ ...guest, items: order('guest', 'rice').items }, ...listed];
  };
  expect(await called(ofGuestsTable)).toEqual(['New QR order received। please check the order।']);
});

test('a board that gets no news says so, and keeps its orders', async () => {
  const isOutdated = () => useKitchenBoard.getState().isOutdated;
  // A dead line: each answer fails when the next one has been asked for.
  answer = () => new Promise((_, fail) => setTimeout(() => fail(new Error('timeout')), 30_000));
  await pass(50_000);
  expect([shown(), isOutdated()]).toEqual([['old'], true]);
  answer = async () => ({ data: listed });
  await pass(45_000);
  expect(isOutdated()).toBe(false);
  answer = async () => '<html>Sign in to the guest network</html>';
  await pass(15_000);
  expect([shown(), isOutdated()]).toEqual([['old'], true]);
});
