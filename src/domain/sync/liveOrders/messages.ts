import { type OrderChatMessage, orderMessagesKey, useOrderChatStore } from '@/domain/orders/orderChatStore';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { entityId } from '@/utils/ids';
import { isRecord, textOf } from '@/utils/serverValues';
import { firstTime } from './firstTime';

const isNewMessage = firstTime();

/** A guest, or the restaurant, has written. */
export function handleOrderMessage(payload: unknown): void {
  if (!isRecord(payload) || !isRecord(payload.message)) return;
  const orderId = textOf(payload.orderId);
  const { message: text, sender, createdAt } = payload.message;
  const message: OrderChatMessage = {
    _id: entityId(payload.message),
    sender: textOf(sender),
    message: textOf(text),
    createdAt: createdAt == null ? undefined : String(createdAt),
  };
  if (!orderId || !message._id || !isNewMessage(message._id)) return;

  const queryKey = orderMessagesKey(orderId);
  // A chat that was never loaded stays so: opened with this one message, it would seem to have no others.
  getQueryClient()?.setQueryData<OrderChatMessage[]>(queryKey, (known) =>
    known?.some(({ _id }) => _id === message._id) ? known : known && [...known, message],
  );
  void getQueryClient()?.invalidateQueries({ queryKey });
  if (message.sender === 'customer') useOrderChatStore.getState().bumpCustomerUnread(orderId);
}
