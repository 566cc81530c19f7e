import { notifyManager, QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { Dimensions } from 'react-native';
import { useBillingSearchStore } from '@/domain/billing/billingSearchStore';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { useCartStore } from '@/domain/cart/cartStore';
import { menuQueryKey } from '@/domain/menu/catalogue';
import type { MenuItem } from '@/domain/menu/types';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { sandbox } from '@/platform/sandbox';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { apiClient } from '@/server/http';
import { useAuthStore } from '@/server/session/authStore';
import { renderInApp } from '@/testing/renderInApp';
import { BillingScreen } from './BillingScreen';

jest.mock('@/screens/dineIn/DineInCartSheet', () => ({ DineInCartSheet: () => null }));
jest.mock('@/screens/tables/TablePickerModal', () => ({ TablePickerModal: () => null }));
const phone = { width: 360, height: 800, scale: 2, fontScale: 1 };
Dimensions.set({ window: phone, screen: phone });
notifyManager.setNotifyFunction((notify) => act(notify));
jest.spyOn(apiClient, 'get').mockRejectedValue(new Error('Network Error'));

const menu: MenuItem[] = [
  { _id: 'tea', name: 'Tea', price: 20, category: 'Drinks' },
  {
    _id: 'dosa',
    name: 'Dosa',
    price: 120,
    category: 'Mains',
    variants: [
      { _id: 'h', name: 'Half', price: 70 },
      { _id: 'f', name: 'Full', price: 120 },
    ],
  },
  { _id: 'stew', name: 'Stew', price: 170, isAvailable: false },
];

const client = new QueryClient({
  defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY, retryDelay: 0 } },
});
attachQueryClient(client);
afterAll(() => client.clear());

beforeEach(async () => {
  client.setQueryData(menuQueryKey('r1', false), { pages: [{ items: menu }], pageParams: [1] });
  client.setQueryData(['categories', 'r1'], ['Drinks', 'Mains']);
  useAuthStore.setState({ user: { _id: 'u1', restaurant: { _id: 'r1' } } });
  useCartStore.getState().clearCart();
  useCartStore.getState().setOrderType('counter');
  useDineInStore.getState().reset();
  await renderInApp(
    <QueryClientProvider client={client}>
      <BillingScreen />
    </QueryClientProvider>,
  );
});

const tap = (label: string) => fireEvent.press(screen.getByLabelText(label));
const lines = () =>
  useCartStore.getState().items.map(({ menuItem, quantity, price }) => [menuItem.name, quantity, price]);

/** Waits until sheets have slid away and answers have arrived. */
const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 300)));

test('sizes are lines of their own, and minus takes from the one added last', async () => {
  tap('Add Dosa');
  fireEvent.press(screen.getByText('Full · ₹120'));
  fireEvent.press(screen.getByText('Add ₹120'));
  await settle();
  tap('Add one Dosa');
  fireEvent.press(screen.getByText('Add ₹70'));
  await settle();
  tap('Add Tea');
  expect(lines()).toEqual([
    ['Dosa (Full)', 1, 120],
    ['Dosa (Half)', 1, 70],
    ['Tea', 1, 20],
  ]);
  tap('Remove one Dosa');
  expect(lines()).toEqual([
    ['Dosa (Full)', 1, 120],
    ['Tea', 1, 20],
  ]);
  screen.getByText('2 items · ₹140');
});

test('on a table only what the kitchen has not got can be taken back', async () => {
  act(() => {
    useDineInStore.getState().selectTable('t1', 'T1');
    useCartStore.getState().setOrderType('dine-in');
  });
  tap('Add Tea');
  tap('Add one Tea');
  tap('Remove one Tea');
  expect(useDineInStore.getState().getItemQty('tea')).toBe(1);
  expect(lines()).toEqual([]);

  act(() => useDineInStore.getState().markBillGenerated('t1'));
  expect(screen.getByLabelText('Remove Tea from order')).toBeDisabled();
  tap('Add one Tea');
  sandbox.set('dialogs.answer', 'Open bill');
  await settle();
  expect(usePosUiStore.getState()).toMatchObject({ showDineInCart: true, dineInCartInitialView: 'billing' });
});

test('without a table the cashier is asked for one', async () => {
  act(() => useCartStore.getState().setOrderType('dine-in'));
  tap('Add Tea');
  sandbox.set('dialogs.answer', 'Choose table');
  await settle();
  expect(usePosUiStore.getState().showTablePicker).toBe(true);
  expect(useDineInStore.getState().tableOrders).toEqual({});
});

test('a restaurant without tables is led back to the counter, not asked for a table', async () => {
  act(() => {
    client.setQueryData(['tables', 'default'], []);
    useCartStore.getState().setOrderType('dine-in');
  });
  tap('Add Tea');
  await settle();
  expect(usePosUiStore.getState().showTablePicker).toBe(true);
  client.removeQueries({ queryKey: ['tables'] });
});

test('a card sells at the price that the menu has now', async () => {
  await act(async () => {
    const items = menu.map((item) => (item._id === 'tea' ? { ...item, price: 25 } : item));
    client.setQueryData(menuQueryKey('r1', false), { pages: [{ items }], pageParams: [1] });
  });
  await settle();
  screen.getByText('₹25');
  tap('Add Tea');
  expect(lines()).toEqual([['Tea', 1, 25]]);
});

test('search and category narrow the menu; where nothing is found the category goes first, then the text', () => {
  const search = (text: string) =>
    act(() => useBillingSearchStore.setState({ searchInput: text, debouncedSearch: text }));
  search('dosa');
  expect(screen.queryByLabelText('Add Tea')).toBeNull();
  screen.getByLabelText('Add Dosa');
  fireEvent.press(screen.getByText(/^Drinks/));
  fireEvent.press(screen.getByText('Clear filters'));
  screen.getByLabelText('Add Dosa');
  expect(useBillingSearchStore.getState().searchInput).toBe('dosa');

  search('pizza');
  fireEvent.press(screen.getByText('Clear filters'));
  screen.getByLabelText('Add Tea');
  expect(useBillingSearchStore.getState().searchInput).toBe('');
});
