import { sandbox } from '@/platform/sandbox';
import { launchApp, MINUTE, storeSession, type TestApp, tokenFor } from '@/testing/app';
import type { SentRequest } from '@/testing/transport';

/** Stands for the library's client: connects at once and lets the test speak for the server. */
class MockSocket {
  connected = true;
  handlers: Record<string, (given: unknown) => void> = {};
  connects = 0;
  get active() {
    return this.connected;
  }
  on = (event: string, handler: (given: unknown) => void) => {
    this.handlers[event] = handler;
  };
  connect = () => {
    this.connected = true;
    this.connects += 1;
    return this;
  };
  disconnect = () => {
    this.connected = false;
    return this;
  };
  refuse(message: string) {
    this.connected = false;
    this.handlers.connect_error?.(new Error(message));
  }
}

const mockSockets: [url: string, options: { auth: (answer: (auth: object) => void) => void }, MockSocket][] =
  [];
jest.mock('socket.io-client', () => ({
  io: (url: string, options: never) => {
    const socket = new MockSocket();
    mockSockets.push([url, options, socket]);
    return socket;
  },
}));

let app: TestApp;
let log: SentRequest[];

beforeEach(async () => {
  jest.useFakeTimers();
  sandbox.reset();
  mockSockets.length = 0;
  log = [];
  storeSession({ accessToken: tokenFor(15 * MINUTE, 'old'), refreshToken: 'r', generation: 1 });
  app = launchApp(() => ({ body: { accessToken: tokenFor(15 * MINUTE, 'new') } }), log);
  await app.session.hydrate();
});

const shownToken = () => {
  let shown: object = {};
  mockSockets.at(-1)?.[1].auth((auth) => {
    shown = auth;
  });
  return shown;
};

it('follows the session: one connection, always with its newest token, none after it', async () => {
  expect(mockSockets.map(([url]) => url)).toEqual(['https://api.tavolex.test']);
  const [, , socket] = mockSockets[0]!;
  await app.session.forceRefresh();
  expect(socket.connects).toBe(2);
  expect(shownToken()).toEqual({ token: app.session.getAccessToken() });

  await app.session.logoutLocal();
  expect(socket.connected).toBe(false);
  expect(mockSockets).toHaveLength(1);
});

it('renews the token when the server refuses it, and only then', async () => {
  const [, , socket] = mockSockets[0]!;
  const before = socket.connects;
  socket.refuse('timeout');
  await jest.advanceTimersByTimeAsync(2000);
  expect([log.length, socket.connects]).toEqual([0, before]);

  socket.refuse('JWT expired');
  await jest.advanceTimersByTimeAsync(2000);
  expect(log.map(({ path }) => path)).toEqual(['/auth/refresh']);
  expect(socket.connected).toBe(true);

  socket.handlers.disconnect?.('io server disconnect');
  expect(socket.connects).toBeGreaterThan(before + 1);
});

it('asks less and less often when the server refuses for ever', async () => {
  const [, , socket] = mockSockets[0]!;
  socket.connect = () => {
    setTimeout(() => socket.refuse('unauthorized'), 50);
    return socket;
  };
  socket.refuse('unauthorized');
  await jest.advanceTimersByTimeAsync(30_000);
  expect(log.length).toBeGreaterThan(2);
  expect(log.length).toBeLessThan(8);
});
