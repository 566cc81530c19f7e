/*
 * A day's papers of a restaurant, with a real server and real bytes on its printers: settings are saved, bills computed,
 * and what counts is what a guest reads.
 */
import { type Sandbox, samplePeople, startSandbox } from '@sandbox/index';
import { createPrinters, type Printers } from '@sandbox/printers';
import type { RestaurantBillingSettings } from '@/domain/billing/billingSettings';
import type { CartLine, PosOrder } from '@/domain/orders/types';
import { sandbox as device } from '@/platform/sandbox';
import { launchApp } from '@/testing/launchApp';
import { overHttp } from '@/testing/overHttp';
import { round2 } from '@/utils/money';

// Node's own sockets stand in for the native library, so that bytes really travel to the test
// printers. Jest lifts these mocks above the imports, which is why the factories fetch what they
// need with requireActual.
jest.mock('react-native-tcp-socket', () => jest.requireActual('node:net'));
jest.mock('react-native-bluetooth-classic', () => ({ onDeviceDisconnected: jest.fn() }));
jest.mock('@/platform/printer/notifier', () => ({ notifier: {} }));
// Text is set with the real typesetter; just its fonts come from elsewhere, through a reader for
// font files.
jest.mock('@/platform/printer/loadTypesetter', () => {
  const { Typesetter } = jest.requireActual('@/paper/typesetter');
  const { readFontFile } = jest.requireActual('@sandbox/printers/fontFiles');
  return { loadTypesetter: async () => new Typesetter(readFontFile) };
});
jest.mock('@/platform/printer', () => jest.requireActual('@/platform/printer/index'));

let server: Sandbox;
let printers: Printers;
let app: ReturnType<typeof openApp>;

/**
 * Needs a running server, for it hands the server's address to the launched app. The modules under
 * test are required here, after the launch, while the top of the file imports nothing but their
 * types.
 */
function openApp() {
  const session = launchApp(overHttp(`${server.url}/api`));
  const flow: typeof import('./printFlow') = require('./printFlow');
  const bills: typeof import('./billPrintParams') = require('./billPrintParams');
  const items: typeof import('./printItems') = require('./printItems');
  const orderBill: typeof import('./orderBill') = require('./orderBill');
  const restaurant: typeof import('@/domain/restaurant/billing') = require('@/domain/restaurant/billing');
  const { billingSettingsFromUser } = require('@/domain/billing/billingSettings');
  const { computeOrderBilling } = require('@/domain/billing/orderBilling');
  const { usePosSettingsStore } = require('@/domain/settings/posSettingsStore');
  const { usePrinterPrefsStore } = require('@/domain/printers/printerPrefsStore');
  // The flow pauses between the two papers of a sale. These tests run on the real clock, so the
  // pause is set to nothing.
  usePosSettingsStore.setState({ kotBillDelaySeconds: 0 });
  return {
    ...session,
    ...flow,
    ...bills,
    ...items,
    ...orderBill,
    ...restaurant,
    usePrinterPrefsStore,
    billingSettingsFromUser,
    computeOrderBilling,
  };
}

beforeAll(async () => {
  // The printers get port 0, which leaves the choice of a free port to the system; addressOf finds
  // out which one it became.
  [server, printers] = await Promise.all([
    startSandbox(),
    createPrinters({ ports: { billing: 0, kitchen: 0, bar: 0 } }),
  ]);
  device.reset();
  device.set('appInfo.apiUrl', server.url);
  app = openApp();
  const { signIn, password } = samplePeople[0]!;
  // All tests share this login and this server. Settings saved by one test are still there in the
  // next, so each has to save its own before it prints.
  expect(await app.useAuthStore.getState().login(signIn, password)).toBe(true);
});
afterAll(async () => {
  app.session.stopWatchdog();
  printers.close();
  await server.close();
});
// The tests read the first job of a printer, which must not be one from the test before.
beforeEach(() => printers.clear());

/**
 * Tests name a printer by a fixed port, 9100 for bills and 9101 for the kitchen; the address
 * carries the port it really listens on.
 */
const addressOf = (port: number) => `tcp://127.0.0.1:${printers.find(port)!.address.port}`;

/**
 * The first line has a price of its own, which goes before the 99 of its menu item: 3 × 33.33 +
 * 20.05 = 120.04. The odd paise give rounding something to do, and the first name tries a script
 * other than Latin.
 */
const lines: CartLine[] = [
  { menuItem: { _id: 'd1', name: 'पनीर टिक्का', price: 99 }, price: 33.33, quantity: 3, notes: '' },
  { menuItem: { _id: 'd2', name: 'Masala Chai (Large)', price: 20.05 }, quantity: 1, notes: 'no sugar' },
];

/** Sells the lines under the restaurant's rules and gives the rows of the bill. */
async function sell(settings: RestaurantBillingSettings, discount: number, gst?: boolean): Promise<string[]> {
  await app.updateRestaurantBillingSettings(settings);
  // Read after the save, because the billing settings are taken from this user.
  const { user } = app.useAuthStore.getState();
  const itemsTotal = lines.reduce(
    (sum, line) => sum + line.quantity * Number(line.price ?? line.menuItem.price),
    0,
  );
  const billing = app.computeOrderBilling(itemsTotal, app.billingSettingsFromUser(user), gst, discount);
  const items = app.linesToPrintItems(lines);
  const bill = await app.buildBillPrintParams({
    address: addressOf(9100),
    orderNumber: '17',
    invoiceNumber: 'INV-17',
    orderType: 'counter',
    items,
    billing,
  });
  const ticket = { address: addressOf(9101), paperWidth: 42 as const, orderLabel: 'order-17', items };
  const request = { wantBill: true, wantKot: true, billParams: bill, kotParams: app.kotPrintParams(ticket) };
  // Bill and ticket go to different printers, and both have to come out before the bill's rows are
  // worth reading.
  expect(await app.executeCounterPrintFlow(request)).toEqual({
    billOk: true,
    kotOk: true,
  });
  expect(printers.jobs({ port: 9101 }).map(({ text }) => text)).toEqual([
    expect.stringContaining('Masala Chai'),
  ]);
  const papers = printers.jobs({ port: 9100 });
  expect(papers).toMatchObject([{ cuts: 1, unknown: [] }]);
  expect(papers[0]!.qr).toEqual([expect.stringContaining('/review/')]);
  return papers[0]!.text.split('\n');
}

/** The amount at the end of the row that begins with this word; 0 when there is no such row. */
function amount(rows: string[], label: string): number {
  // Takes the first row that begins with the label, in exactly this case, and from it the amount
  // with two decimals at the very end: "-1,234.50" gives -1234.5. A row without such an amount
  // gives 0 as well, so a test that needs the row must also check for more than 0.
  const row = rows.find((text) => text.startsWith(label));
  return Number(row?.match(/-?[\d,]+\.\d\d$/)?.[0].replaceAll(',', '') ?? 0);
}

/**
 * Written out instead of summed from the lines, so the expected total doesn't rest on the sum that
 * sell passes to the billing code.
 */
const itemsTotal = 120.04;

// The second case leaves 112.27 to be taxed, and 18% of that is 20.2086, which has no exact split
// into two halves in paise. The test therefore adds up the printed halves and compares them with
// the printed total.
test.each<[string, RestaurantBillingSettings, number]>([
  ['on top', { gstMode: 'exclusive', defaultGstPercent: 5 }, 0],
  ['on top, with odd paise and a discount', { gstMode: 'exclusive', defaultGstPercent: 18 }, 7.77],
  ['inside the prices', { gstMode: 'inclusive', defaultGstPercent: 5 }, 0],
  ['inside the prices, with a discount', { gstMode: 'inclusive', defaultGstPercent: 12 }, 10.01],
])('a guest can add up the bill: tax %s', async (_case, settings, discount) => {
  const rows = await sell({ gstEnabled: true, ...settings }, discount);
  const total = amount(rows, 'TOTAL');
  const tax = round2(amount(rows, 'CGST') + amount(rows, 'SGST'));
  // The row has one of two labels; the one that is missing yields 0 and lets the other take over.
  const taxable = amount(rows, 'Subtotal') || amount(rows, 'Taxable value');
  expect(rows.some((row) => row.trim() === 'TAX INVOICE')).toBe(true);
  // The plain 0 matters: toBe tells -0 from 0, so negating a discount of 0 would fail the check.
  expect(amount(rows, 'Discount')).toBe(discount ? -discount : 0);
  // Without this, a bill that lost both tax rows could still add up.
  expect(tax).toBeGreaterThan(0);
  expect(round2(taxable + tax)).toBe(total);
  // Tax on top raises the total, tax inside doesn't: with the discount of 10.01 the guest pays
  // 110.03, whatever the rate.
  expect(total).toBe(round2(itemsTotal - discount + (settings.gstMode === 'inclusive' ? 0 : tax)));
});

test.each<[string, RestaurantBillingSettings, boolean | undefined]>([
  ['a restaurant without tax', { gstEnabled: false }, undefined],
  ['an order without tax', { gstEnabled: true, gstMode: 'exclusive' }, false],
])('%s shows none', async (_case, settings, gst) => {
  const rows = await sell(settings, 20.04, gst);
  // The pattern catches the heading "TAX INVOICE" as well as the CGST and SGST rows.
  expect(rows.filter((row) => /GST|TAX/.test(row))).toEqual([]);
  // 120.04 − 20.04 leaves exactly 100, so tax that slipped into the total would show.
  expect([amount(rows, 'Discount'), amount(rows, 'TOTAL')]).toEqual([-20.04, 100]);
});

/** A guest has dishes for ₹210 brought, for ₹30. */
async function orderDelivery(): Promise<PosOrder> {
  const items = [
    { name: 'Masala Dosa', quantity: 1 },
    { name: 'Masala Chai', quantity: 3 },
  ];
  // No prices are sent along, so the amounts that the bill is compared with are the server's own.
  const body = { via: 'store', orderType: 'delivery', customerName: 'Kabir', items };
  const headers = { 'content-type': 'application/json' };
  const ask = overHttp(`${server.url}/__sandbox`);
  const reply = await ask({ method: 'POST', path: '/guest/order', headers, body, at: 0 });
  return (reply as { body: { data: PosOrder } }).body.data;
}

test.each<[string, RestaurantBillingSettings, boolean]>([
  ['tax on top', { gstEnabled: true, gstMode: 'exclusive', defaultGstPercent: 5 }, true],
  ['tax inside the prices', { gstEnabled: true, gstMode: 'inclusive', defaultGstPercent: 5 }, true],
  ['no tax', { gstEnabled: false }, true],
  [
    'tax on top, from a server that doesn’t name the charge',
    { gstEnabled: true, gstMode: 'exclusive' },
    false,
  ],
])('a guest can add up the bill of a delivery: %s', async (_case, settings, isNamed) => {
  await app.updateRestaurantBillingSettings(settings);
  const address = addressOf(9100);
  // Printing a stored order takes no address; it looks up the chosen billing printer, so one has
  // to be chosen here.
  app.usePrinterPrefsStore.setState({ billingPrinter: { id: address, address, name: 'Bills' } });
  // The charge is taken out of the order and put back when the case wants it named. Without it,
  // the ₹30 has to be worked out from the order's other amounts, and the bill must show the same
  // row.
  const { deliveryCharge, ...order } = await orderDelivery();
  const told = isNamed ? { ...order, deliveryCharge } : order;
  expect(await app.printOrderBill(told, app.useAuthStore.getState().user)).toEqual({ ok: true });
  const rows = printers.jobs({ port: 9100 })[0]!.text.split('\n');
  const tax = round2(amount(rows, 'CGST') + amount(rows, 'SGST'));
  const dishes = amount(rows, 'Subtotal') || amount(rows, 'Taxable value');
  expect(amount(rows, 'Delivery')).toBe(30);
  expect(round2(dishes + tax + 30)).toBe(order.totalAmount);
  // Total and tax have to be those stored with the order, not merely figures that fit together.
  expect([amount(rows, 'TOTAL'), tax]).toEqual([order.totalAmount, order.taxAmount]);
});
