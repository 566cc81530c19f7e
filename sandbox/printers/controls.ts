/*
 * Offers HTTP controls over one shared Printers object: they list, clear and draw the kept
 * tickets, set a printer's mode, and pass tickets on to a printer for the browser build. Reads and
 * settings act on that object directly, while the connect and print routes go through the relay,
 * whose outcome becomes a status code. The Bluetooth search lives on the same object and stays
 * until it is replaced; clearing the jobs leaves it alone.
 */
import { Type } from '@sinclair/typebox';
import { isNothingSent } from '@/platform/printer/printerError';
import { notFound } from '../core/errors';
import { type ControlDefinition, control, RawReply } from '../core/route';
import { OneOf } from '../core/schemas';
import type { Printers } from './printers';
import { receiptsPage } from './receiptsPage';
import { bluetoothReport, relay } from './relay';

const Target = Type.Object({ address: Type.String() });
/**
 * Both fields are optional, and each PUT replaces the whole search, so an empty object brings the
 * sandbox's own devices back.
 */
const Search = Type.Object({
  devices: Type.Optional(
    Type.Array(
      Type.Object({
        name: Type.String(),
        address: Type.Optional(Type.String()),
        bonded: Type.Optional(Type.Boolean()),
      }),
    ),
  ),
  failure: Type.Optional(Type.String()),
});

/**
 * Success answers 204 without a body. A rejection answers 502 with its message and whether nothing
 * had been sent by then, which tells the caller if part of the ticket may already be on paper.
 */
async function relayed(work: Promise<void>): Promise<RawReply> {
  try {
    await work;
    return new RawReply('', {}, 204);
  } catch (error) {
    const failure = { message: (error as Error).message, nothingSent: isNothingSent(error) };
    return new RawReply(JSON.stringify(failure), { 'Content-Type': 'application/json' }, 502);
  }
}

/** What tests, people and the browser app ask of the receipt printers. */
export const printerControls = (printers: Printers): ControlDefinition[] => [
  control({
    method: 'GET',
    path: '/receipts',
    handle: () => new RawReply(receiptsPage(printers), { 'Content-Type': 'text/html; charset=utf-8' }),
  }),
  control({
    method: 'GET',
    path: '/print-jobs',
    query: Type.Object({ port: Type.Optional(Type.Integer()), after: Type.Optional(Type.String()) }),
    handle: ({ query }) => printers.jobs(query),
  }),
  control({ method: 'DELETE', path: '/print-jobs', handle: () => printers.clear() }),
  control({
    method: 'GET',
    path: '/print-jobs/:id(^\\d+).png',
    async handle({ params }) {
      // Null also for an id that did exist, once its job was cleared or pushed out by newer ones.
      const picture = await printers.picture(params.id ?? '');
      if (!picture) throw notFound('No such receipt.');
      return new RawReply(picture, { 'Content-Type': 'image/png' });
    },
  }),
  control({
    method: 'PUT',
    path: '/printers/:port',
    body: Type.Object({
      mode: OneOf('ok', 'off', 'slow', 'break'),
      times: Type.Optional(Type.Integer({ minimum: 1 })),
    }),
    async handle({ params, body }) {
      const printer = printers.find(Number(params.port));
      if (!printer) throw notFound('No such printer.');
      // Without a count the mode holds until the next change. Waiting here means that a printer
      // which is switched on again is listening before the answer goes out.
      await printer.setMode(body.mode, body.times);
    },
  }),

  control({
    method: 'GET',
    path: '/relay/bluetooth',
    handle: () => bluetoothReport(printers.bluetoothSearch),
  }),
  control({
    method: 'PUT',
    path: '/relay/bluetooth',
    body: Search,
    handle({ body }) {
      printers.bluetoothSearch = body;
    },
  }),
  control({
    method: 'POST',
    path: '/relay/connect',
    query: Target,
    // No bytes are passed, so this only asks whether the printer takes a connection.
    handle: ({ query }) => relayed(relay(printers, query.address)),
  }),
  control({
    method: 'POST',
    path: '/relay/print',
    query: Target,
    handle: ({ query, body }) => relayed(relay(printers, query.address, body as Buffer)),
  }),
];
