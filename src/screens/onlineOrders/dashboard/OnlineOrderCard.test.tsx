/*
 * Renders the card inside the app and checks two edges: an order whose lines are null still shows
 * its guest, and notes that staff must read appear in full, both on the card and in the detail
 * sheet.
 */
import { screen } from '@testing-library/react-native';
import type { PosOrder } from '@/domain/orders/types';
import { OrderDetailSheet } from '@/screens/orders/OrderDetailSheet';
import { renderInApp } from '@/testing/renderInApp';
import { OnlineOrderCard } from './OnlineOrderCard';

test('an order that comes without its lines closes no screen', async () => {
  // The cast lets null past the type, to imitate an answer from the server without lines.
  const order = { _id: 'a'.repeat(24), customerName: 'Ravi', items: null as never };
  await renderInApp(<OnlineOrderCard order={order} onOpen={jest.fn()} selected={false} />);
  expect(screen.getByText('Ravi')).toBeTruthy();
});

test('whoever accepts or packs reads all notes', async () => {
  const order: PosOrder = {
    _id: 'a'.repeat(24),
    status: 'preparing',
    customerTableQrOrder: true,
    guestQrAddOnPending: true,
    // The last one came with the dishes that he accepts.
    customerNotes: 'No sugar\nLess spicy\nPeanut allergy',
    items: [
      { name: 'Dosa', quantity: 1, notes: 'no onion' },
      { name: 'Kheer', quantity: 2, notes: 'no cashew', awaitingGuestQrAddonAccept: true },
    ],
  };
  await renderInApp(<OnlineOrderCard order={order} onOpen={jest.fn()} selected={false} />);
  expect(screen.getByText(/2 × Kheer \(no cashew\)/)).toBeTruthy();
  // With `numberOfLines` the text could be cut, and the allergy stands on the last of three lines.
  expect(screen.getByText(/Peanut allergy$/)).not.toHaveProp('numberOfLines');
  await renderInApp(<OrderDetailSheet visible order={order} onClose={jest.fn()} />);
  for (const notes of ['no onion', 'no cashew']) expect(screen.getByText(notes)).toBeTruthy();
});
