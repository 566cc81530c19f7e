/*
 * Renders the payment sheet with a sale that waits for the server, then with the same sale as
 * booked, and checks what is confirmed.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import type { PosOrder } from '@/domain/orders/types';
import { renderInApp } from '@/testing/renderInApp';
import { PaymentSheet } from './PaymentSheet';

test('the chosen way of paying stays when the server gets the sale meanwhile', async () => {
  const onConfirm = jest.fn();
  const sheet = (order: PosOrder) => <PaymentSheet order={order} onClose={jest.fn()} onConfirm={onConfirm} />;
  const waiting: PosOrder = { _id: 'sale', clientOrderId: 'sale', totalAmount: 78.75, syncPending: true };
  await renderInApp(sheet(waiting));
  fireEvent.press(screen.getByText('UPI'));
  // The _id differs, but clientOrderId still ties both to one sale, so the choice of UPI must
  // survive. The confirmation must carry this newer order, not the one that opened the sheet.
  const booked: PosOrder = { _id: 'booked', clientOrderId: 'sale', totalAmount: 78.75 };
  screen.rerender(sheet(booked));
  fireEvent.press(screen.getByText('Confirm payment'));
  expect(onConfirm).toHaveBeenCalledWith(booked, 'upi');
});
