import { fireEvent, screen } from '@testing-library/react-native';
import { HOLD_ORDER_EXPIRY_MS, useHoldOrderStore } from '@/domain/holds/holdOrderStore';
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
