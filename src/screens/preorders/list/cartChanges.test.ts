import { useCartStore } from '@/domain/cart/cartStore';
import { useHoldOrderStore } from '@/domain/holds/holdOrderStore';
import { saveCurrentPreOrderDraft } from '@/domain/preorders/drafts';
import { dialogs } from '@/platform/dialogs';
import { resumeDraft } from './cartChanges';

const cart = () => useCartStore.getState();

function book(name: string): void {
  cart().setOrderType('pre-order');
  cart().setCustomer({ name });
  cart().setPreOrderSetupComplete(true);
}

test('a pre-order without dishes is not replaced by a draft before staff agree', async () => {
  book('Asha');
  const draft = saveCurrentPreOrderDraft()!;
  book('Kabir');
  const choose = jest.spyOn(dialogs, 'choose').mockResolvedValue(0);
  await resumeDraft(draft);
  expect(cart().customer?.name).toBe('Kabir');

  choose.mockResolvedValue(1);
  await resumeDraft(draft);
  expect(cart().customer?.name).toBe('Asha');
  // It is in the cart now: nothing is asked, and nothing replaced.
  cart().setCustomer({ name: 'Asha Rao' });
  await resumeDraft(draft);
  expect([cart().customer?.name, choose.mock.calls.length]).toEqual(['Asha Rao', 2]);
  expect(useHoldOrderStore.getState().holdOrders).toHaveLength(1);
});
