import { extractCreateOrderError, parseOrderStockError } from './stockErrors';

const refusal = (message: string, errors?: unknown[]) => ({
  message: 'Request failed with status code 422',
  response: { status: 422, data: { message, errors } },
});

test.each([
  ['Insufficient Rice (need 2 kg, have 0.5 kg)', '• Rice — only 0.5 kg left, need 2 kg'],
  ['insufficient Red Onion (need 3, have 0 pcs)', '• Red Onion — only 0 pcs left, need 3 pcs'],
  ['Insufficient Rice', '• Insufficient Rice'],
  ['Cheese Naan is not available.', '• Cheese Naan — out of stock'],
  ['This table is blocked', '• This table is blocked'],
  [
    'Menu item not found and no snapshot.',
    'A menu item in this cart is no longer on the menu. Remove it and add again from the menu grid.',
  ],
  ['Business day is not open.', 'Business day is not open.'],
])('%p is shown as %p', (message, shown) => {
  expect(extractCreateOrderError(refusal(message))).toBe(shown);
});

test('every listed shortage is told once, whatever the sentence above the list', () => {
  const errors = ['Insufficient Paneer (need 3 kg, have 2 kg)', { message: 'Insufficient Cream' }, {}];
  const told = '• Paneer — only 2 kg left, need 3 kg\n• Insufficient Cream';
  for (const message of ['Not enough stock.', errors[0] as string]) {
    expect(parseOrderStockError(refusal(message, errors))?.message).toBe(told);
  }
});

test('a failure without the server’s words', () => {
  expect(extractCreateOrderError(new Error('timeout of 10000ms exceeded'))).toBe(
    'timeout of 10000ms exceeded',
  );
  expect(extractCreateOrderError(undefined)).toBe('Order failed');
  expect(parseOrderStockError(refusal('The server is busy.'))).toBeNull();
});
