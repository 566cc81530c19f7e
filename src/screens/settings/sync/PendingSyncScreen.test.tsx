/*
 * Renders the pending sync screen against the real stores and checks what it lists, counts and
 * names. Sales and dine-in writes are put straight into their stores, refused changes go through
 * `keepFailures`, and the state of the line is set with `noteLine`; the screen has to bring these
 * sources together. The tables in between call the wording functions directly, without a screen.
 * `connectParts` is imported for its effects alone.
 */
import '@/app/startup/connectParts';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { DAY_CLOSED } from '@/domain/businessDay/refusals';
import { useOfflineStore } from '@/domain/checkout/offlineStore';
import type { OfflineOrderEntry } from '@/domain/checkout/types';
import { changeWords, mutationTitle, orderTitle } from '@/domain/sync/rowTexts';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import type { DineInWrite } from '@/domain/tables/dineIn/dineInTypes';
import { sandbox } from '@/platform/sandbox';
import { noteLine } from '@/server/offline/internet';
import type { OfflineMutation } from '@/server/offline/mutationTypes';
import { keepFailures } from '@/server/offline/refusedMutations';
import * as accountStamp from '@/server/session/accountStamp';
import { renderInApp } from '@/testing/renderInApp';
import { PendingSyncScreen } from './PendingSyncScreen';

const account = { userId: 'u', restaurantId: 'r', apiBase: 'https://api.tavolex.test/api' };
/**
 * The name has blanks around it and the amount a fraction, which the row's title has to tidy: '
 * Ravi ' and 420.5 become 'Ravi' and '₹421'.
 */
const saleOf = (id: string, sale: Partial<OfflineOrderEntry> = {}) =>
  ({
    id,
    timestamp: Date.now(),
    payload: { clientOrderId: id, orderType: 'takeaway', customerName: ` ${id} `, totalAmount: 420.5 },
    retries: 0,
    lastError: null,
    status: 'failed',
    account,
    ...sale,
  }) as unknown as OfflineOrderEntry;

// The sales are emptied here by name; the tests that fill the dine-in store empty it at their own
// end. The stamp is mocked to the same account that the sales carry.
beforeEach(() => {
  sandbox.reset();
  useOfflineStore.setState({ offlineOrders: [] });
  jest.spyOn(accountStamp, 'currentAccountStamp').mockReturnValue(account);
});
afterEach(() => jest.restoreAllMocks());

test('two quick taps dismiss one refused sale, not the next one too', async () => {
  useOfflineStore.setState({
    offlineOrders: [saleOf('Meera', { lastError: 'Table closed' }), saleOf('Ravi')],
  });
  await renderInApp(<PendingSyncScreen />);
  expect(screen.getByText('2 item(s) waiting to sync')).toBeTruthy();
  expect(screen.getByText('Table closed')).toBeTruthy();
  // Looks the buttons up anew for each tap. Once Meera's row has gone, the topmost button is
  // Ravi's, so the second tap must have no effect if his sale is to remain.
  const tapTopmost = () =>
    act(async () => fireEvent.press(screen.getAllByRole('button', { name: 'Dismiss' })[0]!));
  await tapTopmost();
  await tapTopmost();
  expect(screen.getByText('Takeaway · Ravi · ₹421')).toBeTruthy();
  expect(screen.getByText('FAILED (1)')).toBeTruthy();
});

test('money taken at a table that is free again is named, with the reason why it waits', async () => {
  // The same table and order tie the payment to the refused lines. The refusal sits on the lines,
  // yet its reason has to appear with the payment.
  const common = { tableId: 't5', orderId: 'local:1' };
  const refusal = { reason: DAY_CLOSED, atMs: Date.now(), times: 1, userId: 'u', isPassing: true };
  const lines = { kind: 'lines', key: '1', ...common, refusal } as DineInWrite;
  const payment = { kind: 'pay', key: '2', ...common, paymentMethod: 'cash', amount: 245 } as const;
  useDineInStore.setState({ writes: [lines, payment] });
  await renderInApp(<PendingSyncScreen />);
  expect(screen.getByText(/^Payment of ₹245 at table/)).toBeTruthy();
  expect(screen.getByText(/^Today, .* · Business day is closed\./)).toBeTruthy();
  act(() => useDineInStore.setState({ writes: [] }));
});

test('the number above the list is that of its rows, and of the tables that it leaves out', async () => {
  const payment = (key: string, tableId: string) =>
    ({ kind: 'pay', key, tableId, orderId: `local:${key}`, paymentMethod: 'cash', amount: 75 }) as const;
  const dishes = (key: string, tableId: string, orderId: string) =>
    ({ kind: 'lines', key, tableId, orderId }) as DineInWrite;
  useOfflineStore.setState({ offlineOrders: [saleOf('Ravi', { status: 'pending' })] });
  // Two parties have paid at the same table, and a third one sits there.
  const writes = [dishes('0', 't1', 'local:1'), payment('1', 't1'), payment('2', 't1')];
  useDineInStore.setState({ writes });
  await renderInApp(<PendingSyncScreen />);
  // One sale and two payments make three. The lines with key 0 add nothing, since they belong to
  // order local:1, which the first payment covers.
  expect(screen.getByText('ORDERS (3)')).toBeTruthy();
  expect(screen.getByText('3 item(s) waiting to sync')).toBeTruthy();
  // Order local:3 has lines but no payment, so it belongs to the tables that the list leaves out,
  // yet the total rises from 3 to 4.
  act(() => useDineInStore.setState({ writes: [...writes, dishes('3', 't1', 'local:3')] }));
  expect(screen.getByText('4 item(s) waiting to sync')).toBeTruthy();
  act(() => useDineInStore.setState({ writes: [] }));
});

test('behind a Wi-Fi without internet it says "Offline", and staff can try all the same', async () => {
  useOfflineStore.setState({ offlineOrders: [saleOf('Ravi', { status: 'pending' })] });
  await renderInApp(<PendingSyncScreen />);
  expect(screen.getByText('Online')).toBeTruthy();
  // Freezes the clock, so the two broken reports lie exactly 1,000 ms apart however fast the test
  // runs.
  const now = jest.spyOn(Date, 'now').mockReturnValue(Date.now());
  act(() => noteLine('broken'));
  now.mockReturnValue(Date.now() + 1_000);
  act(() => noteLine('broken'));
  expect(screen.getByText('Offline')).toBeTruthy();
  expect(screen.getByRole('button', { name: 'Sync now' })).toBeEnabled();
  act(() => noteLine('up'));
  expect(screen.getByText('Online')).toBeTruthy();
});

// The title is the method, POST if absent, plus at most the last two parts of the path. The query
// must go before the split, or its slash would count as a part.
test.each([
  [{ method: 'put', url: '/restaurant' }, 'PUT restaurant'],
  [{ url: '/orders/5a/mark-paid?x=1/2' }, 'POST 5a/mark-paid'],
  [{}, 'POST request'],
])('%j is called "%s"', (request, title) => expect(mutationTitle(request)).toBe(title));

test('a sale without a payload has a name too', () => {
  expect(orderTitle({} as OfflineOrderEntry)).toBe('Order');
});

// The fourth column is the name kept with the write, put in front of the changed values. Encoded
// path parts are decoded, a reduction gets a minus sign, and a status change without a name gives
// an empty text.
test.each([
  ['PUT', '/crm/customer/7', { allergies: 'Peanuts' }, 'Asha Kelkar', 'Asha Kelkar · Peanuts'],
  [
    'POST',
    '/crm/customer',
    { name: 'Uma', phone: '9000000301', allergies: 'Nuts' },
    '',
    'Uma · 9000000301 · Nuts',
  ],
  ['DELETE', '/crm/customer/7/tags/No%20onion', undefined, 'Asha Kelkar', 'Asha Kelkar · No onion · Delete'],
  ['PUT', '/restaurant', { settings: { allowOfflinePayment: false } }, '', 'Allow offline payment: off'],
  [
    'POST',
    '/raw-materials/7/adjust-stock',
    { type: 'reduce', quantity: 2, reason: 'Expired' },
    'Milk',
    'Milk · −2 · Expired',
  ],
  ['PUT', '/orders/7/status', { status: 'ready' }, '', ''],
])('%s %s is read in the words that were typed', (method, url, data, about, words) => {
  const write = { method, url, data, about } as Partial<OfflineMutation> as OfflineMutation;
  expect(changeWords(write)).toBe(words);
});

test('a refused change says what was typed, by whom and why, and goes when it is dismissed', async () => {
  // Here `data` is JSON text, while the table above passes objects: the wording has to come out
  // the same from both.
  await keepFailures(
    [
      {
        ...{
          id: 'w1',
          dedupeKey: 'w1',
          url: '/crm/customer/7',
          method: 'put',
          data: '{"allergies":"Peanuts"}',
        },
        ...{ enqueuedAt: 1, retries: 1, lastError: null, account, userName: 'Meera', about: 'Asha Kelkar' },
        ...{ failedAt: Date.now(), reason: 'Not sent: “Shellfish” stands there now.' },
      },
    ],
    [],
  );
  await renderInApp(<PendingSyncScreen />);
  expect(await screen.findByText('Asha Kelkar · Peanuts')).toBeTruthy();
  expect(screen.getByText(/^Today, .* · Meera$/)).toBeTruthy();
  expect(screen.getByText(/^Not sent: “Shellfish”/)).toBeTruthy();
  await act(async () => fireEvent.press(screen.getByRole('button', { name: 'Dismiss' })));
  expect(await screen.findByText('All caught up')).toBeTruthy();
});
