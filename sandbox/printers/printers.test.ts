/*
 * Runs three printers and the sandbox server in front of them, feeds them through raw sockets and
 * through the relay, and checks the jobs that come out. Printers and server are shared by all the
 * tests. Only the jobs are cleared before each one: job numbers, modes and the Bluetooth search
 * carry over, so a test that changes a mode or the search has to bring it back to normal.
 */
import { createConnection } from 'node:net';
import { inflateSync } from 'node:zlib';
import type { FastifyInstance } from 'fastify';
import { buildServer } from '../core/server';
import { World } from '../core/world';
import { createPrinters, type Printers, type PrintJob, printerControls } from '.';

let printers: Printers;
let app: FastifyInstance;

beforeAll(async () => {
  // Port 0 lets the system choose free ports; the tests still name the printers 9100 to 9102.
  printers = await createPrinters({ ports: { billing: 0, kitchen: 0, bar: 0 } });
  app = await buildServer(new World(), { routes: [], controls: printerControls(printers) });
});
beforeEach(() => printers.clear());
afterAll(async () => {
  printers.close();
  await app.close();
});

/**
 * Reset, centre, bold title, one dish, three empty rows, cut: 42 bytes. The empty rows don't show
 * in a job's text, because its end is trimmed.
 */
const TICKET = Buffer.from(
  '\x1b@\x1ba\x01\x1bE\x01TABLE 5\x1bE\x00\n2 x Masala Dosa\n\x1bd\x03\x1dVB\x00',
  'latin1',
);

/** What any program can do: write to the port and hang up. */
async function send(port: number, bytes: Buffer): Promise<void> {
  const socket = createConnection(printers.find(port)!.address);
  socket.end(bytes);
  // Incoming data has to be consumed, or the socket never reaches its end and "close" doesn't
  // come.
  socket.resume();
  // The printer closes its side after reading everything and finishes the last paper in the same
  // step, so the job is there when this resolves.
  await new Promise((resolve) => socket.once('close', resolve));
}

const relay = (path: string, address: string, payload?: Buffer) =>
  app.inject({
    method: 'POST',
    url: `/__sandbox/relay/${path}?address=${encodeURIComponent(address)}`,
    payload,
    headers: payload && { 'content-type': 'application/octet-stream' },
  });
const jobs = async (query = ''): Promise<PrintJob[]> =>
  (await app.inject(`/__sandbox/print-jobs${query}`)).json().data;
const setMode = (port: number, mode: string, times?: number) =>
  app.inject({ method: 'PUT', url: `/__sandbox/printers/${port}`, payload: { mode, times } });

test('bytes from any program lie on the printer as a receipt', async () => {
  await send(9101, Buffer.concat([TICKET, TICKET]));
  await send(9102, Buffer.from('plain text without an end'));
  const text = 'TABLE 5\n2 x Masala Dosa';
  const all = await jobs();
  expect(all).toMatchObject([
    { port: 9101, text, cuts: 1, unknown: [], bytes: TICKET.length },
    { port: 9101, text, cuts: 1, unknown: [] },
    { port: 9102, text: 'plain text without an end', cuts: 0, unknown: [] },
  ]);
  // Both filters apply together: the first kitchen ticket is known already and the third job lies
  // on another printer.
  expect(await jobs(`?port=9101&after=${all[0]!.id}`)).toEqual([all[1]]);

  const { rawPayload: png } = await app.inject(all[0]!.png);
  // A PNG's header holds width and height as big-endian numbers at bytes 16 and 20.
  const [width, height] = [png.readUInt32BE(16), png.readUInt32BE(20)];
  expect(width).toBe(384);
  // The picture's rows are complete and not all white.
  const rows = inflateSync(png.subarray(png.indexOf('IDAT') + 4, png.indexOf('IEND') - 8));
  // One bit a dot, and a filter byte before each row: 384 / 8 + 1 = 49 bytes a row.
  expect(rows).toHaveLength((width / 8 + 1) * height);
  expect(new Set(rows).size).toBeGreaterThan(20);
  expect((await app.inject('/__sandbox/receipts')).body).toContain(all[2]!.png);
  await app.inject({ method: 'DELETE', url: '/__sandbox/print-jobs' });
  expect(await jobs()).toEqual([]);
});

test('bytes that no command explains are named, in whatever pieces they come', async () => {
  const socket = createConnection(printers.find(9100)!.address);
  // A picture command with a stride of 1 byte and a height of 2 rows, so 8x2 dots, followed by its
  // two data bytes.
  const picture = Buffer.from([0x1d, 0x76, 0x30, 0, 1, 0, 2, 0, 0x80, 0x01]);
  // Sent byte by byte, so the reader has to keep incomplete commands until the rest arrives.
  for (const byte of Buffer.concat([picture, Buffer.from([0x1b, 0x74, 16, 0xe0]), TICKET])) {
    socket.write(Buffer.of(byte));
    await new Promise(setImmediate);
  }
  await new Promise<void>((resolve) => socket.end(resolve));
  // The wait above covers only this side's end; the printer may still be reading.
  while (printers.jobs().length === 0) await new Promise(setImmediate);
  // The reader gives up only the 0x1b of an unknown command and reads on behind it. So 0x74 is
  // printed as the "t" before TABLE, while 16 and 0xe0 are no printable characters and join the
  // unknown bytes.
  expect(await jobs()).toMatchObject([
    { text: '[picture 8x2]\ntTABLE 5\n2 x Masala Dosa', unknown: [0x1b, 16, 0xe0] },
  ]);
});

test('the relay reaches the printers under their usual addresses, and nothing else', async () => {
  for (const address of ['tcp://127.0.0.1:9101', '127.0.0.1:9101', '00:11:22:33:91:01']) {
    expect((await relay('connect', address)).statusCode).toBe(204);
    expect((await relay('print', address, TICKET)).statusCode).toBe(204);
  }
  // Three jobs from six requests: a connection without bytes leaves no paper.
  expect(await jobs('?port=9101')).toHaveLength(3);
  const { port } = printers.find(9101)!.address;
  // The port on which the printer really listens is refused too, since the relay looks printers up
  // by their known number.
  for (const address of [
    `127.0.0.1:${port}`,
    'tcp://192.168.1.50',
    'tcp://localhost:9101',
    '00:00:00:00:00:00',
    'x',
  ]) {
    const refused = await relay('print', address, TICKET);
    expect([refused.statusCode, refused.json()]).toEqual([
      502,
      { message: 'No route to printer', nothingSent: true },
    ]);
  }
});

test('a printer can be off, or break off, as often as a test wants', async () => {
  await setMode(9100, 'off', 2);
  const results = [];
  for (let round = 0; round < 3; round++) results.push((await relay('connect', '127.0.0.1:9100')).statusCode);
  // The relay counts the refused attempts; the second one uses up the mode and opens the printer
  // again, so the third gets through.
  expect(results).toEqual([502, 502, 204]);

  await setMode(9100, 'break', 1);
  // Asking whether it is there doesn't count.
  await relay('connect', '127.0.0.1:9100');
  const broken = await relay('print', '127.0.0.1:9100', TICKET);
  expect([broken.statusCode, broken.json().nothingSent]).toEqual([502, false]);
  expect((await relay('print', '127.0.0.1:9100', TICKET)).statusCode).toBe(204);
  // The cut stands at the very end of the ticket, so the half that was printed before the break
  // has none.
  expect((await jobs()).map(({ cuts }) => cuts)).toEqual([0, 1]);
  expect((await setMode(9100, 'sleepy')).statusCode).toBe(400);
});

test('the search for Bluetooth printers finds what a test wants', async () => {
  const found = async () => (await app.inject('/__sandbox/relay/bluetooth')).json().data;
  const usual = await found();
  expect(usual.devices).toHaveLength(3);
  const search = (payload: object) =>
    app.inject({ method: 'PUT', url: '/__sandbox/relay/bluetooth', payload });
  await search({ devices: [{ name: 'Old printer' }], failure: 'Scan failed' });
  // Fields left out of a device are filled in: an empty address, the id equal to it, and paired.
  expect(await found()).toMatchObject({
    devices: [{ name: 'Old printer', address: '', id: '', bonded: true }],
    failure: 'Scan failed',
  });
  await search({});
  expect(await found()).toEqual(usual);
});
