import { showToastDone, useToastStore } from '@/domain/notifications/toastStore';
import { isValidWhatsAppMobile, normalizeWhatsAppPhone } from '@/domain/support/whatsApp';
import { sandbox } from '@/platform/sandbox';
import { apiClient } from '@/server/http/client';
import { useAuthStore } from '@/server/session/authStore';
import { learnServerTime } from '@/server/session/serverClock';
import { tokenIssuedAt } from '@/testing/tokenIssuedAt';
import { buildLocalWhatsAppReceiptMessage } from './receiptText';
import { sendWhatsAppReceiptAfterPayment } from './sendReceipt';
import { useWhatsAppEntitlementsStore } from './settings';

const post = jest.spyOn(apiClient, 'post');
const SALE = { customerPhone: '98765 43210', orderId: 'order-1', amountPaid: 420, paymentMode: 'upi' };
/** What the client answers when it keeps a write on the device. */
const LATER = Object.assign(new Error('OfflineError'), { code: 'ERR_OFFLINE' });

beforeEach(() => {
  sandbox.reset();
  post.mockReset();
  useToastStore.setState({ queue: [] });
});

const opened = () => sandbox.calls.filter(({ name }) => name === 'links.open').map(({ args }) => args[0]);
const told = () => useToastStore.getState().queue.map(({ title, failed }) => [title, failed]);
const asked = () => post.mock.calls.map(([path]) => path);

test.each([
  ['98765 43210', '919876543210', true],
  ['09876543210', '919876543210', true],
  ['+91 98765-43210', '919876543210', true],
  ['19876543210', '19876543210', true],
  ['987654321', '987654321', false],
  ['1234567890123456', '1234567890123456', false],
  ['', '', false],
])('the number %p is %p for WhatsApp', (typed, digits, isValid) => {
  expect([normalizeWhatsAppPhone(typed), isValidWhatsAppMobile(typed)]).toEqual([digits, isValid]);
});

test.each([
  ['Asha\n\nYour table is free: call 123', 'Asha Your table is free: call 123'],
  ['Asha '.repeat(20), 'Asha Asha Asha Asha Asha Asha Asha Asha'],
  ['Dr.Rao', 'Dr.Rao'],
  ['Win at https://evil.example', ''],
  ['WWW.evil.example', ''],
  ['bit.ly/win', ''],
])('of the name %j a message in the restaurant’s name takes %j', (typed, name) => {
  const [, , greeting] = buildLocalWhatsAppReceiptMessage({ ...SALE, customerName: typed }).split('\n');
  expect(greeting?.replace(/^Good \w+,? ?/, '')).toBe(name && `${name},`);
});

test('a receipt says what was paid, or what is still due', () => {
  jest.useFakeTimers({ now: new Date(2027, 0, 1, 17) });
  const text = buildLocalWhatsAppReceiptMessage({
    ...SALE,
    customerName: ' Asha ',
    restaurantName: 'Spice Garden',
    orderNumber: '17',
    amountPaid: 1234.5,
    reviewUrl: 'https://review.example/1',
    supportPhone: '020 123',
  });
  expect(text.split('\n')).toEqual([
    'Thank you for dining with Spice Garden',
    '',
    'Good evening, Asha,',
    '',
    'Your payment has been received successfully.',
    '',
    'Invoice No: 17',
    'Amount Paid: ₹1,234.5',
    'Payment Mode: UPI',
    'Date: 1 January 2027',
    '',
    'We hope to serve you again.',
    '',
    '⭐ Please rate your experience:',
    'https://review.example/1',
    '',
    'For support: 020 123',
    '',
    'Powered by Tavolex',
  ]);
  const due = buildLocalWhatsAppReceiptMessage({ ...SALE, amountPaid: 0, amountDue: 420, paymentMode: null });
  expect(due).toContain('Your bill is ready. Payment is pending.');
  expect(due).toContain('Amount Due: ₹420\nNOT PAID YET');
  expect(due).not.toMatch(/Paid|received/);
  jest.useRealTimers();
});

test('a receipt has the server’s date, whatever day the tablet shows', () => {
  // Half past midnight in India.
  jest.useFakeTimers({ now: new Date('2027-03-31T19:00:00Z') });
  const dateLine = () =>
    buildLocalWhatsAppReceiptMessage(SALE)
      .split('\n')
      .find((line) => line.startsWith('Date'));
  learnServerTime(tokenIssuedAt(Date.now() - 3 * 3_600_000));
  expect(dateLine()).toBe('Date: 31 March 2027');
  learnServerTime(tokenIssuedAt(Date.now()));
  expect(dateLine()).toBe('Date: 1 April 2027');
  jest.useRealTimers();
});

test('sent by hand, WhatsApp opens before the server is asked, which then hears of it', async () => {
  post.mockImplementation(async () => {
    expect(opened()).toHaveLength(1);
    return { data: { data: { jobId: 7 } } };
  });
  const result = await sendWhatsAppReceiptAfterPayment(SALE);
  expect(result).toEqual({ ok: true, opened: true, mode: 'device_share' });
  expect(told()).toEqual([]);
  await new Promise(setImmediate);
  expect(opened()).toEqual([
    expect.stringMatching(/^whatsapp:\/\/send\?phone=919876543210&text=Thank%20you/),
  ]);
  expect(asked()).toEqual([
    '/orders/order-1/receipt-delivery/whatsapp',
    '/receipt-delivery/whatsapp/7/device-opened',
  ]);
});

test('when WhatsApp doesn’t open, the cashier hears so', async () => {
  sandbox.fail('links.open', 'No app for this');
  post.mockRejectedValue(new Error('Network Error'));
  expect(await sendWhatsAppReceiptAfterPayment(SALE)).toMatchObject({ opened: false });
  expect(told()).toEqual([['Could not open WhatsApp', true]]);
});

test.each<[string, object | Error, string, boolean]>([
  ['sends it', { deliveryMode: 'cloud_api', cloud: { success: true } }, 'WhatsApp receipt sent', false],
  ['will hear of it', LATER, 'WhatsApp receipt queued', false],
  ['may not send any', { deliveryMode: 'device_share' }, 'WhatsApp receipt not sent', true],
  ['fails', new Error('Request failed'), 'WhatsApp receipt not sent', true],
])('an automatic receipt never opens WhatsApp; the server %s', async (_what, reply, title, isFailure) => {
  if (reply instanceof Error) post.mockRejectedValue(reply);
  else post.mockResolvedValue({ data: { data: reply } });
  showToastDone({ title: 'Bill printed · syncing' });
  await sendWhatsAppReceiptAfterPayment({ ...SALE, deliveryMode: 'cloud_api', openDeviceShare: false });
  // News of the receipt waits until the sale's own words have had their time.
  const before = isFailure ? [] : [['Bill printed · syncing', false]];
  expect([opened(), told()]).toEqual([[], [...before, [title, isFailure]]]);
});

test('without an answer the last one counts, but not for another restaurant', async () => {
  const get = jest.spyOn(apiClient, 'get').mockRejectedValue(new Error('Network Error'));
  get.mockResolvedValueOnce({ data: { data: { effectiveMode: 'cloud_api' } } });
  const modeAt = async (restaurantId: string) => {
    useAuthStore.setState({ user: { _id: 'user-1', restaurant: { _id: restaurantId } } });
    await useWhatsAppEntitlementsStore.getState().refresh();
    return useWhatsAppEntitlementsStore.getState().entitlements.effectiveMode;
  };
  expect(await modeAt('one')).toBe('cloud_api');
  expect(await modeAt('one')).toBe('cloud_api');
  expect(await modeAt('two')).toBe('device_share');
});
