import { noteMessages, readMissedMessages } from '@/domain/orders/missedMessages';
import { fetchMessages, readMessage } from '@/domain/orders/orderChat';
import { type OrderChatMessage, orderMessagesKey, useOrderChatStore } from '@/domain/orders/orderChatStore';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { isRecord, textOf } from '@/utils/serverValues';
import { firstTime } from './firstTime';

const isNewMessage = firstTime();

/** A guest, or the restaurant, has written. */
export function handleOrderMessage(payload: unknown): void {
  if (!isRecord(payload) || !isRecord(payload.message)) return;
  const orderId = textOf(payload.orderId);
  const message = readMessage(payload.message);
  if (orderId && message._id) takeIn(orderId, message);
}

function takeIn(orderId: string, message: OrderChatMessage): void {
  if (!isNewMessage(message._id)) return;
  noteMessages(orderId, [message]);
  const queryKey = orderMessagesKey(orderId);
  // A chat that was never loaded stays so: opened with this one message, it would seem to have no others.
  getQueryClient()?.setQueryData<OrderChatMessage[]>(queryKey, (known) =>
    known?.some(({ _id }) => _id === message._id) ? known : known && [...known, message],
  );
  void getQueryClient()?.invalidateQueries({ queryKey });
  if (message.sender === 'customer') useOrderChatStore.getState().bumpCustomerUnread(orderId);
}

/** To be called when the line is back. */
export const catchUpWithMessages = () => readMissedMessages(fetchMessages, takeIn);
