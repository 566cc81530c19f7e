/*
 * Checks the procurement rules from raw server records to the texts people read: tax sums, order
 * states, lists, messages to vendors and printed papers. Test orders go through readOrder, so the
 * reading of server data is exercised along with the rule in question. The clock is fixed before
 * each test, and ages are given in hours before that moment, which keeps the results for "today"
 * and "overdue" the same on any day the tests run.
 */
import { translations } from '@/i18n/translations';
import { learnServerTime } from '@/server/session/serverClock';
import { tokenIssuedAt } from '@/testing/tokenIssuedAt';
import { Colors } from '@/theme';
import {
  computeEntryLineTotals,
  formatUnitPrice,
  poDisplayAmount,
  poTotalAmount,
  summarizeEntry,
} from './amounts';
import { buildReceiveItemsFromPurchaseOrder } from './arrivingGoods';
import { newBillHead } from './billForm';
import { formatBillNumber } from './bills';
import { formatTypedDate } from './dates';
import { buildPurchaseEntryPdfHtml, buildPurchaseOrderPdfHtml, inventoryPdfLabelsFromT } from './documents';
import {
  formatPoNumber,
  isOpenOrder,
  poDeliveryExpectation,
  poReceivingPriority,
  poStatusTheme,
  purchaseValueDisplay,
} from './orderLabels';
import { filterPurchaseOrders, purchaseOrderStats, sortPurchaseOrders } from './orderList';
import { readEntry, readOrder, readVendor } from './readRecords';
import { filterReceivingOrders, receivingStats, sortReceivingOrders } from './receivingList';
import type { PurchaseOrder } from './types';
import { buildPurchaseOrderWhatsAppMessage, buildWhatsAppMessageFromPo } from './vendorMessages';
import { vendorAvatarTheme, vendorChoices, vendorInitials } from './vendorNames';

const HOUR = 3_600_000;
/**
 * Months count from 0, so this is 5 March 2026. Noon in local time leaves room on both sides: an
 * order of an hour or two ago still falls on the same day in any time zone.
 */
const NOW = new Date(2026, 2, 5, 12).getTime();
/**
 * Negative hours give a moment in the future.
 */
const ago = (hours: number) => new Date(NOW - hours * HOUR).toISOString();

beforeEach(() => {
  jest.useFakeTimers({ now: NOW });
});

/**
 * By default one line of 10 kg at 42, worth 420, with nothing received. The quantity is a text on
 * purpose of reading: readOrder has to make a number of it. Members given by the caller come last
 * and replace the defaults.
 */
function order(status: string, hours = 0, members: object = {}): PurchaseOrder {
  const tomato = { _id: 't', name: 'टमाटर', name_en: 'Tomato', unit: 'kg' };
  const items = [
    { ingredient: tomato, orderedQuantity: '10', receivedQuantity: 0, purchasePricePerUnit: 42 },
  ];
  // Ids end in the same eight characters whatever the status, so a search for them finds several
  // orders.
  return readOrder({ _id: `${status}-9f3a2c7e`, status, items, createdAt: ago(hours), ...members });
}

test('an order reads the same whether the server names records by their ids or not', () => {
  const read = readOrder({
    _id: 'x',
    status: 'Partially Received',
    vendor: 'v1',
    items: [
      { ingredient: 'm1', orderedQuantity: { $numberDecimal: '12.50' } },
      { ingredientId: 'm2', orderedQuantity: 'many' },
    ],
    totalAmount: { $numberDecimal: '99' },
  });
  // The server's spelling with capitals and a space is brought to the form the rules compare with.
  expect(read.status).toBe('partially_received');
  expect(read.vendor).toMatchObject({ _id: 'v1', name: '' });
  // The ingredient's id is found under either name, a wrapped decimal becomes a number, and a
  // quantity that is no number becomes 0.
  expect(read.items.map(({ ingredient, orderedQuantity }) => [ingredient._id, orderedQuantity])).toEqual([
    ['m1', 12.5],
    ['m2', 0],
  ]);
  // Without prices the server's own sum says nothing about the lines.
  expect([poTotalAmount(read), poTotalAmount({ ...read, items: [] })]).toEqual([0, 99]);
});

// Third row: 3 × 45.5 = 136.5, and 18 % of it is 24.57. Half is 12.285, rounded to 12.29 twice, so
// the total is 161.08. Between states the tax stays whole and the total is 161.07, one paisa less.
test.each([
  [1, 1, 5, false, { taxable: 1, cgst: 0.03, sgst: 0.03, igst: 0, total: 1.06 }],
  [1, 1, 5, true, { taxable: 1, cgst: 0, sgst: 0, igst: 0.05, total: 1.05 }],
  [3, 45.5, 18, false, { taxable: 136.5, cgst: 12.29, sgst: 12.29, igst: 0, total: 161.08 }],
  [3, 45.5, 18, true, { taxable: 136.5, cgst: 0, sgst: 0, igst: 24.57, total: 161.07 }],
  [2.5, 33.33, 5, false, { taxable: 83.32, cgst: 2.09, sgst: 2.09, igst: 0, total: 87.5 }],
])('%s at %s with %s %% (between states: %s)', (quantity, price, gst, isInterState, totals) => {
  expect(computeEntryLineTotals(quantity, price, gst, isInterState)).toEqual(totals);
});

test('the sums of a bill have no traces of a computer’s additions', () => {
  // Added as plain floating-point numbers, 0.1 and 0.2 give 0.30000000000000004, so the sums have
  // to be rounded again after adding.
  const lines = [0.1, 0.2].map((price) => computeEntryLineTotals(1, price, 0, false));
  expect(summarizeEntry(lines, 'Partial', 0.1)).toMatchObject({
    taxable: 0.3,
    grandTotal: 0.3,
    balanceAmount: 0.2,
  });
  // For a paid bill the third argument is ignored: 0 is passed, yet the paid amount is the grand
  // total.
  expect(summarizeEntry(lines, 'Paid', 0)).toMatchObject({ paidAmount: 0.3, balanceAmount: 0 });
});

test('what is still open of a line is exact', () => {
  // In floating point 10 − 7.6 is 2.4000000000000004, while the test demands exactly 2.4.
  const half = { ingredient: 'm1', orderedQuantity: 10, receivedQuantity: 7.6 };
  // More came than was ordered, so 0 remains and not −2. The price of 0.045 must reach the form
  // without being rounded to two places.
  const over = { ingredient: 'm2', orderedQuantity: 10, receivedQuantity: 12, purchasePricePerUnit: 0.045 };
  // The empty third item has no ingredient id and must yield no line; the match below also fails
  // if the number of lines differs.
  const lines = buildReceiveItemsFromPurchaseOrder(order('sent', 0, { items: [half, over, {}] }));
  expect(lines).toMatchObject([
    { name: 'Ingredient', unit: 'kg', remaining: 2.4, price: '' },
    { remaining: 0, price: '0.045' },
  ]);
});

test('a cancelled order reads so, counts among all of them and nowhere else', () => {
  const cancelled = order('cancelled', 100);
  const orders = [cancelled, order('sent', 1), order('received', 200)];
  expect(poStatusTheme('cancelled', Colors)).toMatchObject({ label: 'Cancelled', fg: Colors.error });
  expect([isOpenOrder(cancelled), poDeliveryExpectation(cancelled)]).toEqual([false, 'Cancelled']);
  // Each order is worth 420. The cancelled one counts in the total of 3 but not in the value,
  // which leaves 840.
  expect(purchaseOrderStats(orders)).toMatchObject({ total: 3, pending: 1, received: 1, value: 840 });
  // Just the sent order is open, hence 420 and 10 kg. It is also the only one of today, as the
  // received one is 200 hours old.
  expect(receivingStats(orders)).toMatchObject({
    pending: 1,
    incomingValue: 420,
    awaitingItems: 10,
    filterCounts: { ALL: 3, PENDING: 1, TODAY: 1, OVERDUE: 0, RECEIVED: 1 },
  });
  // Compares by identity, so sorting must pass on the same order objects and not copies of them.
  expect(sortReceivingOrders(orders, 'ACTION_FIRST')[0]).toBe(orders[1]);
});

// The rows with 47 and 49 hours lie on either side of the limit of two days. The old draft and the
// old partial delivery show that age doesn't make these overdue.
test.each([
  ['sent', 47, 'due_today', 'Expected today'],
  ['sent', 49, 'overdue', 'Overdue'],
  ['draft', 1, 'due_today', 'Expected today'],
  ['draft', 300, 'new', 'Scheduled'],
  ['partially_received', 240, 'partial', 'Receiving in progress'],
  ['received', 1, 'completed', 'Completed Today'],
])('an order that is "%s" for %s hours is %s', (status, hours, priority, words) => {
  expect([poReceivingPriority(order(status, hours)), poDeliveryExpectation(order(status, hours))]).toEqual([
    priority,
    words,
  ]);
});

test('an order is found by number, id and vendor, and sorted as asked', () => {
  const [a, b] = [
    order('sent', 1, { vendor: { _id: 'v', name: 'Metro' } }),
    order('draft', 2, { items: [], totalAmount: '1200.50' }),
  ];
  expect(formatPoNumber(a)).toBe('PO-2026-2C7E');
  // Spaces around the search and its capitals don't matter, and more of the id can be typed than
  // the order number shows.
  expect(filterPurchaseOrders([a, b], 'ALL', ' 9F3A2C7e ')).toHaveLength(2);
  expect(filterPurchaseOrders([a, b], 'ALL', 'METR')).toEqual([a]);
  expect(filterPurchaseOrders([a, b], 'draft', '2c7e')).toEqual([b]);
  expect(filterReceivingOrders([a, b], 'ALL', '2c7e', 'WEEK')).toHaveLength(2);
  // The draft has no lines, so the server's total of 1200.50 counts for it and beats the 420 of
  // the other order.
  expect(sortPurchaseOrders([a, b], 'amount_desc')).toEqual([b, a]);
  // The draft has no vendor and is expected ahead of "Metro".
  expect(sortPurchaseOrders([a, b], 'supplier')).toEqual([b, a]);
  expect(sortPurchaseOrders([a, b], 'newest')).toEqual([a, b]);
});

test('where no price is known words stand for the amount', () => {
  const caption = (status: string, members: object) => {
    const one = order(status, 0, members);
    return purchaseValueDisplay(poDisplayAmount(one), one);
  };
  // One of four has come, so the bill value is 1 × 1,234.50 and not the 4,938 of the whole order.
  const item = { ingredient: 'm', orderedQuantity: 4, receivedQuantity: 1, purchasePricePerUnit: 1234.5 };
  expect(caption('received', { items: [] })).toEqual({ amount: '—', label: 'Received without quoted value' });
  expect(caption('sent', { items: [] }).label).toBe('Price not set');
  expect(caption('partially_received', { items: [item] })).toEqual({
    amount: '₹1,234.50',
    label: 'Bill value',
  });
});

test('suppliers and bills have names of their own', () => {
  expect(['Fresh Farms Ltd', 'metro', ' ', 'श्री अन्नपूर्णा भंडार'].map(vendorInitials)).toEqual([
    'FF',
    'ME',
    'VN',
    'श्रीअ',
  ]);
  expect(vendorAvatarTheme('AB', Colors).fg).toBe(Colors.info);
  // Records pass through readEntry first, which is where the spaces around an invoice number go.
  const bill = (members: object) => formatBillNumber(readEntry({ _id: 'abc3f9a', ...members }));
  expect(bill({ invoiceNumber: ' FF-1 ' })).toBe('INV-FF-1');
  // A number of spaces alone counts as missing, so the year of the invoice date and the last four
  // characters of the id are used.
  expect(bill({ invoiceNumber: ' ', invoiceDate: '2025-05-01' })).toBe('INV-2025-3F9A');
  // In India that is in March.
  expect(formatTypedDate('05/03/2027')).toBe('05/03/2027');
  // A date written year first has one reading and is rewritten; the one with slashes above stays
  // as it was typed.
  expect(formatTypedDate('2027-03-05')).toBe('5 Mar 2027');
});

test('vendors of the same name are told apart by their numbers', () => {
  const vendors = [
    { _id: 'v1', name: 'Sharma Traders', phone: '98200 11111' },
    { _id: 'v2', name: 'SHARMA TRADERS', phone: '98200 22222' },
    { _id: 'v3', name: 'Greenbasket', phone: '98200 33333' },
  ].map(readVendor);
  // Names that differ in capitals alone count as the same and get their phone numbers added. A
  // name that occurs once stays short.
  expect(vendorChoices(vendors).map(({ label }) => label)).toEqual([
    'Sharma Traders · 98200 11111',
    'SHARMA TRADERS · 98200 22222',
    'Greenbasket',
  ]);
});

test('a vendor reads exact quantities in kilograms and litres', () => {
  const line = (name: string, orderedQuantity: number, unit: string, purchasePricePerUnit?: number) => ({
    name,
    orderedQuantity,
    unit,
    purchasePricePerUnit,
  });
  // Grams turn into kilograms along with their price: 2500 g at 0.12 become 2.5 kg at ₹120. The
  // total is 300 for flour and 72 for eggs, 372 together; lines without a price add nothing. Small
  // amounts such as 0.004 kg keep all their digits.
  const message = buildPurchaseOrderWhatsAppMessage({
    vendorName: '',
    restaurantName: 'Rasoi',
    poId: 'x9f3a2c7e',
    lines: [
      line('Flour', 2500, 'grams', 0.12),
      line('Saffron', 0.004, 'kg'),
      line('Chilli', 0.125, 'kg'),
      line('Eggs', 12, 'Pieces', 6),
      line('Plates', 3, 'box'),
    ],
  });
  expect(message.split('\n')).toEqual([
    'Hello,',
    '',
    'Purchase order from *Rasoi*',
    '',
    'Please supply the following items:',
    '',
    '1. Flour — *2.5 kg* @ ₹120/kg',
    '2. Saffron — *0.004 kg*',
    '3. Chilli — *0.125 kg*',
    '4. Eggs — *12 pcs* @ ₹6/pcs',
    '5. Plates — *3 box*',
    '',
    '*Estimated total:* ₹372',
    '',
    '*PO ref:* #9F3A2C7E',
    '*Date:* 5 Mar 2026',
    '',
    'Kindly confirm availability and expected delivery time.',
    '',
    'Thank you,',
    'Rasoi',
  ]);
  expect(buildWhatsAppMessageFromPo(order('sent'), null)).toContain('1. Tomato — *10 kg* @ ₹42/kg');
});

test('papers show texts as texts, small prices in full and the total once, at the end', () => {
  const labels = inventoryPdfLabelsFromT(translations.en);
  const vendor = { _id: 'v', name: '<b>Metro & Sons</b>', phone: '', gstin: '27ABC' };
  const html = buildPurchaseOrderPdfHtml(order('cancelled', 0, { vendor }), null, labels);
  // Markup in a vendor's name must come out as visible text, and the empty phone leaves no
  // paragraph between name and GSTIN.
  expect(html).toContain('<strong>&lt;b&gt;Metro &amp; Sons&lt;/b&gt;</strong></p><p>GSTIN: 27ABC</p></div>');
  expect(html).toContain('<strong>Cancelled</strong>');
  // Browsers may repeat a table's footer on each printed page; shown as an ordinary row group it
  // prints once, after the last row.
  expect(html).toMatch(/tfoot \{ display: table-row-group/);
  expect(formatUnitPrice(0.045)).toBe('₹0.045');
  // 4000 × 0.045 = 180, and 5 % tax adds 9, which makes the 189 expected in the row and in the
  // grand total.
  const item = { itemName: 'Sugar', qty: 4000, unit: 'grams', purchasePrice: 0.045, gstPct: 5, total: 189 };
  const bill = buildPurchaseEntryPdfHtml(readEntry({ _id: 'b', items: [item] }), null, labels);
  expect(bill).toContain('<td class="num">₹0.045</td><td class="num">5%</td><td class="num">₹189.00</td>');
  expect(bill).toContain(
    '<tr class="total-row"><td>Grand total</td><td class="num">₹189.00</td></tr></table>',
  );
});

test('bills and deliveries are dated by the server, also on a tablet that is a day behind', () => {
  const tomorrow = NOW + 24 * HOUR;
  // The device's clock stays at 5 March while the token is issued a day later, so dates taken from
  // the device would give the 5th and miss the delivery of the 6th.
  learnServerTime(tokenIssuedAt(tomorrow));
  expect(newBillHead().invoiceDate).toBe('2026-03-06');
  expect(receivingStats([order('received', -24)]).receivedToday).toBe(1);
});
