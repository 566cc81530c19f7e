import { useCartStore } from '@/domain/cart/cartStore';
import { guestCountOf, readSetup, saveSetup } from './setup';

test('a setup is saved whole, or not at all', () => {
  const cart = useCartStore.getState();
  cart.setOrderType('pre-order');
  const setup = {
    ...readSetup(),
    name: ' Asha ',
    phone: '+91 98765 43210',
    email: ' ',
    details: { deliveryAddress: ' ', guestCount: 4 },
  };
  expect(saveSetup(setup)?.[0]).toBe('Schedule required');
  cart.setScheduledAt('2026-03-06T10:00:00.000Z');
  expect(saveSetup({ ...setup, type: 'delivery' })?.[0]).toBe('Delivery address');
  expect(useCartStore.getState()).toMatchObject({ customer: null, preOrderSetupComplete: false });

  // The address was typed before the guest decided to pick the order up.
  expect(saveSetup({ ...setup, details: { deliveryAddress: ' 4 Amber Lane ' } })).toBeNull();
  expect(useCartStore.getState()).toMatchObject({
    customer: { name: 'Asha', phone: '9876543210' },
    preOrderFulfillmentType: 'pickup',
    preOrderFulfillmentDetails: { deliveryAddress: '4 Amber Lane' },
    preOrderSetupComplete: true,
  });
});

test.each([
  [' ', undefined],
  ['0', 1],
  ['many', 1],
  ['8 or 9', 89],
])('%p guests are %p', (text, count) => {
  expect(guestCountOf(text)).toBe(count);
});
