/*
 * Tests the sandbox's own foundations: reading input, byte ranges, dates, the request log, planted
 * faults, laid records and the serving of the browser app. The small helpers are called directly.
 * Tests of the log, of faults and of records go through a bench with the full set of routes, while
 * those that need their own control or static folder build a server around a new `World`.
 */
import { mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { Type } from '@sinclair/typebox';
import { openBench } from '../testing/bench';
import { readInput } from './input';
import { control } from './route';
import { OneOf } from './schemas';
import { readRange } from './servedFiles';
import { buildServer } from './server';
import { addDays, localDate, localMoment, readTime } from './time';
import { World } from './world';

describe('reading input', () => {
  // One member for each case that is read differently: required, bounded, nullable, one of fixed
  // words, and a nested list.
  const Dish = Type.Object({
    name: Type.String(),
    price: Type.Number({ minimum: 0 }),
    isVeg: Type.Optional(Type.Union([Type.Boolean(), Type.Null()])),
    station: Type.Optional(OneOf('bar', 'kitchen')),
    sizes: Type.Optional(Type.Array(Type.Object({ price: Type.Number({ exclusiveMinimum: 0 }) }))),
  });
  const dish = { name: 'Chai', price: 30 };

  // Null is kept for `isVeg`, whose schema allows it, and dropped for `station`, which is merely
  // optional.
  test.each([
    ['numeric texts', { ...dish, price: ' 30.50 ' }, { ...dish, price: 30.5 }],
    ['flags as a form sends them', { ...dish, isVeg: 'false' }, { ...dish, isVeg: false }],
    ['null as a form sends it', { ...dish, isVeg: 'null' }, { ...dish, isVeg: null }],
    ['lists as a form sends them', { ...dish, sizes: '[{"price":"5"}]' }, { ...dish, sizes: [{ price: 5 }] }],
    ['a number where a text belongs', { ...dish, name: 7 }, { ...dish, name: '7' }],
    ['null for something optional', { ...dish, station: null }, dish],
    ['members nobody knows', { ...dish, role: 'owner', _id: 'x' }, dish],
  ])('takes %s', (_what, sent, read) => {
    // `toEqual` treats an undefined member like a missing one, so either result would pass for a
    // dropped member.
    expect(readInput(Dish, sent)).toEqual(read);
  });

  test.each([
    [{ name: 'Chai' }, 'Price is missing.'],
    [{ ...dish, price: null }, 'Price is missing.'],
    [{ ...dish, price: '' }, 'Price is missing.'],
    [{ ...dish, price: 'cheap' }, 'Price must be a number.'],
    [{ ...dish, price: '0x1F' }, 'Price must be a number.'],
    [{ ...dish, price: true }, 'Price must be a number.'],
    [{ ...dish, price: -1 }, 'Price must be at least 0.'],
    [{ ...dish, station: 'roof' }, 'Station is not valid.'],
    [{ ...dish, sizes: [{ price: 5 }, { price: 0 }] }, 'Price (line 2) must be above 0.'],
    [[], 'The request is not complete.'],
  ])('refuses %j with a sentence', (sent, message) => {
    expect(() => readInput(Dish, sent)).toThrow(message);
  });
});

// The 100 bytes are numbered 0 to 99 and both ends are included. An end beyond the last byte is
// cut to 99, and '-10' means the last ten. A start at 100 can't be met, while a reversed or
// multiple range counts as no range at all.
test.each([
  [undefined, undefined],
  ['bytes=0-', { from: 0, to: 99 }],
  ['bytes=40-59', { from: 40, to: 59 }],
  ['bytes=90-200', { from: 90, to: 99 }],
  ['bytes=-10', { from: 90, to: 99 }],
  ['bytes=-200', { from: 0, to: 99 }],
  ['bytes=100-', 'unsatisfiable'],
  ['bytes=9-3', undefined],
  ['bytes=1-2,5-6', undefined],
])('the range %s of 100 bytes', (header, range) => {
  expect(readRange(header, 100)).toEqual(range);
});

test('dates belong to the restaurants’ zone', () => {
  // Local midnight is at 18:30 UTC, so these two moments, one second apart, have different dates.
  expect(localDate('2026-03-05T18:29:59Z')).toBe('2026-03-05');
  expect(localDate('2026-03-05T18:30:00Z')).toBe('2026-03-06');
  expect(localMoment('2026-03-06', '09:00')).toBe(Date.parse('2026-03-06T03:30:00Z'));
  expect(addDays('2026-02-28', 1)).toBe('2026-03-01');
  // A text of digits is read as milliseconds; 1e300 is a number but lies beyond what a `Date` can
  // hold.
  expect([
    readTime('2026-03-05T00:00:00Z'),
    readTime('1700000000000'),
    readTime('soon'),
    readTime(1e300),
  ]).toEqual([Date.parse('2026-03-05T00:00:00Z'), 1_700_000_000_000, undefined, undefined]);
});

test('the log shows what was sent and answered, and is gone after a reset', async () => {
  const bench = await openBench();
  // Sent with the first two requests, so the second is answered as a repeat of the first even
  // though its body lacks `hat`.
  const key = { 'idempotency-key': 'k1' };
  await bench.as(4).post('/menu', { name: 'Poha', price: '60', hat: 1 }, key);
  await bench.as(4).post('/menu', { name: 'Poha', price: '60' }, key);
  // Not even valid JSON and without a key, yet it must appear in the log with its 400.
  await bench.as(4).send('POST', '/menu', '{"name":');
  const log = async (query = '') => (await bench.nobody.get(`/__sandbox/requests?${query}`)).body.data;
  const entries = await log('method=post&path=/menu');
  // The body is logged as it was sent: the price is still a text and the unknown `hat` is still
  // there.
  expect(entries).toMatchObject([
    {
      path: '/menu',
      status: 200,
      replayed: false,
      body: { name: 'Poha', price: '60', hat: 1 },
      headers: key,
    },
    { status: 200, replayed: true },
    { status: 400 },
  ]);
  // A path is not matched by its beginning: '/men' doesn't find '/menu'.
  expect(await log('path=/men')).toEqual([]);
  await bench.nobody.post('/__sandbox/reset');
  expect(await log()).toEqual([]);
});

test('a gateway can fail although the work is done', async () => {
  const bench = await openBench();
  // `afterWork` lets the route finish before its answer is replaced by the 502; `times` uses the
  // fault up after two requests.
  const fault = { path: '/menu', status: 502, afterWork: true, times: 2 };
  await bench.nobody.post('/__sandbox/faults', fault);
  const add = (price: number) =>
    bench.as(4).post('/menu', { name: 'Poha', price }, { 'idempotency-key': `k${price}` });
  // Both look alike to the client, though the first dish was stored and the second, with its
  // negative price, was refused.
  expect([(await add(60)).status, (await add(-1)).status]).toEqual([502, 502]);
  expect(bench.world.dishes.everything().filter(({ name }) => name === 'Poha')).toHaveLength(1);
  // The fault is used up, and the same key brings back the dish added before, so the retry adds no
  // second one.
  expect((await add(60)).body.data).toMatchObject({ name: 'Poha', price: 60 });
  expect(bench.world.dishes.everything().filter(({ name }) => name === 'Poha')).toHaveLength(1);
});

test('a fault of the server is told without a word of what people sent', async () => {
  // Keeps the expected error out of the test output and records what would have been printed.
  const print = jest.spyOn(console, 'error').mockImplementation();
  const failing = control({
    method: 'POST',
    path: '/fail',
    handle({ body }) {
      // The word is in the message as well as in the body, and on a second line, so dropping just
      // the first line of the error would not be enough.
      throw new Error(`first line\nsecret ${JSON.stringify(body)}`);
    },
  });
  const app = await buildServer(new World(), { routes: [], controls: [failing] });
  const answer = await app.inject({
    method: 'POST',
    url: '/__sandbox/fail',
    payload: { password: 'secret' },
  });
  expect([answer.statusCode, answer.json().code]).toEqual([500, 'FAILED']);
  const printed = print.mock.calls.flat().join('\n');
  // The name of this file can come from the stack, so the place of the fault is still told while
  // its message is left out.
  expect(printed).toContain('core.test.ts');
  expect(printed).not.toContain('secret');
  // Without this, errors of later tests would stay silent.
  print.mockRestore();
});

test('a record that a test lays needs only what the test is about', async () => {
  const bench = await openBench();
  const lay = (collection: string, record: object) =>
    bench.nobody.post(`/__sandbox/data/${collection}`, record);
  const { _id: tableId } = (await lay('tables', { tableNumber: '99' })).body.data;
  // Names the table by its id, which is how the list of tables finds its current order further
  // down.
  await lay('orders', { table: { _id: tableId, tableNumber: '99' }, orderType: 'dine-in', totalAmount: 50 });
  await lay('dishes', { name: 'Poha', price: 60 });
  await lay('materials', { name: 'Flattened Rice', currentStock: 5 });
  await lay('customers', { name: 'Jo', phone: '9000000399' });
  const first = async (path: string) => (await bench.as(1).get(path)).body.data[0];
  // The status was not sent; it comes from the blank order.
  expect(await first('/orders')).toMatchObject({ totalAmount: 50, status: 'confirmed' });
  const menu = (await bench.as(1).get('/menu')).body.data;
  expect(menu.find((row: { name: string }) => row.name === 'Poha')).toMatchObject({ hasVariants: false });
  // The search ignores case, as the name was laid as 'Flattened Rice'.
  expect(await first('/raw-materials?search=flattened')).toMatchObject({ currentStock: 5 });
  expect(await first('/crm/customers?search=0399')).toMatchObject({ phone: '9000000399', totalOrders: 0 });
  const tables = (await bench.as(1).get('/tables')).body.data;
  // Laying an order writes just that record, so the table keeps the blank's 'available' although
  // its row shows an order.
  expect(tables.find((row: { _id: string }) => row._id === tableId)).toMatchObject({
    status: 'available',
    currentOrder: { totalAmount: 50 },
  });
});

test('a switched-off family of routes is unknown, also without a session', async () => {
  const bench = await openBench();
  await bench.nobody.patch('/__sandbox/options', { onlineOrdersRoutes: false });
  // Asked without a session on purpose: the answer must be 404 and not 401, so the switch counts
  // before the sign-in.
  const { status, body } = await bench.nobody.get('/online-orders/summary');
  expect([status, body.message]).toEqual([404, 'Route not found: online-orders']);
});

test('the browser app answers for its own addresses, and only for those', async () => {
  const staticDir = mkdtempSync(path.join(tmpdir(), 'app-'));
  writeFileSync(path.join(staticDir, 'index.html'), '<h1>App</h1>');
  writeFileSync(path.join(staticDir, 'main.js'), 'start()');
  const app = await buildServer(new World(), { routes: [], controls: [], staticDir });
  // An address without a file gets the app's page, so that '/orders/7' can be opened directly. A
  // missing script or an unknown '/api' address must be a 404, since a page in its place would be
  // taken for the script or the data. The encoded climb out of the folder gets 400.
  const answers = ['/', '/orders/7?tab=qr', '/main.js', '/gone.js', '/api/gone', '/..%2f..%2fetc/passwd'].map(
    async (url) => {
      const { statusCode, payload } = await app.inject(url);
      // The text counts just for a 200; for a refusal the status is enough.
      return [url, statusCode, statusCode === 200 ? payload : ''];
    },
  );
  expect(await Promise.all(answers)).toEqual([
    ['/', 200, '<h1>App</h1>'],
    ['/orders/7?tab=qr', 200, '<h1>App</h1>'],
    ['/main.js', 200, 'start()'],
    ['/gone.js', 404, ''],
    ['/api/gone', 404, ''],
    ['/..%2f..%2fetc/passwd', 400, ''],
  ]);
  // `firstPage` takes the place of index.html at each page address, while other files still come
  // from the folder.
  const prepared = await buildServer(new World(), { routes: [], controls: [], staticDir, firstPage: 'Mine' });
  const pages = ['/', '/orders/7', '/main.js'].map(async (url) => (await prepared.inject(url)).payload);
  expect(await Promise.all(pages)).toEqual(['Mine', 'Mine', 'start()']);
});
