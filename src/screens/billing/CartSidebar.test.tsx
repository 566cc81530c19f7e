import { act, fireEvent, screen } from '@testing-library/react-native';
import { useCartStore } from '@/domain/cart/cartStore';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { renderInApp } from '@/testing/renderInApp';
import { BillingCartSidebar } from './CartSidebar';

const dosa = { _id: 'd1', name: 'Dosa', price: 100 };
const bigDosa = { _id: 'd1', name: 'Dosa (Large)', price: 150 };
const line = (menuItem: typeof dosa, quantity: number, notes = '') => ({
  menuItem,
  quantity,
  price: menuItem.price,
  notes,
});
const press = (label: string) => fireEvent.press(screen.getByLabelText(label));

test('two sizes of a dish are two rows, and each button changes its own', async () => {
  const onReview = jest.fn();
  useCartStore.setState({ orderType: 'counter', items: [line(dosa, 1), line(bigDosa, 3)] });
  await renderInApp(<BillingCartSidebar onReview={onReview} />);
  press('Add one Dosa');
  press('Remove one Dosa (Large)');
  expect(screen.getByText('₹100 × 2')).toBeTruthy();
  expect(screen.getByText('₹150 × 2')).toBeTruthy();
  expect(screen.getByText('4 items')).toBeTruthy();
  press('Review order and bill');
  expect(onReview).toHaveBeenCalledTimes(1);

  for (const label of ['Dosa', 'Dosa', 'Dosa (Large)', 'Dosa (Large)']) press(`Remove one ${label}`);
  expect(screen.getByText('No items yet')).toBeTruthy();
  press('Review order and bill');
  expect(onReview).toHaveBeenCalledTimes(1);
});

test('on a table only what the kitchen does not have can be taken away, and one more is always a new unit', async () => {
  useCartStore.setState({ orderType: 'dine-in' });
  useDineInStore.getState().selectTable('t1', '  ');
  const row = useDineInStore.getState().getActiveTableOrder()!;
  // The menu's price has changed since the order was taken.
  const sent = { ...line(dosa, 2), price: 90 };
  const named = { menuItem: { name: 'Birthday cake' }, quantity: 1, price: 500, notes: '' };
  useDineInStore.setState({ tableOrders: { t1: { ...row, sentItems: [sent, named] } } });
  await renderInApp(<BillingCartSidebar onReview={jest.fn()} />);
  expect(screen.getByText('Table')).toBeTruthy();
  expect(screen.queryByLabelText('Remove one Dosa')).toBeNull();
  expect(screen.queryByLabelText('Add one Birthday cake')).toBeNull();

  press('Add one Dosa');
  press('Add one Dosa');
  expect(screen.getByText('₹90 × 4')).toBeTruthy();
  expect(useDineInStore.getState().getNewItemCount()).toBe(2);
  press('Remove one Dosa');
  press('Remove one Dosa');
  expect(screen.getByText('₹90 × 2')).toBeTruthy();
  expect(screen.queryByLabelText('Remove one Dosa')).toBeNull();

  press('Add one Dosa');
  act(() => useDineInStore.getState().markBillGenerated('t1'));
  expect(screen.queryByLabelText(/one Dosa/)).toBeNull();
});
