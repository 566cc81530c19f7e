import { act, fireEvent, screen } from '@testing-library/react-native';
import { useCartStore } from '@/domain/cart/cartStore';
import { HOLD_ORDER_EXPIRY_MS, useHoldOrderStore } from '@/domain/holds/holdOrderStore';
import { dialogs } from '@/platform/dialogs';
import { renderInApp } from '@/testing/renderInApp';
import { HeldOrdersSheet } from './HeldOrdersSheet';

test('only orders that can still be resumed are offered, and the sheet closes with the last of them', async () => {
  const { addHoldOrder } = useHoldOrderStore.getState();
  for (const name of ['Yesterday', 'Now']) addHoldOrder({ name, items: [] });
  useHoldOrderStore.setState(({ holdOrders: [now, yesterday] }) => ({
    holdOrders: [now!, { ...yesterday!, updatedAt: Date.now() - HOLD_ORDER_EXPIRY_MS }],
  }));
  const onClose = jest.fn();
  await renderInApp(<HeldOrdersSheet open onClose={onClose} />);
  expect(screen.queryByText('Yesterday')).toBeNull();
  fireEvent.press(screen.getByText('Delete'));
  expect(onClose).toHaveBeenCalledTimes(1);
});

test('a held order takes the place of a pre-order without dishes only when staff agree', async () => {
  const cart = useCartStore.getState();
  useHoldOrderStore.getState().addHoldOrder({ name: 'Office lunch', items: [] });
  cart.setOrderType('pre-order');
  cart.setCustomer({ name: 'Asha' });
  cart.setPreOrderSetupComplete(true);
  jest.spyOn(dialogs, 'choose').mockResolvedValue(0);
  await renderInApp(<HeldOrdersSheet open onClose={jest.fn()} />);
  await act(async () => fireEvent.press(screen.getByText('Resume')));
  expect(useCartStore.getState().customer?.name).toBe('Asha');
});
