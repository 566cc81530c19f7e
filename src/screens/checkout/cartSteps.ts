import { type CartState, readCart, useCartStore } from '@/domain/cart/cartStore';
import { billingOfCart } from '@/domain/checkout/cartBilling';
import { holdCart, mergeHoldIntoCart, splitCart, whatHoldLacks } from '@/domain/checkout/cartMoves';
import { showToastDone } from '@/domain/notifications/toastStore';
import { saveCurrentPreOrderDraft } from '@/domain/preorders/drafts';
import { dialogs } from '@/platform/dialogs';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { userConfirms } from '@/platform/userConfirms';
import { useAuthStore } from '@/server/session/authStore';
import type { TypedCustomer } from './CustomerFields';

/* What the buttons of the checkout sheet do to the whole order in the cart, and the messages about it. */

/** Once the order is sold, text that is still being typed must not get into the next guest's order. */
export function ifInCart(change: (cart: CartState) => void): void {
  const cart = useCartStore.getState();
  if (cart.items.length > 0) change(cart);
}

/** Called while it is typed. Everything else that is known of the customer stays. */
export const keepCustomer = ({ name, phone }: TypedCustomer) =>
  ifInCart(({ customer, setCustomer }) => {
    const changed = { ...customer, name: name || undefined, phone: phone || undefined };
    setCustomer(Object.values(changed).some(Boolean) ? changed : null);
  });

export function saveCustomer({ name, phone }: TypedCustomer): void {
  const isKnown = name !== '' || phone !== '';
  ifInCart(({ setCustomer }) =>
    setCustomer(isKnown ? { name: name || undefined, phone: phone || undefined } : null),
  );
  showToastDone({
    title: 'Customer updated',
    subtitle: isKnown ? 'Saved for this order.' : 'Customer cleared.',
  });
}

/** A toast would be gone before an allergy is read. `lacking`: see `whatHoldLacks`. */
function tellHeld(title: string, subtitle: string, lacking: string): void {
  if (lacking) void dialogs.alert(title, `${subtitle}\n\n${lacking}`);
  else showToastDone({ title, subtitle });
}

function holdBy(putAside: () => unknown): void {
  const cart = readCart();
  const lacking = whatHoldLacks(cart, billingOfCart(cart, useAuthStore.getState().user));
  if (!putAside()) return;
  tellHeld('Order held', 'Resume anytime from the on hold button in the header.', lacking);
}

export function hold(): void {
  void triggerHaptic('medium');
  holdBy(holdCart);
}

/** A table is served between two calls: a pre-order waits as a draft, with its time and address. */
export const holdPreOrder = (): void => holdBy(saveCurrentPreOrderDraft);

export function split(keys: ReadonlySet<string>): void {
  if (!splitCart(keys)) return;
  // The discount stays whole in the cart.
  const lacking = whatHoldLacks(readCart(), { discountAmount: 0 });
  tellHeld('Bill split', 'Bill 1 saved to held orders. Collect the rest from this cart.', lacking);
}

export function merge(id: string): void {
  const held = mergeHoldIntoCart(id);
  if (held) showToastDone({ title: 'Order merged', subtitle: `${held.name} added to this cart.` });
}

export async function clearAll(): Promise<void> {
  void triggerHaptic('light');
  const answers = { cancel: 'Cancel', destructive: 'Clear all' };
  if (await userConfirms('Clear all?', 'Remove every line from the cart.', answers))
    useCartStore.getState().clearLineItems();
}
