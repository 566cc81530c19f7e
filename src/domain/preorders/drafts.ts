import { usePosUiStore } from '@/domain/billing/posUiStore';
import { readCart, useCartStore } from '@/domain/cart/cartStore';
import { useHoldOrderStore } from '@/domain/holds/holdOrderStore';
import { dialogs } from '@/platform/dialogs';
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

/** Puts the pre-order in the cart aside, if it is one worth keeping. */
function parkPreOrder(): string | null {
  const { orderType, customer, orderNotes, orderDiscountAmount, gstEnabledOverride, ...cart } = readCart();
  const hasContent = useCartStore.getState().getItemCount() > 0 || !!customer?.name?.trim();
  if (orderType !== 'pre-order' || !cart.preOrderSetupComplete || !hasContent) return null;
  const name = buildPreOrderHoldName(customer?.name, cart.scheduledAtIso);
  return useHoldOrderStore.getState().addHoldOrder({ ...cart, orderType, customer, name });
}

/** Puts the pre-order in the cart aside and empties the cart. Null when there is nothing to keep: nothing changes then. */
export function saveCurrentPreOrderDraft(): string | null {
  const id = parkPreOrder();
  if (!id) return null;
  const { clearCart, setOrderType } = useCartStore.getState();
  clearCart();
  setOrderType('counter');
  return id;
}

/**
 * Begins a new pre-order, with its wizard. Lines of anything but a finished pre-order are thrown away: ask before, see
 * `losesLinesToNewPreOrder`.
 */
export function beginNewPreOrderSlot(): void {
  parkPreOrder();
  const { clearCart, setOrderType } = useCartStore.getState();
  clearCart();
  setOrderType('pre-order');
  usePosUiStore.getState().requestPreorderWizard();
}

/** Whether a new pre-order would throw lines away. */
export function losesLinesToNewPreOrder(): boolean {
  const { items, orderType, preOrderSetupComplete } = useCartStore.getState();
  return items.length > 0 && !(orderType === 'pre-order' && preOrderSetupComplete);
}

/** After a pre-order was placed. */
export async function promptCreateAnotherPreOrder(isPaymentPending: boolean): Promise<void> {
  const question = 'Start another pre-order for a different time?';
  const message = isPaymentPending ? `Payment is due on pickup. ${question}` : question;
  const buttons = [{ text: 'Done', style: 'cancel' }, { text: 'New pre-order' }] as const;
  if ((await dialogs.choose('Pre-order placed', message, buttons)) === 1) beginNewPreOrderSlot();
}
