import { act, fireEvent, screen } from '@testing-library/react-native';
import { useOfflineStore } from '@/domain/checkout/offlineStore';
import type { OfflineOrderEntry } from '@/domain/checkout/types';
import { sandbox } from '@/platform/sandbox';
import * as accountStamp from '@/server/session/accountStamp';
import { renderInApp } from '@/testing/renderInApp';
import { PendingSyncScreen } from './PendingSyncScreen';
import { mutationTitle, orderTitle } from './rowTexts';

const account = { userId: 'u', restaurantId: 'r', apiBase: 'https://api.tavolex.test/api' };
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

beforeEach(() => {
  sandbox.reset();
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
  const tapTopmost = () =>
    act(async () => fireEvent.press(screen.getAllByRole('button', { name: 'Dismiss' })[0]!));
  await tapTopmost();
  await tapTopmost();
  expect(screen.getByText('Takeaway · Ravi · ₹421')).toBeTruthy();
  expect(screen.getByText('FAILED (1)')).toBeTruthy();
});

test.each([
  [{ method: 'put', url: '/restaurant' }, 'PUT restaurant'],
  [{ url: '/orders/5a/mark-paid?x=1/2' }, 'POST 5a/mark-paid'],
  [{}, 'POST request'],
])('%j is called "%s"', (request, title) => expect(mutationTitle(request)).toBe(title));

test('a sale without a payload has a name too', () => {
  expect(orderTitle({} as OfflineOrderEntry)).toBe('Order');
});
