/*
 * Tests sockets and push messages from the client's side, against a bench that is opened anew for
 * each test. The tests cause something through the world or over HTTP and then wait for the event
 * that a connected device gets. Since an event that comes before its listener is missed, the order
 * of listening and acting matters in all of them.
 */
import type { Socket } from 'socket.io-client';
import { mainRestaurantId, otherRestaurantId, seedId } from '../core/seeding';
import { type LiveBench, openLiveBench } from '../testing/device';

let bench: LiveBench;
beforeEach(async () => {
  bench = await openLiveBench();
});
afterEach(() => bench.close());

/**
 * Resolves with the first argument of the next such event, for `disconnect` the reason. There is
 * no time limit of its own: if the event never comes, the test runs into the runner's.
 */
const next = (socket: Socket, event: string) => new Promise((resolve) => socket.once(event, resolve));

test('nobody listens without a session', async () => {
  for (const token of [undefined, 'nonsense']) {
    const socket = bench.connect(token);
    expect(await next(socket, 'connect_error')).toMatchObject({ message: 'unauthorized: jwt expired' });
  }
});

test('a device hears its own restaurant and user, whatever rooms it asks for', async () => {
  const device = await bench.device(6);
  // Both requests are for rooms of others: another restaurant, and user 1 instead of user 6.
  device.socket.emit('joinRestaurant', otherRestaurantId);
  device.socket.emit('joinUser', seedId('users', 1));
  // This device belongs to the other restaurant. It proves that 'theirs' was really sent, so its
  // absence at the first device is due to the rooms.
  const other = await bench.device(10);
  const { events } = bench.world;
  events.toRestaurant(otherRestaurantId, 'theirs', null);
  events.toRestaurant(mainRestaurantId, 'ours', null);
  events.toUser(seedId('users', 1), 'forTheOwner', null);
  events.toUser(seedId('users', 6), 'forMe', null);
  expect(await device.eventNames()).toEqual(['ours', 'forMe']);
  expect(await other.eventNames()).toEqual(['theirs']);
});

test('a session that ends cuts its device; a lost network only interrupts it', async () => {
  const device = await bench.device(6);
  await bench.nobody.post('/__sandbox/offline', { on: true });
  await next(device.socket, 'disconnect');
  // The manager behind the socket emits this event, not the socket itself. It shows that the
  // client tries again without being told to.
  await next(device.socket.io as never, 'reconnect_attempt');
  expect(device.socket.connected).toBe(false);
  await bench.nobody.post('/__sandbox/offline', { on: false });
  await next(device.socket, 'connect');

  // Listens before the session is revoked, as the disconnect may come before the reply to the
  // request.
  const end = next(device.socket, 'disconnect');
  await bench.nobody.post('/__sandbox/session', { userId: seedId('users', 6), revoke: 'all' });
  // After this reason a socket.io client doesn't reconnect by itself, unlike after the cut above.
  expect(await end).toBe('io server disconnect');
});

test('push messages reach registered devices, also later', async () => {
  const register = {
    restaurantId: mainRestaurantId,
    platform: 'android',
    userId: seedId('users', 6),
    sessionId: 's',
  };
  bench.world.pushBindings.insert({ ...register, token: 'phone' });
  bench.world.pushBindings.insert({ ...register, token: 'tablet' });
  const listen = (token: string) => {
    // The push namespace needs no session, just the token that is told with `listen`.
    const socket = bench.connect(undefined, '/sandbox-push');
    const messages: { data: Record<string, string> }[] = [];
    socket.on('message', (message) => messages.push(message));
    socket.emit('listen', token);
    return { messages, come: () => next(socket, 'message') };
  };

  const items = [{ name: 'Masala Dosa', quantity: 1 }];
  const order = { via: 'table', tableNumber: '1', customerName: 'Ravi', items };
  const { _id } = (await bench.nobody.post('/__sandbox/guest/order', order)).body.data;
  // The phone begins to listen only after the order is placed, so this first message has waited
  // for it.
  const phone = listen('phone');
  await phone.come();
  // An order that nobody has accepted must not be printed.
  expect(phone.messages).toEqual([
    {
      data: { type: 'NEW_QR_ORDER', tableName: 'T1', customerName: 'Ravi', dispatchKey: _id },
      sentAt: expect.any(String),
    },
  ]);

  // Made before the status changes, so that the message can't pass unnoticed.
  const ticket = phone.come();
  await bench.as(6).put(`/orders/${_id}/status`, { status: 'confirmed' });
  await ticket;
  const { data } = phone.messages[1]!;
  expect(data).toMatchObject({
    type: 'QR_ORDER',
    orderEvent: 'QR_ORDER_CREATED',
    dispatchKey: `qr-kot:${_id}:NEW`,
    orderVersion: '1',
    extensionNo: '0',
  });
  expect(JSON.parse(data.kotPayload ?? '')).toMatchObject({ orderId: _id, lines: [{ quantity: 1 }] });
  // Push data is a flat record of texts; that is why numbers arrive as '1' and the lines as JSON.
  expect(Object.values(data).every((value) => typeof value === 'string')).toBe(true);
  // Two events for two tokens make four. The tablet never listened, but its messages are listed
  // too.
  expect((await bench.nobody.get('/__sandbox/pushes')).body.data).toHaveLength(4);
});
