import { useNotificationPreferencesStore } from '@/domain/notifications/notificationPreferencesStore';
import { showToastSuccess } from '@/domain/notifications/toastStore';
import type { PosOrderItem } from '@/domain/orders/types';
import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { playGuestQrIncomingAlert } from '@/domain/voice/guestQrAlert';
import { announceKotOrderVoice, announceQrOrderAddOn } from '@/domain/voice/orderAnnouncements';
import { entityId } from '@/utils/ids';
import { isOnBoard } from './board';
import { kitchenTableNumber, lineKey, quantityOf } from './ticketText';
import type { KitchenOrderCard } from './types';

/** Whether new orders are spoken: the kitchen's own switch, and the device's. */
export const isKitchenVoiceOn = (
  { kitchenVoiceNotification }: { kitchenVoiceNotification: boolean },
  { qrVoiceAnnouncements, voiceLanguage }: { qrVoiceAnnouncements: boolean; voiceLanguage: string },
): boolean => kitchenVoiceNotification && qrVoiceAnnouncements && voiceLanguage !== 'off';

/** What a cook doesn't know yet: a whole order, or the dishes that were added to one. */
interface News {
  card: KitchenOrderCard;
  /** Names the news, the same whether an event or a list brings it; '' for an order that has no id. */
  name: string;
  isAddition: boolean;
}

export type NewTickets = ReturnType<typeof newTickets>;

/**
 * Calls the cook to the board, once for everything that he has to cook, whether an event tells of it or, after a break of
 * the line, the list. `isSilent`: he isn't called, now or later.
 */
export function newTickets(onCalled: (orderId: string) => void) {
  /** By order: the dishes of which the cook was told, and how many of each. */
  const known = new Map<string, ReadonlyMap<string, number>>();

  /**
   * `isWhole`: the card has the whole order. An event has only what was added: its number of a known dish can't be compared.
   */
  function newsOf(card: KitchenOrderCard, isWhole: boolean): News | null {
    const orderId = entityId(card);
    const { items = [] } = card;
    const before = known.get(orderId);
    const knownOf = (line: PosOrderItem, place: number) => before?.get(lineKey(line, place)) ?? 0;
    const added = items.flatMap((line, place) => {
      const count = knownOf(line, place);
      const more = quantityOf(line) - count;
      const isAdded = count === 0 || (isWhole && more > 0);
      return isAdded ? [{ line: { ...line, quantity: more }, key: lineKey(line, place), count }] : [];
    });
    if (orderId) {
      const now = added.map(({ line, key, count }) => [key, count + line.quantity] as const);
      known.set(orderId, new Map([...(before ?? []), ...now]));
    }
    if (!before) return { card, name: orderId, isAddition: false };
    const [first] = added;
    // An event may bring an order without its dishes: they come with the list, and are no addition.
    if (!first || before.size === 0) return null;
    const name = [orderId, first.key, first.count > 0 && `×${first.count + first.line.quantity}`];
    return {
      card: { ...card, items: added.map(({ line }) => line) },
      name: name.filter(Boolean).join(' '),
      isAddition: true,
    };
  }

  return {
    hear(card: KitchenOrderCard, { isSilent = false } = {}): void {
      const news = newsOf(card, false);
      if (!news || isSilent) return;
      onCalled(entityId(card));
      callOut(news, card.dispatchKey);
    },

    /**
     * Of orders that come together only the newest is announced: more would be a babble. `seenMs`: when the last list was
     * asked for.
     */
    lookAt(cards: readonly KitchenOrderCard[], { isSilent = false, seenMs = 0 } = {}): void {
      const news = cards
        .flatMap((card) => newsOf(card, true) ?? [])
        .filter(({ card, isAddition }) => isOnBoard(card) && (isAddition || !isLate(card, seenMs)));
      if (isSilent) return;
      for (const { card } of [...news].reverse()) onCalled(entityId(card));
      // Without the list's ticket: it may be an older one of the order, which was announced already.
      if (news[0]) callOut(news[0]);
    },
  };
}

const LATE_MS = 30 * 60_000;

/**
 * Whether staff sent the order long before the last list, which didn't have it. Their device had no line then, and the order
 * was cooked from its printed ticket.
 */
const isLate = ({ createdBy, createdAt }: KitchenOrderCard, seenMs: number): boolean =>
  Boolean(createdBy) && Date.parse(createdAt ?? '') < seenMs - LATE_MS;

/** Announces each ticket once, and news without a ticket once by its name. */
function callOut({ card, name, isAddition }: News, dispatchKey?: string | null): void {
  const key = dispatchKey || (name && `kitchen:${name}`);
  showToastSuccess({ title: 'New kitchen order', subtitle: 'KOT received on kitchen device.' });
  void playGuestQrIncomingAlert({ dedupeKey: key });
  if (!isKitchenVoiceOn(usePrinterPrefsStore.getState(), useNotificationPreferencesStore.getState())) return;
  const tableNumber = kitchenTableNumber(card);
  if (isAddition) {
    void announceQrOrderAddOn({ dispatchKey: key, tableName: tableNumber, addOnItems: card.items });
  } else {
    // The order's own id may have been called out while it waited to be accepted, with the app in the background.
    void announceKotOrderVoice({ ...card, _id: name && `kitchen:${name}`, table: { tableNumber } });
  }
}
