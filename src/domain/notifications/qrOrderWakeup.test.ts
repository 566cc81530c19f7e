import { sandbox } from '@/platform/sandbox';
import { launchApp, MINUTE, storeSession, tokenFor } from '@/testing/launchApp';
import type { QrOrderPushData } from './qrOrderWakeup';

const TICKET = { dispatchKey: 'qr-kot:1:NEW', lines: [{ name: 'Dal', quantity: 1 }], reason: 'server' };
const ORDER: QrOrderPushData = {
  type: 'new_qr_order',
  orderId: ' 1 ',
  tableName: 'T4',
  dispatchKey: 'qr-kot:1:NEW',
};

beforeEach(() => {
  jest.useFakeTimers();
  sandbox.reset();
});

/** What a message in the foreground sets off: each slot's name and what it was given. */
async function wakeWith(data: QrOrderPushData, { signedIn = true, printed = false } = {}) {
  if (signedIn) storeSession({ accessToken: tokenFor(15 * MINUTE), generation: 1 });
  launchApp(() => ({}));
  const { fillStartupSlots } =
    require('@/server/session/startupSlots') as typeof import('@/server/session/startupSlots');
  const { handleQrOrderFcmWakeup } = require('./qrOrderWakeup') as typeof import('./qrOrderWakeup');
  const { useAuthStore } =
    require('@/server/session/authStore') as typeof import('@/server/session/authStore');
  useAuthStore.setState({ user: { _id: 'asha' } });
  const done: [string, unknown][] = [];
  const note = (name: string) => async (given: unknown) => void done.push([name, given]);
  fillStartupSlots({
    isPrinted: () => printed,
    playGuestQrIncomingAlert: note('alert'),
    announceKotOrderVoice: note('new order'),
    announceQrOrderAddOn: note('add-on'),
    handleServerKotPrintRequest: note('print'),
  });
  await handleQrOrderFcmWakeup({ data } as never, 'fcm_foreground_qr_order');
  return done;
}

it('alerts, announces and prints a new order', async () => {
  expect(await wakeWith({ ...ORDER, kotPayload: JSON.stringify(TICKET) })).toEqual([
    ['alert', { dedupeKey: 'qr-kot:1:NEW' }],
    ['new order', expect.objectContaining({ table: { tableNumber: 'T4' }, items: TICKET.lines })],
    ['print', { ...TICKET, reason: 'fcm_foreground_qr_order' }],
  ]);
});

it('makes a ticket of the ids when the sent one is broken, and announces an add-on as such', async () => {
  const done = await wakeWith({
    printJobId: 'j1',
    kotType: 'ADD',
    orderVersion: '3',
    extensionNo: '0',
    kotPayload: '{',
  });
  expect(done).toEqual([
    ['alert', { dedupeKey: 'job:j1' }],
    ['add-on', expect.objectContaining({ version: 3, extensionNo: undefined })],
    ['print', expect.objectContaining({ printJobId: 'j1', kotType: 'ADD', version: 3 })],
  ]);
});

it.each<[string, QrOrderPushData, object, string[]]>([
  ['is printed already', ORDER, { printed: true }, ['print']],
  ['is sent again silently', { ...ORDER, deliveryMode: 'Retry' }, {}, ['print']],
  ['tells whoever accepted it', { ...ORDER, kotPayload: '{"actorUserId": "asha"}' }, {}, ['print']],
  ['takes dishes back', { ...ORDER, kotType: 'CANCEL' }, {}, ['print']],
  ['is about something else', { type: 'CHAT', orderId: '1' }, {}, []],
  ['reaches a signed-out device', ORDER, { signedIn: false }, []],
])('does only what is left to do when a message %s', async (_name, data, device, expected) => {
  expect((await wakeWith(data, device)).map(([name]) => name)).toEqual(expected);
});
