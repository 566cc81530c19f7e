/*
 * Checks how `sentSections` splits a table's sent lines between guests' turns and staff, with each
 * section written as one string so that title, order and quantities are compared together.
 */
import type { CartLine, QrOrderSegment } from '@/domain/orders/types';
import { sentSections } from './sentSections';

/**
 * Lines with the same name differ only in quantity, so they can be set off against each other.
 */
const line = (name: string, quantity: number): CartLine => ({
  menuItem: { _id: `id of ${name}`, name, price: 10 },
  quantity,
  price: 10,
  notes: '',
});
const turn = (items: CartLine[], more: QrOrderSegment = { kind: 'initial' }): QrOrderSegment => ({
  items,
  ...more,
});
const addOn = { kind: 'addon', version: 2 };

// In the second case, 3 Dosa and 1 Chai less the guest's 2 Dosa leave one of each for staff. In
// the last, 1 Dosa can't cover the 2 ordered, so the accepted turn gives way to what was sent.
test.each<[string, CartLine[], QrOrderSegment[], string[]]>([
  ['staff took the order', [line('Dosa', 2), line('Chai', 3)], [], ['Sent to kitchen (2): 2 Dosa, 3 Chai']],
  [
    'staff added a dish and one more of another',
    [line('Dosa', 3), line('Chai', 1)],
    [turn([line('Dosa', 2)])],
    ['Original order: 2 Dosa', 'Sent to kitchen (2): 1 Dosa, 1 Chai'],
  ],
  [
    'a guest’s second turn was accepted',
    [line('Dosa', 3)],
    [turn([line('Dosa', 2)]), turn([line('Dosa', 1)], addOn)],
    ['Original order: 2 Dosa', 'Added items · Extension 1: 1 Dosa'],
  ],
  [
    'a guest took a dish back while his addition waits',
    [line('Dosa', 1)],
    [turn([line('Dosa', 2)]), turn([line('Chai', 1)], { ...addOn, pendingAccept: true })],
    ['Sent to kitchen (1): 1 Dosa', 'Added items · Extension 1: 1 Chai'],
  ],
])('what the kitchen has adds up when %s', (_, sentItems, qrOrderSegments, expected) => {
  const sections = sentSections({ sentItems, qrOrderSegments }, 'en');
  const written = sections.map(
    ({ title, lines }) =>
      `${title}: ${lines.map(({ quantity, menuItem }) => `${quantity} ${menuItem.name}`).join(', ')}`,
  );
  expect(written).toEqual(expected);
});
