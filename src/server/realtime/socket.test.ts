import { sandbox } from '@/platform/sandbox';
import { launchApp, MINUTE, storeSession, type TestApp, tokenFor } from '@/testing/launchApp';
import type { SentRequest } from '@/testing/transport';

/** Stands for the library's client: connects at once and lets the test speak for the server. */
class MockSocket {
  connected = true;
  handlers: Record<string, (given: unknown) => void> = {};
  connects = 0;
  /**
   * The socket module reads this to tell a refusal from a broken line, and reconnects with a new
   * token only while it is false.
   */
  get active() {
    return this.connected;
  }
  on = (event: string, handler: (given: unknown) => void) => {
    // Keeps one handler per event; a second registration would replace the first.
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
  /**
   * The flag has to fall before the handler runs, because the handler looks at `active` straight
   * away.
   */
  refuse(message: string) {
    this.connected = false;
    this.handlers.connect_error?.(new Error(message));
  }
}

/**
 * Jest lifts the mock's factory above the imports and lets it use outer variables only if their
 * names begin with "mock".
 */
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
  // Emptied in place: the mocked `io` pushes into this same array.
  mockSockets.length = 0;
  log = [];
  storeSession({ accessToken: tokenFor(15 * MINUTE, 'old'), refreshToken: 'r', generation: 1 });
  app = launchApp(() => ({ body: { accessToken: tokenFor(15 * MINUTE, 'new') } }), log);
  await app.session.hydrate();
});

/**
 * Asks the newest socket's `auth` option for its answer, as the library does at each attempt.
 */
const shownToken = () => {
  let shown: object = {};
  mockSockets.at(-1)?.[1].auth((auth) => {
    shown = auth;
  });
  return shown;
};

it('stays as it is when tokens change, shows the newest when it connects, and ends with the session', async () => {
  expect(mockSockets.map(([url]) => url)).toEqual(['https://api.tavolex.test']);
  const [, , socket] = mockSockets[0]!;
  await app.session.forceRefresh();
  expect(socket.connects).toBe(0);
  expect(shownToken()).toEqual({ token: app.session.getAccessToken() });

  await app.session.logoutLocal();
  expect(socket.connected).toBe(false);
  expect(mockSockets).toHaveLength(1);
});

it('renews the token when the server refuses it, and only then', async () => {
  const [, , socket] = mockSockets[0]!;
  const before = socket.connects;
  // "timeout" doesn't match the pattern for refused tokens, so neither a renewal nor a connect of
  // the module's own may follow.
  socket.refuse('timeout');
  await jest.advanceTimersByTimeAsync(2000);
  expect([log.length, socket.connects]).toEqual([0, before]);

  socket.refuse('JWT expired');
  await jest.advanceTimersByTimeAsync(2000);
  expect(log.map(({ path }) => path)).toEqual(['/auth/refresh']);
  expect(socket.connected).toBe(true);

  // The refusal above used up the wait of 0 ms and raised it to 1000 ms, so the cut below is
  // answered just as the 1000 ms have passed.
  const connects = socket.connects;
  socket.handlers.disconnect?.('io server disconnect');
  await jest.advanceTimersByTimeAsync(1000);
  expect(socket.connects).toBe(connects + 1);
});

it.each([
  ['refuses it', (socket: MockSocket) => socket.refuse('unauthorized')],
  [
    'cuts it',
    (socket: MockSocket) => {
      // The connect starts the one-minute timer that would reset the wait; the disconnect right
      // after it clears that timer, so the waits keep growing.
      socket.handlers.connect?.(undefined);
      socket.handlers.disconnect?.('io server disconnect');
    },
  ],
])('connects less and less often to a server that %s for ever', async (_name, end) => {
  const [, , socket] = mockSockets[0]!;
  // Every attempt ends the same way 50 ms later. The waits run 0, 1, 3, 7, 15, 31 and then 60 s
  // each, which makes about 15 connects in ten minutes for the server that cuts.
  socket.connect = () => {
    socket.connects += 1;
    setTimeout(end, 50, socket);
    return socket;
  };
  end(socket);
  await jest.advanceTimersByTimeAsync(10 * MINUTE);
  expect(socket.connects).toBeGreaterThan(8);
  expect(socket.connects).toBeLessThan(30);
  // Connecting goes on for ever, but asking for new tokens must not keep pace with it.
  expect(log.length).toBeLessThan(10);
});
