import { useCartStore } from '@/domain/cart/cartStore';
import { useHoldOrderStore } from '@/domain/holds/holdOrderStore';
import { beginNewPreOrderSlot, replaceCartByPreOrder } from '@/domain/preorders/drafts';
import { currentTexts } from '@/i18n';
import { DOUBLE_TAP_MS } from '@/platform/secondTap';
import { navigateAppStack } from '@/screens/navigationRef';
import { pause } from '@/utils/pause';
import { ask } from './ask';

/* The ways from the list to the billing screen. What is in the cart then goes only when staff say so. */

/** Where the button was, a dish comes to lie: the second tap of a double tap would add it to the order. */
async function goToBilling(): Promise<void> {
  await pause(DOUBLE_TAP_MS);
  navigateAppStack('Main', { screen: 'Billing' });
}

export async function startNewPreOrder(): Promise<void> {
  const t = currentTexts();
  const { getItemCount, orderType, preOrderSetupComplete } = useCartStore.getState();
  const isInUse = getItemCount() > 0 || (orderType === 'pre-order' && preOrderSetupComplete);
  const answer = isInUse
    ? await ask(t.preordersReplaceTitle, t.preordersReplaceBody, [
        { text: t.cancel, style: 'cancel' },
        { text: t.preordersSaveDraft },
        { text: t.preordersReplaceAction, style: 'destructive' },
      ])
    : 1;
  if (answer === 0) return;
  if (answer === 1) beginNewPreOrderSlot();
  else replaceCartByPreOrder();
  await goToBilling();
}

export async function resumeDraft(id: string): Promise<void> {
  const t = currentTexts();
  const { getItemCount, applyHoldSnapshot } = useCartStore.getState();
  if (useHoldOrderStore.getState().activeHoldId !== id && getItemCount() > 0) {
    const buttons = [
      { text: t.cancel, style: 'cancel' },
      { text: t.preordersReplaceAction, style: 'destructive' },
    ] as const;
    if ((await ask(t.preordersReplaceTitle, t.preordersReplaceBody, buttons)) !== 1) return;
  }
  // In the cart already, perhaps with more dishes by now.
  if (useHoldOrderStore.getState().activeHoldId !== id) {
    const order = useHoldOrderStore.getState().restoreHoldOrder(id);
    if (!order) return;
    applyHoldSnapshot(order);
  }
  await goToBilling();
}

export async function deleteDraft(id: string): Promise<void> {
  const t = currentTexts();
  const answer = await ask(t.preordersDeleteDraftTitle, t.preordersDeleteDraftBody, [
    { text: t.cancel, style: 'cancel' },
    { text: t.preordersDeleteDraftAction, style: 'destructive' },
  ]);
  if (answer === 1) useHoldOrderStore.getState().removeHoldOrder(id);
}
