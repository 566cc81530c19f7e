import { queryOptions } from '@tanstack/react-query';
import { ids } from '@/platform/ids';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { entityId } from '@/utils/ids';
import { isRecord, textOf, unwrapData } from '@/utils/serverValues';
import { orderAPI } from './api';
import { noteMessages } from './missedMessages';
import { type ChatDraft, type OrderChatMessage, orderMessagesKey, useOrderChatStore } from './orderChatStore';

export const readMessage = (message: object): OrderChatMessage => {
  const { sender, message: text, createdAt }: Record<string, unknown> = { ...message };
  return {
    _id: entityId(message),
    sender: textOf(sender),
    message: textOf(text),
    createdAt: textOf(createdAt) || undefined,
  };
};

/** The oldest first. */
export async function fetchMessages(orderId: string): Promise<OrderChatMessage[]> {
  const { data } = await orderAPI.getOrderMessages(orderId);
  const messages = unwrapData(data);
  return Array.isArray(messages) ? messages.filter(isRecord).map(readMessage) : [];
}

/** The chat with an order's guest. Events add to it while it is open. */
export const orderMessagesQuery = (orderId: string) =>
  queryOptions({
    queryKey: orderMessagesKey(orderId),
    queryFn: async () => {
      const messages = await fetchMessages(orderId);
      noteMessages(orderId, messages);
      return messages;
    },
    staleTime: 8_000,
  });

const NO_DRAFT: ChatDraft = { text: '' };

const draftOf = (orderId: string) => useOrderChatStore.getState().drafts[orderId] ?? NO_DRAFT;

/** A changed text is another message: it doesn't keep the key of the attempt that failed. */
export function typeMessage(orderId: string, text: string): void {
  const draft = draftOf(orderId);
  const isSame = text.trim() === draft.text.trim();
  useOrderChatStore.getState().setDraft(orderId, { ...draft, text, key: isSame ? draft.key : undefined });
}

/** Sends what is typed. False when it has failed: then it stays typed. */
export async function sendTypedMessage(orderId: string): Promise<boolean> {
  const { setDraft } = useOrderChatStore.getState();
  const draft = draftOf(orderId);
  const message = draft.text.trim();
  if (!orderId || !message || draft.isSending) return true;

  const key = draft.key ?? ids.uuid();
  setDraft(orderId, { text: draft.text, key, isSending: true });
  try {
    const { data } = await orderAPI.sendOrderMessage(orderId, message, key);
    showMessage(orderId, unwrapData(data));
    // What was typed while the message was sent stays in the field.
    const { text } = draftOf(orderId);
    setDraft(orderId, {
      text: text.startsWith(draft.text) ? text.slice(draft.text.length).trimStart() : text,
    });
    return true;
  } catch {
    const { text } = draftOf(orderId);
    setDraft(orderId, { text, key: text.trim() === message ? key : undefined });
    return false;
  }
}

/** Adds the sent message to the chat, unless an event has brought it already. */
function showMessage(orderId: string, sent: unknown): void {
  if (!isRecord(sent) || !entityId(sent)) return;
  const message = readMessage(sent);
  const queryKey = orderMessagesKey(orderId);
  const client = getQueryClient();
  client?.setQueryData<OrderChatMessage[]>(queryKey, (known) =>
    known?.some(({ _id }) => _id === message._id) ? known : known && [...known, message],
  );
  // A fetch that has begun before would take the message off the screen again: this starts it anew.
  void client?.invalidateQueries({ queryKey });
}
