import { readCart, useCartStore } from '@/domain/cart/cartStore';
import {
  holdCart,
  holdsToMerge,
  mergeHoldIntoCart,
  splitCart,
  whatHoldLacks,
} from '@/domain/checkout/cartMoves';
import { HOLD_ORDER_EXPIRY_MS, useHoldOrderStore } from '@/domain/holds/holdOrderStore';
import { dineInLineKey } from '@/domain/orders/rules/cartLines';
import { beginNewPreOrderSlot, saveCurrentPreOrderDraft } from '@/domain/preorders/drafts';
import { notePrintedTicket, ticketOfRest } from '@/domain/printing/printedTickets';
import { pause } from '@/utils/pause';

const cart = () => useCartStore.getState();
const holds = () => useHoldOrderStore.getState();
const held = () =>
  holds().holdOrders.map(({ name, items }) => [
    name,
    ...items.map((line) => `${line.quantity} ${line.menuItem.name}`),
  ]);

const dish = (name: string, price = 10) => ({ _id: name, name, price });

function resume(name: string): void {
  const { id } = holds().holdOrders.find((hold) => hold.name === name)!;
  cart().applyHoldSnapshot(holds().restoreHoldOrder(id)!);
}

function hold(...names: string[]): void {
  for (const name of names) cart().addItem(dish(name));
  holdCart();
}

beforeEach(() => {
  useCartStore.setState(useCartStore.getInitialState(), true);
  useHoldOrderStore.setState(useHoldOrderStore.getInitialState(), true);
});

test('an order that is put aside again takes the place of the one that it was', () => {
  hold('tea');
  hold('toast', 'jam');
  resume('Order 1');
  cart().addItem(dish('cake'));
  holdCart();
  expect(held()).toEqual([
    ['Order 1', '1 tea', '1 cake'],
    ['Order 2', '1 toast', '1 jam'],
  ]);

  resume('Order 2');
  splitCart(new Set([dineInLineKey(cart().items[0]!)]));
  expect(held()).toEqual([
    ['Split bill 1', '1 toast'],
    ['Order 1', '1 tea', '1 cake'],
  ]);
  expect(cart().items.map((line) => line.menuItem.name)).toEqual(['jam']);
  expect(splitCart(new Set([dineInLineKey(cart().items[0]!)]))).toBe(false);
});

test.each<[string, () => void]>([
  ['cleared', () => cart().clearLineItems()],
  ['emptied dish by dish', () => cart().removeItem('tea')],
  ['cleared for the next guest', () => cart().clearCart()],
])('a resumed order stays held when the cart is %s, whatever is sold next', (_how, empty) => {
  hold('tea');
  resume('Order 1');
  empty();
  cart().addItem(dish('cake'));
  holds().finalizeActiveHoldAfterPayment();
  expect(held()).toEqual([['Order 1', '1 tea']]);
});

test('a pre-order draft ends with its sale also when its only dish was exchanged, but not with another order', () => {
  const resumeWithoutDish = () => {
    cart().clearCart();
    cart().setOrderType('pre-order');
    hold('tea');
    resume('Pre-order');
    cart().removeItem('tea');
  };
  resumeWithoutDish();
  cart().addItem(dish('cake'));
  holds().finalizeActiveHoldAfterPayment();
  expect(held()).toEqual([]);

  resumeWithoutDish();
  cart().setOrderType('counter');
  holds().finalizeActiveHoldAfterPayment();
  expect(held()).toEqual([['Pre-order', '1 tea']]);
});

test('lines join the cart at their own price, never those that are in it already', () => {
  hold('tea');
  hold('toast');
  resume('Order 1');
  cart().addItem(dish('toast', 12));
  expect(holdsToMerge().map(({ name }) => name)).toEqual(['Order 2']);
  mergeHoldIntoCart(holdsToMerge()[0]!.id);
  expect(cart().items.map((line) => [line.menuItem.name, line.price])).toEqual([
    ['tea', 10],
    ['toast', 12],
    ['toast', 10],
  ]);
  expect(held()).toEqual([['Order 1', '1 tea']]);
});

test('when two orders with the same dish are joined, the kitchen hears both notes', () => {
  hold('tea');
  cart().addItem(dish('toast'));
  cart().addNote('toast', 'Less butter');
  holdCart();
  cart().addItem(dish('toast'));
  cart().addNote('toast', 'Peanut allergy');
  for (const { id } of holdsToMerge()) mergeHoldIntoCart(id);
  expect(cart().items.map((line) => [line.menuItem.name, line.quantity, line.notes])).toEqual([
    ['toast', 2, 'Peanut allergy\nLess butter'],
    ['tea', 1, ''],
  ]);
});

test('dishes that the kitchen has on paper aren’t cooked again after bills were split or joined', async () => {
  const items = [{ name: 'tea', quantity: 1, price: 10, notes: '' }];
  const noticeOf = async (idEnd: string | null | undefined) => {
    expect(idEnd).toBeTruthy();
    await pause(0);
    return (await ticketOfRest({ orderKey: String(idEnd), items })).notice;
  };
  const printTicket = () => notePrintedTicket({ orderKey: cart().takeIdEnd(), items });
  for (const name of ['tea', 'cake']) cart().addItem(dish(name));
  await printTicket();
  splitCart(new Set([dineInLineKey(cart().items[0]!)]));
  const [first] = holds().holdOrders;
  expect(first?.idEnd).not.toBe(cart().idEnd);
  for (const { idEnd } of [first!, cart()]) expect(await noticeOf(idEnd)).toMatch(/COOK ONCE/);

  // Joined by an order without a ticket, then by one that has one, too.
  cart().clearCart();
  hold('jam');
  cart().addItem(dish('tea'));
  await printTicket();
  holdCart();
  cart().addItem(dish('toast'));
  mergeHoldIntoCart(holds().holdOrders[0]!.id);
  expect(await noticeOf(cart().idEnd)).toBe('PRINTED AGAIN');
  mergeHoldIntoCart(first!.id);
  expect(await noticeOf(cart().idEnd)).toMatch(/COOK ONCE/);
});

test('a held order lives a day after its last change', () => {
  jest.useFakeTimers();
  hold('tea');
  jest.advanceTimersByTime(HOLD_ORDER_EXPIRY_MS - 1);
  expect(holds().getActiveHoldCount()).toBe(1);
  resume('Order 1');
  jest.advanceTimersByTime(HOLD_ORDER_EXPIRY_MS);
  expect([holds().getActiveHoldCount(), holds().holdOrders.length]).toEqual([0, 1]);
  expect(holds().restoreHoldOrder(holds().holdOrders[0]!.id)).toBeNull();
  jest.useRealTimers();
});

test('pre-orders wait as drafts while the next one is taken', () => {
  cart().addItem(dish('tea'));
  expect(saveCurrentPreOrderDraft()).toBeNull();
  cart().setOrderType('pre-order');
  cart().setCustomer({ name: 'Asha' });
  cart().setScheduledAt('2026-03-06T10:00:00');
  cart().setPreOrderSetupComplete(true);
  beginNewPreOrderSlot();
  expect(held()).toEqual([['Asha · 6 Mar, 10:00 am', '1 tea']]);
  expect(cart()).toMatchObject({ items: [], orderType: 'pre-order', customer: null });

  // A draft without dishes is in the cart like any other, and is put aside in its own place.
  cart().setCustomer({ name: 'Ravi' });
  cart().setPreOrderSetupComplete(true);
  saveCurrentPreOrderDraft();
  resume('Ravi');
  cart().addItem(dish('cake'));
  saveCurrentPreOrderDraft();
  expect(held().slice(0, 1)).toEqual([['Ravi', '1 cake']]);

  // What a new pre-order finds in the cart is never lost, though it is none itself.
  cart().addItem(dish('toast'));
  beginNewPreOrderSlot();
  expect(held()[0]).toEqual(['Order 3', '1 toast']);
  expect(holds().getActivePreorderHolds()).toHaveLength(2);
});

test('what was typed for a pre-order is there whenever it is resumed, and when its dishes join another order', () => {
  const typed = {
    orderNotes: 'Nut allergy',
    scheduledAtIso: '2026-03-06T10:00:00',
    preOrderFulfillmentDetails: { deliveryAddress: '4 Hill Road', fulfillmentNotes: 'No onion' },
  };
  useCartStore.setState({ ...typed, orderType: 'pre-order', preOrderSetupComplete: true });
  cart().setCustomer({ name: 'Asha' });
  expect(whatHoldLacks(readCart(), { discountAmount: 0 })).toBe('');
  for (const putAside of [saveCurrentPreOrderDraft, beginNewPreOrderSlot]) {
    putAside();
    expect(cart().orderNotes).toBe('');
    resume('Asha · 6 Mar, 10:00 am');
    expect(cart()).toMatchObject({ ...typed, customer: { name: 'Asha' } });
  }

  cart().addItem(dish('tea'));
  holdCart();
  cart().setOrderType('counter');
  cart().addItem(dish('toast'));
  cart().setOrderNotes('Less salt');
  mergeHoldIntoCart(holdsToMerge()[0]!.id);
  expect(cart().orderNotes).toBe('Less salt\nNut allergy\nNo onion');
});

test('the server’s copies join by their id, the newer one wins', () => {
  jest.spyOn(Date, 'now').mockReturnValue(2_000);
  hold('tea');
  const [own] = holds().holdOrders;
  const other = { id: 'other', name: 'Other', items: [], updatedAt: 1_500 };
  holds().mergeRemoteHolds([{ ...own, name: 'Older', updatedAt: 1_000 }, other, { name: 'No id' }]);
  expect(held()).toEqual([['Order 1', '1 tea'], ['Other']]);
  holds().mergeRemoteHolds([{ ...own, name: 'As new', updatedAt: 2_000 }]);
  expect(held()[0]).toEqual(['As new', '1 tea']);
  jest.restoreAllMocks();
});
