/*
 * Pins down the checkout rules: how a typed discount is read, how the printing steps are worded,
 * whose details may reach the cart, and what staff are told when an order is held or split. The
 * cart tests work on the shared cart store, so each step acts on what the steps before it left
 * there.
 */
import { useCartStore } from '@/domain/cart/cartStore';
import type { SalePrints } from '@/domain/checkout/salePapers';
import { dineInLineKey } from '@/domain/orders/rules/cartLines';
import { dialogs } from '@/platform/dialogs';
import { hold, keepCustomer, split } from './cartSteps';
import { readDiscount } from './orderActions';
import { printSteps } from './printWords';

// A comma before three digits groups thousands, so 1,200 is 1200, but in 15,5 it is a decimal
// mark. Devanagari digits count as digits. Text that isn't one number gives 0, not NaN.
test.each([
  ['₹ 150', 150],
  ['120.5', 120.5],
  ['1,200', 1200],
  ['15,5', 15.5],
  ['१५', 15],
  ['1.2.3', 0],
  ['none', 0],
  ['', 0],
])('a discount typed as %p is %p', (typed, amount) => {
  expect(readDiscount(typed)).toBe(amount);
});

test.each<[SalePrints, string]>([
  [{ papers: ['KOT', 'Bill'], stage: 'kot' }, 'KOT now, Wait 3s next, Bill next'],
  [{ papers: ['Bill', 'KOT'], stage: 'waiting' }, 'Bill done, Wait 3s now, KOT next'],
  [{ papers: ['KOT', 'Bill'], stage: 'done' }, 'KOT done, Wait 3s done, Bill done'],
  [{ papers: ['Bill'], stage: 'bill' }, 'Bill now'],
])('the progress of %j lists what prints, in its order', (progress, words) => {
  const steps = printSteps(progress, 3);
  expect(steps.map(({ label, state }) => `${label} ${state}`).join(', ')).toBe(words);
});

test('what was found for a customer whose order has just left the cart isn’t the next guest’s', () => {
  const { addItem, clearCart } = useCartStore.getState();
  const customerOf = () => useCartStore.getState().customer;
  addItem({ _id: 'tea', name: 'Tea', price: 10 });
  keepCustomer({ name: 'Asha', phone: '' });
  expect(customerOf()).toEqual({ name: 'Asha', phone: undefined });
  // The order is gone, so an answer that arrives now has nothing to belong to: the customer must
  // stay null.
  clearCart();
  keepCustomer({ name: 'Asha', phone: '9876543210' });
  expect(customerOf()).toBeNull();
});

test('whoever holds an order reads what it doesn’t keep', () => {
  const alert = jest.spyOn(dialogs, 'alert').mockResolvedValue();
  const { addItem, setOrderNotes, setGstEnabledOverride } = useCartStore.getState();
  addItem({ _id: 'tea', name: 'Tea', price: 10 });
  hold();
  // This order has neither notes nor a GST override, so holding it loses nothing and staff aren't
  // bothered.
  expect(alert).not.toHaveBeenCalled();
  addItem({ _id: 'tea', name: 'Tea', price: 10 });
  setOrderNotes('Peanut allergy');
  setGstEnabledOverride(false);
  addItem({ _id: 'toast', name: 'Toast', price: 30 });
  // One of two lines is split off, so an order is left for `hold` to put aside. Both alerts must
  // carry the same note, which means the split may not drop the notes or the override from the
  // cart.
  split(new Set([dineInLineKey(useCartStore.getState().items[0]!)]));
  hold();
  const note = expect.stringContaining('Add again when you resume it:\n“Peanut allergy”\nGST OFF');
  expect(alert.mock.calls).toEqual([
    ['Bill split', note],
    ['Order held', note],
  ]);
});
