import { useNotificationPreferencesStore } from '@/domain/notifications/notificationPreferencesStore';
import { useToastStore } from '@/domain/notifications/toastStore';
import { sandbox } from '@/platform/sandbox';
import { apiClient } from '@/server/http';
import { setCachedUserJson } from '@/server/session/cachedUser';
import { isOnBoard } from './board';
import { changeKitchenStatus, openKitchenBoard, useKitchenBoard } from './boardStore';
import type { KitchenOrderCard } from './types';

const mockSocket = { hear: (_event: object) => {}, hearChange: (_event: object) => {} };
jest.mock('socket.io-client', () => ({
  io: () => ({
    connected: true,
    on: (name: string, hear: (event: object) => void) => {
      if (name === 'kitchen:new-order') mockSocket.hear = hear;
      if (name === 'orderUpdated') mockSocket.hearChange = hear;
    },
    off: jest.fn(),
  }),
}));

let mockKept: { data: unknown; asOfMs: number } | null = null;
jest.mock('@/server/cache/lastKnown', () => ({ recallLastKnown: async () => mockKept }));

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

test('an order that a till sends when its line is back calls nobody, one that the board has missed does', async () => {
  const orderedAgo = (minutes: number, id: string) => () => {
    const createdAt = new Date(Date.now() - minutes * 60_000).toISOString();
    listed = [{ ...order(id, 'dal'), createdAt }, ...listed];
  };
  expect(await called(orderedAgo(40, 'late'))).toEqual([]);
  expect(shown()).toContain('late');
  const online = answer;
  answer = () => Promise.reject(new Error('No line'));
  await pass(45 * 60_000);
  answer = online;
  expect(await called(orderedAgo(40, 'missed'))).toHaveLength(1);
});

test('more of a dish is called out, too', async () => {
  const naan = { ...order('old', 'naan').items![0], quantity: 3 };
  const ofGrowth = () => {
    mockSocket.hear({ ...order('old'), orderId: 'old', items: [{ ...naan, quantity: 2 }] });
    listed = [{ ...order('old'), items: [naan] }];
  };
  expect(await called(ofGrowth)).toEqual(['Additional order received। two naan।']);
  expect(await called(() => undefined)).toEqual([]);
});

test('on a slow line a cook reads the notes of an order with its dishes', async () => {
  answer = () => new Promise(() => undefined);
  const items = order('old', 'tea').items;
  mockSocket.hear({ orderId: 'old', items, customerNotes: 'Nut allergy' });
  mockSocket.hear({ orderId: 'other', items, customerNotes: 'No milk' });
  // Some servers don't tell it.
  for (const customerNotes of [undefined, null])
    mockSocket.hear({ orderId: 'other', items: order('other', `${customerNotes}`).items, customerNotes });
  await pass(1_000);
  const notes = useKitchenBoard.getState().cards?.map(({ customerNotes }) => customerNotes);
  expect(notes).toEqual(['No milk', 'Nut allergy']);
});

test('the cook is told once that an order on his board is cancelled, for he may have it in the pan', async () => {
  const [tea, dal, soup] = ['tea', 'dal', 'soup'].map((id) => ({ ...order(id, id), orderNumber: id }));
  listed = [tea!, dal!, { ...soup!, status: 'ready' }];
  await pass(16_000);
  const told = () => {
    const { queue } = useToastStore.getState();
    useToastStore.setState({ queue: [] });
    return queue.map(({ title, subtitle }) => [title, subtitle]);
  };
  told();
  for (const status of ['preparing', 'cancelled']) mockSocket.hearChange({ _id: 'tea', status });
  mockSocket.hearChange({ _id: 'elsewhere', status: 'cancelled' });
  expect(told()).toEqual([['Order cancelled', 'Order #tea · Parcel']]);
  // Of the second one no event has come, and the third is cooked.
  listed = listed.map((card) => ({ ...card, status: 'cancelled' }));
  await pass(16_000);
  expect(told()).toEqual([['Order cancelled', 'Order #dal · Parcel']]);
  // The tablet slept until the next morning.
  listed = [order('late', 'naan')];
  await pass(16_000);
  listed = [{ ...listed[0]!, status: 'cancelled' }];
  jest.setSystemTime(Date.now() + 10 * 3_600_000);
  await pass(16_000);
  expect(told()).toEqual([]);
});

test('an open order is on the board, however many are newer', async () => {
  const served = Array.from({ length: 250 }, (_, n) => ({ ...order(`s${n}`, 'dal'), status: 'served' }));
  const open = Array.from({ length: 230 }, (_, n) => order(`o${n}`, 'dal'));
  jest.spyOn(apiClient, 'get').mockImplementation(async (_path, { params } = {}) => {
    const { status, limit, page = 1 } = params as { status?: string; limit: number; page?: number };
    const rows = (status ? open : served).slice((page - 1) * limit, page * limit);
    return { data: { data: rows } };
  });
  await pass(16_000);
  expect(useKitchenBoard.getState().cards?.filter(isOnBoard)).toHaveLength(230);
});

test('the cards of a burst come in together, and what another cook does shows within a second', async () => {
  await pass(1_000);
  const moves: string[] = [];
  const stop = useKitchenBoard.subscribe(() => {
    const cards = shown()?.join(' ') ?? '';
    if (cards !== moves.at(-1)) moves.push(cards);
  });
  for (const id of ['a', 'b', 'c', 'd']) {
    listed = [order(id, 'dal'), ...listed];
    mockSocket.hear({ orderId: id, items: order(id, 'dal').items });
    await pass(200);
  }
  await pass(1_000);
  stop();
  expect(moves.filter((cards) => cards !== 'old')).toEqual(['a old', 'd c b a old']);
  listed = listed.slice(1);
  mockSocket.hearChange({ _id: 'd', status: 'cancelled', items: [] });
  await pass(900);
  expect(shown()).toEqual(['c', 'b', 'a', 'old']);
});

test('what was cooked without a network stays off the board after a restart', async () => {
  setCachedUserJson(JSON.stringify({ _id: 'cook', restaurantId: 'r' }));
  sandbox.set('network.state', { isConnected: false });
  await changeKitchenStatus(useKitchenBoard.getState().cards![0]!, 'ready');
  await pass(100);
  close();
  close = openKitchenBoard({ _id: 'cook', role: 'crew', staffRole: 'COOK' });
  await pass(1_000);
  expect(useKitchenBoard.getState().cards?.filter(isOnBoard)).toEqual([]);
});

test('what was tapped on a silent line reaches the server though the app ended before it was queued', async () => {
  setCachedUserJson(JSON.stringify({ _id: 'cook', restaurantId: 'r' }));
  const put = jest.spyOn(apiClient, 'put').mockImplementation(() => new Promise(() => undefined));
  void changeKitchenStatus(useKitchenBoard.getState().cards![0]!, 'ready');
  await pass(100);
  close();
  put.mockImplementation(async () => ({ data: {} }));
  const open = () => openKitchenBoard({ _id: 'cook', role: 'crew', staffRole: 'COOK' });
  close = open();
  await pass(100);
  expect(useKitchenBoard.getState().cards?.filter(isOnBoard)).toEqual([]);
  close();
  close = open();
  await pass(100);
  const sent = put.mock.calls.map(([, body]) => body);
  expect(sent).toEqual([sent[0], sent[0]]);
});

test('a tap that was queued when its cook had gone is the queue’s: it isn’t sent again when he is back', async () => {
  setCachedUserJson(JSON.stringify({ _id: 'cook', restaurantId: 'r' }));
  let giveUp: (error: Error) => void = () => undefined;
  const put = jest.spyOn(apiClient, 'put').mockClear();
  put.mockImplementation(() => new Promise((_, fail) => (giveUp = fail)));
  void changeKitchenStatus(useKitchenBoard.getState().cards![0]!, 'ready');
  await pass(100);
  close();
  giveUp(Object.assign(new Error(), { code: 'ERR_OFFLINE' }));
  await pass(100);
  close = openKitchenBoard({ _id: 'cook', role: 'crew', staffRole: 'COOK' });
  await pass(100);
  expect(put).toHaveBeenCalledTimes(1);
});

test('without internet a started board has its last orders, and the cook is called for what came since', async () => {
  close();
  answer = () => new Promise(() => undefined);
  mockKept = { data: listed, asOfMs: Date.now() };
  close = openKitchenBoard({ _id: 'cook', role: 'crew', staffRole: 'COOK' });
  await pass(2_100);
  mockKept = null;
  expect(shown()).toEqual(['old']);
  expect(useKitchenBoard.getState()).toMatchObject({ isOutdated: true, asOfMs: expect.any(Number) });
  answer = async () => ({ data: listed });
  const ofMissedOrder = () => {
    listed = [order('new', 'dal'), ...listed];
  };
  expect(await called(ofMissedOrder)).toEqual(['New parcel order received। one dal।']);
  expect(useKitchenBoard.getState()).toMatchObject({ isOutdated: false, asOfMs: null });
});

test('on a slow line the board asks for one list at a time, and for another while one is lost', async () => {
  let asked = 0;
  answer = async () => {
    asked += 1;
    // Each list comes in two parts.
    await new Promise((resolve) => setTimeout(resolve, asked > 4 ? 60_000 : 3_000));
    return { data: listed };
  };
  const tell = (id: string) => {
    listed = [order(id, 'dal'), ...listed];
    mockSocket.hear({ orderId: id, items: [] });
  };
  for (const id of ['a', 'b', 'c']) {
    tell(id);
    await pass(1_000);
  }
  expect(asked).toBe(2);
  await pass(4_000);
  expect([shown(), asked]).toEqual([['c', 'b', 'a', 'old'], 4]);
  tell('d');
  await pass(5_500);
  tell('e');
  expect(asked).toBe(6);
  await pass(2_500);
  expect(asked).toBe(8);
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
