import { useNotificationPreferencesStore } from '@/domain/notifications/notificationPreferencesStore';
import { showToastSuccess } from '@/domain/notifications/toastStore';
import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { playGuestQrIncomingAlert } from '@/domain/voice/guestQrAlert';
import { announceQrOrderAddOn, announceStaffKotOrder } from '@/domain/voice/orderAnnouncements';
import { entityId } from '@/utils/ids';
import { isOnBoard } from './board';
import { kitchenLines, kitchenTableNumber } from './ticketText';
import type { KitchenOrderCard } from './types';

/** Whether new orders are spoken: the kitchen's own switch, and the device's. */
export const isKitchenVoiceOn = (
  { kitchenVoiceNotification }: { kitchenVoiceNotification: boolean },
  { qrVoiceAnnouncements, voiceLanguage }: { qrVoiceAnnouncements: boolean; voiceLanguage: string },
): boolean => kitchenVoiceNotification && qrVoiceAnnouncements && voiceLanguage !== 'off';

interface Manner {
  /** Nobody is called, now or later. */
  isSilent?: boolean;
  /** The order was on the board before. */
  isAddition?: boolean;
}

export type NewTickets = ReturnType<typeof newTickets>;

/**
 * Calls the cook to the board once for all that he has to cook, whoever tells of it first: the event, or after a dead line
 * the list.
 */
export function newTickets(onCalled: (orderId: string) => void) {
  /** Dishes that he was told of, with their order. */
  const known = new Set<string>();

  /** Takes note of the dishes; true when some of them are news. */
  function isNews(card: KitchenOrderCard): boolean {
    const orderId = entityId(card);
    if (!orderId) return true;
    const fresh = [orderId, ...kitchenLines(card).map(({ key }) => `${orderId} ${key}`)].filter(
      (name) => !known.has(name),
    );
    for (const name of fresh) known.add(name);
    return fresh.length > 0;
  }

  return {
    hear(card: KitchenOrderCard, { isSilent = false, isAddition = false }: Manner): void {
      if (!isNews(card) || isSilent) return;
      onCalled(entityId(card));
      call(card, isAddition);
    },

    /** Of orders that come together only the newest is called out: more would be a babble. */
    lookAt(cards: readonly KitchenOrderCard[], { isSilent = false }: Manner): void {
      const news = cards.filter((card) => isNews(card) && isOnBoard(card));
      if (isSilent) return;
      for (const card of news) onCalled(entityId(card));
      if (news[0]) call(news[0], false);
    },
  };
}

/**
 * The till's announcements reach this device too: a guest's order was called out when it came, before anybody knew whether
 * it would be cooked. So the kitchen's calls have names of their own.
 */
function call(card: KitchenOrderCard, isAddition: boolean): void {
  const orderId = entityId(card);
  const dispatchKey = card.dispatchKey ?? '';
  const name = orderId && `kitchen:${orderId}`;
  showToastSuccess({ title: 'New kitchen order', subtitle: 'KOT received on kitchen device.' });
  void playGuestQrIncomingAlert({ dedupeKey: dispatchKey || name });
  if (!isKitchenVoiceOn(usePrinterPrefsStore.getState(), useNotificationPreferencesStore.getState())) return;
  const tableNumber = kitchenTableNumber(card);
  if (isAddition && dispatchKey) {
    void announceQrOrderAddOn({ orderId, dispatchKey, tableName: tableNumber, addOnItems: card.items });
  } else {
    void announceStaffKotOrder({ ...card, _id: name, table: { tableNumber } });
  }
}
