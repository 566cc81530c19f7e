import type { OrderBilling } from '@/domain/billing/orderBilling';
import { type Cart, newIdEnd, readCart, typedNotesOf, useCartStore } from '@/domain/cart/cartStore';
import { useHoldOrderStore } from '@/domain/holds/holdOrderStore';
import type { HoldOrder } from '@/domain/holds/types';
import { dineInLineKey, mergeDineInCartLines } from '@/domain/orders/rules/cartLines';
import { withNotesOf } from '@/domain/orders/rules/notes';
import { parkCart } from '@/domain/preorders/drafts';
import { shareTicket } from '@/domain/printing/printedTickets';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { formatRupees } from '@/utils/money';

/* Lines on their way between the cart and the held orders. Each way is one step: they are never in both, nor in neither. */

/**
 * What a held order doesn't keep, in words for staff; '' for nothing. An allergy in its note must not be forgotten when it is
 * resumed.
 */
export function whatHoldLacks(
  { orderNotes, orderType, gstEnabledOverride }: Cart,
  { discountAmount }: Pick<OrderBilling, 'discountAmount'>,
): string {
  const lacking = [
    // A pre-order keeps it.
    ...(orderNotes && orderType !== 'pre-order' ? [`“${orderNotes}”`] : []),
    ...(discountAmount > 0 ? [`−${formatRupees(discountAmount)}`] : []),
    // As the button on the sheet calls it.
    ...(gstEnabledOverride === false ? ['GST OFF'] : []),
  ];
  return lacking.length > 0 ? formatMsg(currentTexts().saleHeldWithout, { what: lacking.join('\n') }) : '';
}

/** Puts the cart aside and empties it. False when there is nothing to keep. */
export function holdCart(): boolean {
  if (!parkCart()) return false;
  useCartStore.getState().clearCart();
  return true;
}

/** Puts the lines with these keys (`dineInLineKey`) aside as the first bill. False when either bill would be empty. */
export function splitCart(keys: ReadonlySet<string>): boolean {
  const cart = readCart();
  const isFirst = (line: (typeof cart.items)[number]) => keys.has(dineInLineKey(line));
  const first = cart.items.filter(isFirst);
  const second = cart.items.filter((line) => !isFirst(line));
  if (first.length === 0 || second.length === 0) return false;
  // A kitchen ticket that was printed from the cart has the dishes of both bills.
  const idEnd = cart.idEnd && newIdEnd();
  if (cart.idEnd && idEnd) void shareTicket(cart.idEnd, [cart.idEnd, idEnd]);
  useHoldOrderStore.getState().addHoldOrder({ ...cart, items: first, idEnd, name: 'Split bill 1' });
  useCartStore.getState().restoreItems(second);
  return true;
}

/** The held orders whose lines can join the cart: not the one that is in it. */
export function holdsToMerge(): HoldOrder[] {
  const { getActiveHolds, activeHoldId } = useHoldOrderStore.getState();
  return getActiveHolds().filter(({ id, items }) => id !== activeHoldId && items?.length > 0);
}

/** Adds the lines of a held order to the cart and ends it. Null when it has ended meanwhile. */
export function mergeHoldIntoCart(id: string): HoldOrder | null {
  const hold = holdsToMerge().find((one) => one.id === id);
  if (!hold) return null;
  const { items, restoreItems, idEnd, orderNotes, setOrderNotes } = useCartStore.getState();
  restoreItems(mergeDineInCartLines(items, hold.items));
  setOrderNotes(withNotesOf(orderNotes, typedNotesOf(hold)));
  if (hold.idEnd && idEnd) void shareTicket(hold.idEnd, [idEnd]);
  else if (hold.idEnd) useCartStore.setState({ idEnd: hold.idEnd });
  useHoldOrderStore.getState().removeHoldOrder(id);
  return hold;
}
