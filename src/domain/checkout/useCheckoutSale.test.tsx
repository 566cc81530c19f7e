/*
 * Drives the checkout sheet's hook against the cart and auth stores, with the sandbox set to have
 * no network. Tea at 10 is put in the cart before each test, which then acts as staff would: sell,
 * close and reopen the sheet, or switch taxes. The checks are on what `sale` holds meanwhile,
 * which amount stands and how often `onClose` runs.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { useCartStore } from '@/domain/cart/cartStore';
import { sandbox } from '@/platform/sandbox';
import { useAuthStore } from '@/server/session/authStore';
import type { SaleChoices } from './types';
import { useCheckoutSale } from './useCheckoutSale';

const choices: SaleChoices = {
  paymentMethod: 'cash',
  printBill: false,
  printKot: false,
  sendReceipt: false,
  deliveryMode: 'device_share',
};

const type = (name: string) => useCartStore.getState().addItem({ _id: name, name, price: 10 });
const onClose = jest.fn();
const onRemedy = jest.fn();
/**
 * Rerendering with another `isOpen` plays staff who close or reopen the sheet: the hook's effect
 * then forgets the sale and reads the user anew.
 */
const openSheet = () =>
  renderHook(({ isOpen }: { isOpen: boolean }) => useCheckoutSale({ isOpen, onClose, onRemedy }), {
    initialProps: { isOpen: true },
  });

// A sale that waits is watched for ten minutes.
jest.useFakeTimers();

beforeEach(() => {
  sandbox.reset();
  sandbox.set('network.state', { isConnected: false });
  jest.clearAllMocks();
  type('Tea');
});

// `sell` runs up to its first `await` within the call, so `isBusy` is already set when the second
// tap comes, and that one returns.
test('the sheet shows the sale that it waits for, and closes once when it is made', async () => {
  const { result } = openSheet();
  act(() => {
    void result.current.sell(choices);
    void result.current.sell(choices);
  });
  expect(result.current.sale?.lines.map((line) => line.menuItem.name)).toEqual(['Tea']);
  // The cart is empty by now, yet the sheet stays open: while `isBusy` is set, the cart
  // subscription doesn't close it.
  expect([useCartStore.getState().items, onClose.mock.calls]).toEqual([[], []]);
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect([result.current.sale, onClose.mock.calls.length]).toEqual([null, 1]);
});

test('the amount that guests were told doesn’t change with the taxes while the sheet is open', async () => {
  const taxedWith = (defaultGstPercent: number) =>
    useAuthStore.setState({
      user: { _id: 'u', restaurant: { _id: 'r', settings: { gstEnabled: true, defaultGstPercent } } },
    } as never);
  taxedWith(5);
  const { result } = openSheet();
  act(() => taxedWith(18));
  // 10 plus the 5% from the opening is 10.50; with the new 18% it would be 11.80.
  expect(result.current.billingOf(useCartStore.getState()).grandTotal).toBe(10.5);
  act(() => void result.current.sell(choices));
  expect(result.current.sale?.billing.grandTotal).toBe(10.5);
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  useAuthStore.setState({ user: null });
});

test('GST can be switched off and on for an order after the office has changed it', () => {
  const setGst = (gstEnabled: boolean) =>
    useAuthStore.setState({
      user: { _id: 'u', restaurant: { _id: 'r', settings: { gstEnabled } } },
    } as never);
  setGst(true);
  const { result, rerender } = openSheet();
  const amountAfter = (isTaxed: boolean) => {
    act(() => result.current.switchGst(isTaxed));
    return result.current.billingOf(useCartStore.getState()).grandTotal;
  };
  act(() => setGst(false));
  // The sheet still holds the user with GST on, so switching back to taxed only lifts the
  // override: 10, then 10.50.
  expect([amountAfter(false), amountAfter(true)]).toEqual([10, 10.5]);

  rerender({ isOpen: false });
  rerender({ isOpen: true });
  act(() => setGst(true));
  // Reopened while GST was off, the sheet holds an untaxed user, and the later change alone
  // doesn't alter the amount. Only `switchGst(true)` fetches the present user.
  expect(result.current.billingOf(useCartStore.getState()).grandTotal).toBe(10);
  expect(amountAfter(true)).toBe(10.5);
  useAuthStore.setState({ user: null });
});

test('closed by hand, it has nothing to do with the sale any more', async () => {
  const { result, rerender } = openSheet();
  let sold: Promise<void> | undefined;
  act(() => {
    sold = result.current.sell(choices);
  });
  // Closing and reopening both raise `opening`, so the waiting `sell` finds another number than it
  // began with and leaves the sheet alone. Cake is there so that the reopened sheet has an order
  // to show.
  rerender({ isOpen: false });
  type('Cake');
  rerender({ isOpen: true });
  await act(() => sold);
  expect([result.current.sale, onClose.mock.calls]).toEqual([null, []]);
  // Emptied in another way, there is nothing left to review.
  act(() => useCartStore.getState().clearLineItems());
  expect(onClose).toHaveBeenCalledTimes(1);
});

test('an order that can’t become a sale says so, and can be sold once it is mended', async () => {
  const { result } = openSheet();
  // A name that isn't text makes `startSale` throw. The catch must release `isBusy`, or the second
  // `sell` below would return at once.
  act(() => useCartStore.getState().setCustomer({ name: 7 as unknown as string }));
  await act(() => result.current.sell(choices));
  expect(sandbox.calls.flatMap(({ name, args }) => (name === 'dialogs.alert' ? args[0] : []))).toEqual([
    'Order failed',
  ]);
  act(() => useCartStore.getState().setCustomer(null));
  act(() => void result.current.sell(choices));
  expect(result.current.sale?.lines).toHaveLength(1);
  await waitFor(() => expect(onClose).toHaveBeenCalled());
});

test('staff can mend what keeps an order from being sold', async () => {
  act(() => useCartStore.getState().setOrderType('pre-order'));
  const { result } = openSheet();
  // The label of the confirm button for this remedy. `sell` ends at the obstacle, before
  // `startSale`, so the cart keeps its line.
  sandbox.set('dialogs.answer', 'Set up');
  await act(() => result.current.sell(choices));
  expect(onRemedy).toHaveBeenCalledWith('preOrderSetup');
  expect(useCartStore.getState().items).toHaveLength(1);
});
