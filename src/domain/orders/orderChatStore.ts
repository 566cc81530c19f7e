import { create } from 'zustand';
import { forgetAfter } from '@/server/session/lifetimes';

export interface OrderChatMessage {
  _id: string;
  /** "customer" for the guest; "owner" or "staff" for the restaurant. */
  sender: string;
  message: string;
  createdAt?: string;
}

/** What staff have typed and not yet sent. */
export interface ChatDraft {
  text: string;
  /**
   * The key of an attempt that failed. The server may have the message all the same: sent again under this key, it counts
   * once.
   */
  key?: string;
  isSending?: boolean;
}

/** Where the cache keeps the messages of an order, the oldest first. */
export const orderMessagesKey = (orderId: string) => ['orderMessages', orderId] as const;

interface OrderChats {
  /** The order whose chat is open. */
  focusedOrderChatId: string | null;
  /** By order: how many messages came from the guest since its chat was last open. */
  unreadFromCustomer: Readonly<Record<string, number>>;
  /** By order. They stay when the chat is closed: somebody may look something up before he answers. */
  drafts: Readonly<Record<string, ChatDraft>>;
  setFocusedOrderChatId(orderId: string | null): void;
  /** Counts nothing for the chat that is open. */
  bumpCustomerUnread(orderId: string): void;
  clearCustomerUnread(orderId: string): void;
  setDraft(orderId: string, draft: ChatDraft): void;
  resetAll(): void;
}

const NO_CHATS = { focusedOrderChatId: null, unreadFromCustomer: {}, drafts: {} };

export const useOrderChatStore = create<OrderChats>()((set) => ({
  ...NO_CHATS,
  setFocusedOrderChatId: (focusedOrderChatId) => set({ focusedOrderChatId }),
  bumpCustomerUnread: (orderId) =>
    set((state) => {
      if (!orderId || orderId === state.focusedOrderChatId) return state;
      const count = (state.unreadFromCustomer[orderId] ?? 0) + 1;
      return { unreadFromCustomer: { ...state.unreadFromCustomer, [orderId]: count } };
    }),
  clearCustomerUnread: (orderId) =>
    set((state) => {
      if (!(orderId in state.unreadFromCustomer)) return state;
      const { [orderId]: _, ...others } = state.unreadFromCustomer;
      return { unreadFromCustomer: others };
    }),
  setDraft: (orderId, draft) => set(({ drafts }) => ({ drafts: { ...drafts, [orderId]: draft } })),
  resetAll: () => set(NO_CHATS),
}));

forgetAfter('session', useOrderChatStore.getState().resetAll);
