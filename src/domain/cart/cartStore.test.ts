import { useBillingSearchStore } from '@/domain/billing/billingSearchStore';
import { useCartStore } from '@/domain/cart/cartStore';
import { sandbox } from '@/platform/sandbox';
import { isTillStored } from '@/platform/till';

const cart = () => useCartStore.getState();
const lines = () =>
  cart().items.map(({ menuItem, quantity, price, notes }) => [menuItem.name, quantity, price, notes]);

const tea = { _id: 'tea', name: 'Tea', price: '20' };
const largeTea = { ...tea, name: 'Tea (Large)', price: 30 };
const large = { variantId: 'l', variantName: 'Large' };

beforeEach(() => useCartStore.setState(useCartStore.getInitialState(), true));

test('a line is a dish in one size at one price', () => {
  cart().addItem(tea);
  cart().addItem(tea, 2, 'Less sugar');
  cart().addItem(largeTea, 1, '', large);
  cart().addItem({ ...tea, price: 25 });
  cart().addItem(tea);
  cart().addItem({ name: 'Nothing' });
  expect(lines()).toEqual([
    ['Tea', 4, 20, 'Less sugar'],
    ['Tea (Large)', 1, 30, ''],
    ['Tea', 1, 25, ''],
  ]);
  expect([cart().getTotal(), cart().getItemCount(), cart().getItemQty('tea')]).toEqual([135, 6, 6]);

  // By its id a dish is taken from the line that was added last; a line by itself.
  cart().updateQty('tea', 4);
  expect(lines()).toEqual([['Tea', 4, 20, 'Less sugar']]);
  cart().addItem(largeTea, 1, '', large);
  cart().updateQty(cart().items[0]!, 1);
  cart().addNote(cart().items[1]!, 'Hot');
  expect(lines()).toEqual([
    ['Tea', 1, 20, 'Less sugar'],
    ['Tea (Large)', 1, 30, 'Hot'],
  ]);
});

test('dishes typed by hand never merge, and need a name and a price', () => {
  for (const price of [10, 10, 0, -1, 'x']) cart().addCustomItem({ name: ' Cake ', price, quantity: 2.7 });
  cart().addCustomItem({ name: ' ', price: 5, quantity: 0 });
  expect(lines()).toEqual([
    ['Cake', 2, 10, ''],
    ['Cake', 2, 10, ''],
  ]);
});

test('what ends with the lines, with the order type and with the order', () => {
  cart().addItem(tea);
  cart().setOrderDiscountAmount('12.345');
  expect(cart().orderDiscountAmount).toBe(12.35);
  cart().setCustomer({ name: 'Asha', phone: '9876543210' });
  cart().setOrderNotes('Peanut allergy');
  cart().setGstEnabledOverride(false);
  cart().takeIdEnd();
  const ofGuest = {
    customer: { name: 'Asha', phone: '9876543210' },
    orderNotes: 'Peanut allergy',
    gstEnabledOverride: false,
  };
  cart().removeItem('tea');
  expect(cart()).toMatchObject({ ...ofGuest, items: [], orderDiscountAmount: 0 });
  // The guest wants another dish, and to take it away.
  cart().setOrderType('takeaway');
  expect(cart()).toMatchObject(ofGuest);

  cart().setOrderType('pre-order');
  cart().setScheduledAt('2026-03-06T10:00:00.000Z');
  cart().setCustomer({ name: 'Asha' });
  cart().setOrderType('pre-order');
  cart().addItem(tea);
  cart().clearLineItems();
  expect(cart()).toMatchObject({ items: [], customer: { name: 'Asha' } });
  expect(cart().scheduledAtIso).not.toBeNull();
  cart().addItem(tea);
  cart().setPreOrderFulfillmentDetails({ fulfillmentNotes: 'No milk' });
  cart().setOrderType('takeaway');
  expect(cart()).toMatchObject({
    scheduledAtIso: null,
    customer: { name: 'Asha' },
    orderNotes: 'Peanut allergy\nNo milk',
  });

  cart().clearCart();
  cart().setOrderType('pre-order');
  cart().setCustomer({ name: 'Asha' });
  cart().setOrderType('counter');
  expect(cart()).toEqual(useCartStore.getInitialState());

  cart().setOrderNotes(' Peanut allergy ');
  cart().setGstEnabledOverride(false);
  cart().applyHoldSnapshot({ items: [{ menuItem: tea, quantity: 1, notes: '' }], scheduledAtIso: 'x' });
  expect(cart()).toMatchObject({
    orderType: 'counter',
    orderNotes: '',
    gstEnabledOverride: null,
    customer: null,
    scheduledAtIso: null,
  });
  cart().setOrderType('takeaway');
  cart().clearCart();
  expect(cart()).toMatchObject({ items: [], orderType: 'takeaway' });
});

test('with the order the search ends, not with a dish that is exchanged', () => {
  cart().addItem(tea);
  useBillingSearchStore.getState().setSearchInput('puff');
  cart().removeItem('tea');
  expect(useBillingSearchStore.getState().searchInput).toBe('puff');
  cart().clearCart();
  expect(useBillingSearchStore.getState().searchInput).toBe('');
});

test('the device keeps the cart, without pictures', async () => {
  cart().addItem({ ...tea, image: 'data:image/png;base64,AAAA' });
  await isTillStored();
  const kept = JSON.parse(sandbox.memory<string>('storage').get('tavolex-cart-storage') ?? '');
  expect(kept).toMatchObject({ version: 0, state: { orderType: 'counter', items: [{ menuItem: tea }] } });
  expect(JSON.stringify(kept)).not.toContain('base64');
});
