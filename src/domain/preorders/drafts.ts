import { usePosUiStore } from '@/domain/billing/posUiStore';
import { type Cart, readCart, useCartStore } from '@/domain/cart/cartStore';
import { useHoldOrderStore } from '@/domain/holds/holdOrderStore';
import { userConfirms } from '@/platform/userConfirms';
import { formatDate } from '@/utils/timeFormatter';

/* Pre-orders are often taken in a row, for different times: each waits as a held order while the next one is taken. */

export function buildPreOrderHoldName(
  customerName: string | null | undefined,
  scheduledAtIso: string | null | undefined,
): string {
  const base = customerName?.trim() || 'Pre-order';
  const time = new Date(scheduledAtIso ?? Number.NaN);
  if (Number.isNaN(time.getTime())) return base;
  const when = formatDate(time, 'en-IN', {
    day: 'numeric',
    month: 'short',
    hour: 'numeric',
    minute: '2-digit',
  });
  return `${base} · ${when}`;
}

/** Other orders are numbered. */
export const heldNameOf = ({ orderType, customer, scheduledAtIso }: Cart): string | undefined =>
  orderType === 'pre-order' ? buildPreOrderHoldName(customer?.name, scheduledAtIso) : undefined;

/** A pre-order whose customer and time are filled in counts without dishes too. */
export function isCartInUse(): boolean {
  const { getItemCount, orderType, preOrderSetupComplete } = useCartStore.getState();
  return getItemCount() > 0 || (orderType === 'pre-order' && preOrderSetupComplete);
}

/** Puts aside what is in the cart: any lines, and of a pre-order that is set up its customer and time also without them. */
export function parkCart(): string | null {
  const cart = readCart();
  const isBooked =
    cart.orderType === 'pre-order' && cart.preOrderSetupComplete && !!cart.customer?.name?.trim();
  if (useCartStore.getState().getItemCount() === 0 && !isBooked) return null;
  return useHoldOrderStore.getState().addHoldOrder({
    ...cart,
    // The counter's lines stay in the cart while a table is served.
    orderType: cart.orderType === 'dine-in' ? 'counter' : cart.orderType,
    name: heldNameOf(cart),
  });
}

/** Puts the pre-order in the cart aside and empties the cart. Null when there is nothing to keep: nothing changes then. */
export function saveCurrentPreOrderDraft(): string | null {
  const { orderType, preOrderSetupComplete, clearCart, setOrderType } = useCartStore.getState();
  const id = orderType === 'pre-order' && preOrderSetupComplete ? parkCart() : null;
  if (!id) return null;
  clearCart();
  setOrderType('counter');
  return id;
}

/** Begins a new pre-order, with its wizard. What is in the cart waits as a held order, whatever its type. */
export function beginNewPreOrderSlot(): void {
  parkCart();
  replaceCartByPreOrder();
}

/** The same, but what is in the cart is dropped. */
export function replaceCartByPreOrder(): void {
  const { clearCart, setOrderType } = useCartStore.getState();
  clearCart();
  setOrderType('pre-order');
  usePosUiStore.getState().requestPreorderWizard();
}

/** After a pre-order was placed. */
export async function promptCreateAnotherPreOrder(isPaymentPending: boolean): Promise<void> {
  const question = 'Start another pre-order for a different time?';
  const message = isPaymentPending ? `Payment is due on pickup. ${question}` : question;
  const answers = { cancel: 'Done', confirm: 'New pre-order' };
  if (await userConfirms('Pre-order placed', message, answers)) beginNewPreOrderSlot();
}
