import { computeOrderBilling } from '@/domain/billing/orderBilling';
import { sandbox } from '@/platform/sandbox';
import type { AuthRestaurant, AuthUser } from '@/server/session/user';
import { launchApp, MINUTE, storeSession, tokenFor } from '@/testing/launchApp';
import { tokenIssuedAt } from '@/testing/tokenIssuedAt';
import type { Reply, SentRequest } from '@/testing/transport';
import type { BillPrintRequest } from './billPrintParams';

type Answers = Record<string, Reply | 'lost' | 'silent'>;

const ORDER_ID = '64b000000000000000abcdef';
const WEEK_MS = 604_800_000;
const restaurant: AuthRestaurant = {
  _id: 'r1',
  name: 'Rasoi',
  gstNumber: '27AAAAA0000A1Z5',
  logo: '/uploads/logo.png',
  settings: { billMessagePreset: 'none' },
};
const owner: AuthUser = { _id: 'u1', name: 'Meera', restaurant };
const codeReply = { body: { data: { token: 't', url: 'https://site.test/review/t' } } };

let answers: Answers;
let log: SentRequest[];

/** The app as after a start with somebody signed in: what the device stores is still there. */
async function start(user: AuthUser = owner) {
  storeSession({ accessToken: tokenFor(60 * 24 * 30 * MINUTE), refreshToken: 'r', user });
  const { session, useAuthStore } = launchApp(
    ({ method, path }) =>
      path === '/auth/me' ? { body: { data: user } } : (answers[`${method} ${path}`] ?? { status: 404 }),
    log,
  );
  await useAuthStore.getState().checkAuth();
  await jest.advanceTimersByTimeAsync(0);
  session.stopWatchdog();
  const { usePosSettingsStore } = require('@/domain/settings/posSettingsStore');
  const params: typeof import('./billPrintParams') = require('./billPrintParams');
  const reviews: typeof import('./billReviewQr') = require('./billReviewQr');
  const build = (request: Partial<BillPrintRequest> = {}) =>
    params.buildBillPrintParams({
      address: 'tcp://till',
      orderNumber: ' 17 ',
      orderType: 'counter',
      totalAmount: 105,
      items: [],
      ...request,
    });
  return { ...params, ...reviews, build, useAuthStore, settings: usePosSettingsStore };
}

let app: Awaited<ReturnType<typeof start>>;
beforeEach(async () => {
  jest.useFakeTimers({ now: new Date('2025-05-15T08:35:09Z') });
  sandbox.reset();
  answers = { 'GET /restaurant': { body: {} }, 'GET /reviews/restaurant-qr': codeReply };
  log = [];
  app = await start();
});
afterAll(() => jest.useRealTimers());

const asked = () =>
  log.map(({ method, path }) => `${method} ${path}`).filter((request) => !request.endsWith('/auth/me'));

async function built(request: Partial<BillPrintRequest> = {}) {
  const building = app.build(request);
  await jest.advanceTimersByTimeAsync(2_500);
  return building;
}

test('a bill without computed tax shows the restaurant’s number and no amounts', async () => {
  expect(await built({ customerName: ' ', invoiceNumber: 'INV-9' })).toEqual({
    address: 'tcp://till',
    paperWidth: 42,
    restaurantName: 'Rasoi',
    shopName: 'Rasoi',
    orderNumber: 'INV-9',
    billNumber: 'INV-9',
    invoiceNumber: 'INV-9',
    orderType: 'counter',
    totalAmount: 105,
    items: [],
    gstNumber: '27AAAAA0000A1Z5',
    dateTime: expect.stringMatching(/^15\/5\/2025, \d{1,2}:\d\d:09 [ap]m$/),
    cashierName: 'Meera',
    isReprint: false,
    includeGST: true,
    gstPercent: 5,
    receiptType: 'tax_invoice',
    thankYouMessage: 'Thank you!',
    logoUrl: expect.stringMatching(/^https?:\/\/[^/]+\/uploads\/logo.png$/),
    logoMaxWidthDots: 288,
    reviewQrUrl: 'https://site.test/review/t',
    reviewQrModuleSize: 4,
  });
});

test('a table’s bill names the restaurant’s GST number without any tax, a counter sale without GST doesn’t', async () => {
  const settings = { gstEnabled: true, gstMode: 'exclusive', defaultGstPercent: 5, igstPercent: 0 } as const;
  const billing = computeOrderBilling(100, { ...settings, showGstBreakup: true }, false);
  const gstNumberOf = async (orderType: string, isReprint: boolean) =>
    (await built({ orderType, isReprint, billing })).gstNumber;
  for (const isReprint of [false, true]) {
    expect(await gstNumberOf('dine-in', isReprint)).toBe(restaurant.gstNumber);
    expect(await gstNumberOf('counter', isReprint)).toBeUndefined();
  }
  app = await start({ ...owner, restaurant: { ...restaurant, settings: { gstEnabled: false } } });
  expect(await gstNumberOf('dine-in', false)).toBeUndefined();
});

test('a tablet that is dated a day ahead prints the day that it is', async () => {
  require('@/server/session/serverClock').learnServerTime(tokenIssuedAt(Date.now() - 86_400_000));
  const { dateTime, reprintLabel } = await built({ isReprint: true });
  expect([dateTime, reprintLabel]).toEqual(['14/5/2025, 2:05:09 pm', 'Reprinted: 14 May 2025, 02:05 pm']);
});

test('settings decide about logo, code and paper; a reprint says so', async () => {
  app.settings.setState({
    paperSize: '58mm',
    logoWidthPx: 180,
    reviewQrSize: 56,
    printReviewQrOnBill: false,
  });
  const bill = await built({ isReprint: true });
  expect(bill).toMatchObject({
    paperWidth: 32,
    logoMaxWidthDots: 216,
    reviewQrModuleSize: 3,
    isReprint: true,
    reprintLabel: expect.stringMatching(/^Reprinted: 15 May 2025, \d\d:\d\d [ap]m$/),
  });
  expect(bill.reviewQrUrl).toBeUndefined();
  expect(asked()).toEqual(['GET /restaurant']);
  app.settings.setState({ printRestaurantLogo: false });
  expect(await built()).not.toHaveProperty('logoUrl');
});

test.each([
  [100, 12, 12],
  [952.38, 47.62, 5],
  [0.33, 0.02, 5],
  [1_000, 25, 2.5],
])('an old bill of %d rupees with %d of tax shows its own rate', async (taxable, totalGst, gstPercent) => {
  const settings = { gstEnabled: true, gstMode: 'exclusive', defaultGstPercent: 5, igstPercent: 0 } as const;
  const today = computeOrderBilling(taxable, { ...settings, showGstBreakup: true });
  const gstBreakdown = { ...today.gstBreakdown!, taxable, totalGst };
  const bill = await built({ isReprint: true, billing: { ...today, gstBreakdown } });
  expect([bill.gstPercent, bill.gstBreakdown?.gstPercent]).toEqual([gstPercent, gstPercent]);
});

test('new settings are taken over first, at most every 20 seconds', async () => {
  const settings = { gstEnabled: false, billMessagePreset: 'namaste' };
  answers['GET /restaurant'] = { body: { data: { settings } } };
  const bill = await built();
  expect(bill).toMatchObject({
    includeGST: false,
    receiptType: 'customer_receipt',
    welcomeMessage: expect.stringMatching(/^Namaste/),
  });
  expect(bill.gstNumber).toBeUndefined();
  await built();
  const refreshes = () => asked().filter((request) => request === 'GET /restaurant').length;
  expect(refreshes()).toBe(1);
  jest.setSystemTime(Date.now() + 20_000);
  await built();
  expect(refreshes()).toBe(2);
});

test('no network holds a bill up for longer than a moment, nor the next ones at all', async () => {
  await app.getGlobalRestaurantReviewQrUrl();
  app = await start();
  answers = { 'GET /restaurant': 'silent', 'GET /reviews/restaurant-qr': 'silent' };
  const done = jest.fn();
  app.build({ orderMongoId: ORDER_ID }).then(done);
  await jest.advanceTimersByTimeAsync(2_499);
  expect(done).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(1);
  expect(done).toHaveBeenCalledWith(expect.objectContaining({ shopName: 'Rasoi', totalAmount: 105 }));
  app.build({ orderMongoId: ORDER_ID }).then(done);
  await jest.advanceTimersByTimeAsync(0);
  expect(done).toHaveBeenCalledTimes(2);
});

describe('the review link', () => {
  const link = () => app.getGlobalRestaurantReviewQrUrl();

  test('is asked for at each start and once a day, and serves its own restaurant only', async () => {
    const renewed = { data: { token: 'n', url: 'https://site.test/review/n' } };
    expect([await link(), await link()]).toEqual(Array(2).fill(codeReply.body.data.url));
    expect(asked()).toHaveLength(1);
    answers['GET /reviews/restaurant-qr'] = { body: renewed };
    app = await start();
    expect([await link(), await link()]).toEqual(Array(2).fill(renewed.data.url));
    answers['GET /reviews/restaurant-qr'] = codeReply;
    jest.setSystemTime(Date.now() + WEEK_MS / 7);
    expect(await link()).toBe(codeReply.body.data.url);

    // Without an answer the known one serves for a week.
    answers['GET /reviews/restaurant-qr'] = 'lost';
    jest.setSystemTime(Date.now() + WEEK_MS - 1);
    expect(await link()).toBe(codeReply.body.data.url);
    jest.setSystemTime(Date.now() + 1);
    expect(await link()).toBeNull();

    const other = { data: { token: 'o', url: 'https://site.test/review/o' } };
    answers['GET /reviews/restaurant-qr'] = { body: other };
    app.useAuthStore.getState().setUser({ _id: 'u2', restaurant: { _id: 'r2' } });
    expect(await link()).toBe(other.data.url);
    app = await start();
    expect(await link()).toBe(other.data.url);
    expect(asked().some((request) => request.includes('regenerate'))).toBe(false);
  });

  test('gives way to one of the order alone, which only the server’s orders have', async () => {
    answers = { 'POST /reviews/token': { body: { data: { url: 'https://site.test/order' } } } };
    expect(await app.resolveBillReviewQrUrl(` ${ORDER_ID} `)).toBe('https://site.test/order');
    expect(log.at(-1)?.body).toEqual({ orderId: ORDER_ID, type: 'BILL_QR_REVIEW' });
    expect(await app.resolveBillReviewQrUrl('local:1')).toBeNull();
    expect(asked().filter((request) => request.startsWith('POST'))).toHaveLength(1);
  });

  test('is not taken from an earlier host', async () => {
    await link();
    sandbox.set('appInfo.reviewLegacyHost', 'site.test');
    app = await start();
    await link();
    expect(asked()).toHaveLength(2);
  });
});
