import { useCartStore } from '@/domain/cart/cartStore';
import { useHoldOrderStore } from '@/domain/holds/holdOrderStore';
import { beginNewPreOrderSlot, isCartInUse, replaceCartByPreOrder } from '@/domain/preorders/drafts';
import { currentTexts } from '@/i18n';
import { navigateAppStack } from '@/screens/navigationRef';
import { ask } from '@/screens/orders/steps/ask';

/* Opens the billing screen with a new or stored pre-order, but asks staff before another order leaves the cart. */

const goToBilling = () => navigateAppStack('Main', { screen: 'Billing' });

export async function startNewPreOrder(): Promise<void> {
  const t = currentTexts();
  const answer = isCartInUse()
    ? await ask(t.preordersReplaceTitle, t.preordersReplaceBody, [
        { text: t.cancel, style: 'cancel' },
        { text: t.preordersSaveDraft },
        { text: t.preordersReplaceAction, style: 'destructive' },
      ])
    : 1;
  if (answer === 0) return;
  if (answer === 1) beginNewPreOrderSlot();
  else replaceCartByPreOrder();
  goToBilling();
}

export async function resumeDraft(id: string): Promise<void> {
  const t = currentTexts();
  const { activeHoldId, restoreHoldOrder } = useHoldOrderStore.getState();
  // If this draft is in the cart already, keep the cart: it may hold more dishes by now.
  if (activeHoldId !== id) {
    const mayReplace =
      !isCartInUse() ||
      (await ask(t.preordersReplaceTitle, t.preordersReplaceBody, [
        { text: t.cancel, style: 'cancel' },
        { text: t.preordersReplaceAction, style: 'destructive' },
      ])) === 1;
    if (!mayReplace) return;
    const order = restoreHoldOrder(id);
    if (!order) return;
    useCartStore.getState().applyHoldSnapshot(order);
  }
  goToBilling();
}

export async function deleteDraft(id: string): Promise<void> {
  const t = currentTexts();
  const answer = await ask(t.preordersDeleteDraftTitle, t.preordersDeleteDraftBody, [
    { text: t.cancel, style: 'cancel' },
    { text: t.preordersDeleteDraftAction, style: 'destructive' },
  ]);
  if (answer === 1) useHoldOrderStore.getState().removeHoldOrder(id);
}
