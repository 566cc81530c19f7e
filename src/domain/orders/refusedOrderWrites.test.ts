/*
 * Covers what staff are told when a write that waited for the network is refused, or when a
 * payment arrives late. Writes are built by hand as the offline queue holds them, passed in
 * together with the server's error or reply, and the recorded dialog calls are then matched as one
 * text. Two tests also attach a query cache, from which an order's name is taken or in which its
 * paid state must appear.
 */
import { QueryClient } from '@tanstack/react-query';
import { AxiosError, type AxiosResponse } from 'axios';
import { sandbox } from '@/platform/sandbox';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import type { OfflineMutation } from '@/server/offline/mutationTypes';
import { tellLatePayment, tellRefusedOrderWrite } from './refusedOrderWrites';

const response = { status: 409, data: { message: 'The order was cancelled.' } } as AxiosResponse;
const refused = new AxiosError('409', 'ERR_BAD_REQUEST', undefined, null, response);

/**
 * The body is a JSON string, which the code under test parses again to find the status or the
 * payment.
 */
const write = (url: string, body: object, more?: Partial<OfflineMutation>) =>
  ({ url, method: 'put', data: JSON.stringify(body), ...more }) as OfflineMutation;

const paidAt = Date.parse('2027-01-02T20:00:00Z');
/**
 * Without `more` the write has no amount. It is then treated as a payment kept by an earlier
 * version, and the alert can't say how much was taken.
 */
const payment = (more?: Partial<OfflineMutation>) =>
  write('/orders/1/mark-paid', { paymentMethod: 'cash', paidAt, clientPaymentId: 'own' }, more);

const collected = { about: '#A003 · Kabir', amount: 294 };

/**
 * Gives an empty string when no dialog was opened, so /^$/ in the tables below means that staff
 * are told nothing.
 */
const told = () =>
  sandbox.calls
    .filter(({ name }) => name.startsWith('dialogs.'))
    .flatMap(({ args }) => args)
    .join(' ');

beforeEach(() => sandbox.reset());

// Of the status writes only "confirmed" is told; "ready" ends before any dialog. An amount leads
// to the alert about lost money, while the other alerts name the order only if it is cached, which
// it isn't here.
test.each([
  [
    'a payment',
    payment(collected),
    /^Payment not recorded #A003 · Kabir: The order was cancelled\. The payment of ₹294 taken here \(Cash\) is in no/,
  ],
  ['a payment kept by an earlier version', payment(), /^Payment not recorded The order was cancelled/],
  [
    'an acceptance',
    write('/orders/1/status', { status: 'confirmed' }),
    /^Could not accept The order was cancelled/,
  ],
  ['an acceptance in Online Orders', write('/online-orders/1/accept', {}), /^Could not accept The order/],
  ['a cook’s step', write('/orders/1/status', { status: 'ready' }), /^$/],
  ['another write', write('/menu/items/1', {}), /^$/],
])('what is told of %s that was refused long after its tap', (_what, late, words) => {
  tellRefusedOrderWrite(late, refused);
  expect(told()).toMatch(words);
});

// The money was taken at 20:00. A booking last updated at 19:00 came before it, so staff are told;
// one of 20:00:01 fits an attempt of their own. A clientPaymentId in the reply outweighs the
// clock: "own" keeps 19:00 silent, and null makes 20:30 somebody else's payment.
test.each([
  ['as it was collected', { totalAmount: 294, paymentMethod: 'cash' }, /^$/],
  ['as it was collected, in other letters', { totalAmount: 294, paymentMethod: 'CASH' }, /^$/],
  [
    'paid at another till meanwhile',
    { totalAmount: 294, paymentMethod: 'upi' },
    /#A003 · Kabir: ₹294 was collected here \(Cash\), but the order is booked with ₹294 \(UPI\)/,
  ],
  [
    'paid in the same way an hour before',
    { totalAmount: 294, paymentMethod: 'cash', updatedAt: '2027-01-02T19:00:00Z' },
    /#A003 · Kabir: ₹294 was collected here \(Cash\), but the order had been paid before/,
  ],
  [
    'paid by an attempt whose answer was lost',
    { totalAmount: 294, paymentMethod: 'cash', updatedAt: '2027-01-02T20:00:01Z' },
    /^$/,
  ],
  [
    'booked, though the tablet’s clock was an hour ahead',
    { totalAmount: 294, paymentMethod: 'cash', updatedAt: '2027-01-02T19:00:00Z', clientPaymentId: 'own' },
    /^$/,
  ],
  [
    'paid online in the same way meanwhile',
    { totalAmount: 294, paymentMethod: 'cash', updatedAt: '2027-01-02T20:30:00Z', clientPaymentId: null },
    /but the order had been paid before/,
  ],
  ['grown meanwhile', { totalAmount: 354, paymentMethod: 'cash' }, /booked with ₹354 \(Cash\)/],
])('a payment that arrives late finds its order %s', (_what, order, words) => {
  tellLatePayment(payment(collected), { data: order });
  expect(told()).toMatch(words);
});

test('a refused acceptance names its order as the card does, by the guest’s token', () => {
  const cache = new QueryClient();
  attachQueryClient(cache);
  // The token comes before the order number in a title, so this order is "#A003" and not "#5".
  const order = { _id: '1', orderNumber: '5', tokenNumber: 'A003', customerName: 'Kabir' };
  cache.setQueryData(['orders', {}], [order]);
  tellRefusedOrderWrite(write('/online-orders/1/accept', {}), refused);
  expect(told()).toMatch(/^Could not accept #A003 · Kabir: The order was cancelled/);
  // The client stays attached after the test, so its orders are removed lest a later test finds
  // them.
  cache.clear();
});

test('staff aren’t asked to collect a payment again that has arrived late', () => {
  const cache = new QueryClient();
  attachQueryClient(cache);
  const unpaid = { _id: '1', paymentStatus: 'pending', totalAmount: 294 };
  cache.setQueryData(['orders', {}], [unpaid]);
  const paid = { ...unpaid, paymentStatus: 'paid', paymentMethod: 'cash' };
  tellLatePayment(payment(collected), { data: paid });
  // The reply has to replace the unpaid copy in the list, not just go without an alert.
  expect(cache.getQueryData(['orders', {}])).toEqual([paid]);
  cache.clear();
});
