/*
 * Runs the payment and the handover of a pre-order through the real hook, with the server and the
 * dialogs replaced by spies. The helper collect sets what the server returns when asked before the
 * payment, how staff answer a question and what the payment's reply holds. It returns the texts
 * shown and the number of puts, so each case can tell whether money was booked and what staff
 * read.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import type { PosOrder } from '@/domain/orders/types';
import { LanguageProvider } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { apiClient } from '@/server/http';
import { useOrderWrites } from './useOrderWrites';

jest.mock('socket.io-client', () => ({ io: () => ({ on: jest.fn(), connected: false }) }));

/**
 * An infinite gcTime keeps unused queries from being removed by a timer; afterAll empties the
 * client instead.
 */
const client = new QueryClient({ defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY } } });
attachQueryClient(client);
afterAll(() => client.clear());
const Cache = ({ children }: PropsWithChildren) => (
  <LanguageProvider>
    <QueryClientProvider client={client}>{children}</QueryClientProvider>
  </LanguageProvider>
);

/**
 * Staff see ₹305 unpaid. Without syncPending the payment skips the path for waiting sales and asks
 * the server for the order first.
 */
const shown: PosOrder = { _id: 'ahead', orderType: 'pre-order', totalAmount: 305, paymentStatus: 'pending' };

/** Collects the payment and returns what staff were told and whether the payment was sent. */
async function collect(now: PosOrder | Error, answer = 1, booked?: PosOrder) {
  jest.spyOn(apiClient, 'get').mockImplementation(async () => {
    // A failed read doesn't stop the payment: the shown ₹305 is then collected without a question.
    if (now instanceof Error) throw now;
    return { data: { data: now } };
  });
  // Cleared on each call, because the spy stays on apiClient and the number of payments must be
  // this call's alone.
  const put = jest
    .spyOn(apiClient, 'put')
    .mockClear()
    .mockResolvedValue({ data: { data: booked } });
  const told: string[] = [];
  jest.spyOn(dialogs, 'alert').mockImplementation(async (_title, text) => void told.push(text ?? ''));
  // Questions and alerts go into the same list. Answer 1 confirms a changed amount, 0 cancels, and
  // then no put follows.
  jest.spyOn(dialogs, 'choose').mockImplementation(async (_title, text) => {
    told.push(text ?? '');
    return answer;
  });
  const { result } = renderHook(useOrderWrites, { wrapper: Cache });
  await act(() => result.current.collect(shown, 'cash'));
  return { told, payments: put.mock.calls.length };
}

test.each<[string, PosOrder | Error, number, string, number]>([
  ['as it was shown', shown, 1, '', 1],
  ['when the server can’t be asked', new Error('Network Error'), 1, '', 1],
  ['paid at another till', { ...shown, paymentStatus: 'paid' }, 1, 'already paid', 0],
  ['cancelled', { ...shown, status: 'cancelled' }, 1, 'already paid', 0],
  ['with another amount', { ...shown, totalAmount: 703.5 }, 1, '₹703.5 instead of ₹305', 1],
  ['with another amount that staff refuse', { ...shown, totalAmount: 703.5 }, 0, '₹703.5 instead', 0],
])('a pre-order %s', async (_what, now, answer, text, payments) => {
  const result = await collect(now, answer);
  expect(result.payments).toBe(payments);
  expect(result.told.join()).toContain(text);
  // Each string contains the empty one, so the check above proves nothing for these cases; here
  // the list itself must be empty.
  if (!text) expect(result.told).toEqual([]);
});

test('whoever hands over a pre-order reads which one it is, and for when', async () => {
  // Staff answer "Cancel", so the test reads the question without completing the order.
  const choose = jest.spyOn(dialogs, 'choose').mockClear().mockResolvedValue(0);
  const { result } = renderHook(useOrderWrites, { wrapper: Cache });
  const due = { orderNumber: '1', customerName: 'Asha', scheduledAt: '2027-01-05T18:00:00' };
  await act(() => result.current.complete({ ...shown, ...due, preOrderFulfillmentType: 'pickup' }));
  expect(choose.mock.calls[0]?.[1]).toBe(
    '#1 · Asha · Tue, 5 Jan, 06:00 pm · Pickup\nMark this pre-order as handed over to the customer.',
  );
});

test('another till takes the money in the same moment', async () => {
  // The read before the payment still shows the order as unpaid. Only the reply to the put reveals
  // that UPI was booked instead of the cash taken here.
  const { told } = await collect(shown, 1, { ...shown, paymentStatus: 'paid', paymentMethod: 'upi' });
  expect(told).toEqual([
    expect.stringContaining('₹305 was collected here (Cash), but the order is booked with ₹305 (UPI)'),
  ]);
});
