/*
 * Checks who may talk to the sandbox, first as a table of Host and Origin pairs for `isWelcome`,
 * then over real HTTP against a running server, including its Socket.IO address.
 */
import type { AddressInfo } from 'node:net';
import { openLiveBench } from '../testing/device';
import { isWelcome } from './visitors';

// Programs send no Origin, and browsers send the text "null" for a page without a usable one. In
// the last row Host and Origin agree, so comparing the two isn't enough: the host name itself must
// be refused.
test.each([
  ['a program', '127.0.0.1:8090', undefined, true],
  ['the app that the sandbox serves', '192.168.1.20:8090', 'http://192.168.1.20:8090', true],
  ['the app with live reload', 'localhost:8091', 'http://localhost:8081', true],
  ['the same under another name', '[::1]:8091', 'http://127.0.0.1:8081', true],
  ['a foreign page', '127.0.0.1:8090', 'https://news.example', false],
  ['a page of the neighbour', '192.168.1.20:8090', 'http://192.168.1.66:8090', false],
  ['a page that hides its name', '127.0.0.1:8090', 'null', false],
  ['whoever uses a name that points here', 'news.example:8090', undefined, false],
  ['a page under such a name', 'news.example:8090', 'http://news.example:8090', false],
])('%s at %s, coming from %s: %s', (_who, host, origin, expected) => {
  expect(isWelcome({ host, origin })).toBe(expected);
});

test('the app may sign in from a page of its own; a foreign page hears and changes nothing', async () => {
  const bench = await openLiveBench();
  const { port } = bench.app.server.address() as AddressInfo;
  const url = `http://127.0.0.1:${port}`;
  const statusFor = async (origin: string, path: string, method: string) => {
    // The second header makes an OPTIONS request a CORS preflight. Node's fetch lets the test set
    // Origin itself, which a browser doesn't allow.
    const headers = { origin, 'access-control-request-method': 'POST' };
    return (await fetch(url + path, { method, headers })).status;
  };
  const page = 'http://localhost:8081';
  const stranger = 'https://news.example';
  expect(await statusFor(page, '/api/auth/login', 'OPTIONS')).toBe(204);
  expect(await statusFor(stranger, '/api/auth/login', 'OPTIONS')).toBe(403);
  expect(await statusFor(stranger, '/__sandbox/requests', 'GET')).toBe(403);
  expect(await statusFor(stranger, '/__sandbox/data/orders', 'POST')).toBe(403);
  // Opens a Socket.IO session by polling. `buildServer` has no route for this address, so it is
  // tried separately.
  const handshake = '/socket.io/?EIO=4&transport=polling';
  expect([await statusFor(page, handshake, 'GET'), await statusFor(stranger, handshake, 'GET')]).toEqual([
    200, 403,
  ]);
  await bench.close();
});
