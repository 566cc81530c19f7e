import {
  canPlayVoiceAnnouncement,
  useNotificationPreferencesStore,
} from '@/domain/notifications/notificationPreferencesStore';
import { isCustomerQrPendingAccept } from '@/domain/orders/rules/acceptance';
import { isOnlineCustomerChannelOrder } from '@/domain/orders/rules/channels';
import type { PosOrder } from '@/domain/orders/types';
import { appState } from '@/platform/appState';
import { forgetAfter } from '@/server/session/lifetimes';
import { entityId } from '@/utils/ids';
import { isRecord } from '@/utils/serverValues';
import { dailyOnce } from './dailyOnce';
import {
  buildKotVoiceMessage,
  customerNameFromOrder,
  itemLinesFromOrder,
  itemLinesFromPayload,
  type KotVoiceMessageInput,
  resolveKotVoiceKind,
  type SpokenLanguage,
  tableNumberFromOrder,
} from './kotVoiceMessage';
import { playKotVoiceChimeThen, speak, spokenLanguage } from './speaking';

const REPEAT_AFTER_MS = 15_000;

export interface Announcement {
  text: string;
  language: SpokenLanguage;
  /** 0 to 1. */
  volume: number;
}

export interface QrAddOn {
  orderId?: string;
  dispatchKey?: string;
  tableName?: string;
  version?: number | string;
  addOnItems?: unknown;
}

/** Orders and additions, by the keys under which they are announced once. */
export const announced = dailyOnce('tavolex-kot-voice-announced-v2');

let lastAnnouncement: Announcement | null = null;
let repeatTimer: ReturnType<typeof setTimeout> | undefined;

const preferences = () => useNotificationPreferencesStore.getState();

/** What doesn't reach anybody now may be announced when it comes again. */
const isHeardNow = () => canPlayVoiceAnnouncement() && appState.current() === 'active';

/** Puts it as the listener wants it; null when he wants no words. */
function compose(order: Omit<KotVoiceMessageInput, 'lang'>): Announcement | null {
  const language = spokenLanguage();
  const { announceCustomerName, announceItemNames, voiceVolume } = preferences();
  if (!language) return null;
  const text = buildKotVoiceMessage({
    ...order,
    lang: language,
    announceCustomer: announceCustomerName,
    announceItems: announceItemNames,
  });
  return { text, language, volume: voiceVolume };
}

async function chimeAndSpeak({ text, language, volume }: Announcement): Promise<void> {
  await playKotVoiceChimeThen();
  speak(text, language, volume);
}

async function announceOnce(key: string, announcement: Announcement | null): Promise<void> {
  if (!key || !announcement || !(await announced.claim(key))) return;
  lastAnnouncement = announcement;
  await chimeAndSpeak(announcement);
  if (preferences().repeatQrAnnouncementOnce) repeatLater(announcement);
}

function repeatLater(announcement: Announcement): void {
  clearTimeout(repeatTimer);
  repeatTimer = setTimeout(() => {
    if (canPlayVoiceAnnouncement()) void chimeAndSpeak(announcement);
  }, REPEAT_AFTER_MS);
}

/** Announces a new order, once for each order. */
export async function announceKotOrderVoice(order: PosOrder): Promise<void> {
  if (!isRecord(order) || !isHeardNow()) return;
  const announcement = compose({
    kind: resolveKotVoiceKind(order),
    tableNumber: tableNumberFromOrder(order),
    customerName: customerNameFromOrder(order),
    items: itemLinesFromOrder(order),
  });
  await announceOnce(entityId(order).trim(), announcement);
}

export const announceNewQrOrder = announceKotOrderVoice;

/** Announces only what staff have ordered; guests' orders are announced when they arrive. */
export async function announceStaffKotOrder(order: PosOrder): Promise<void> {
  if (!isRecord(order) || order.customerTableQrOrder) return;
  if (isCustomerQrPendingAccept(order) || isOnlineCustomerChannelOrder(order)) return;
  await announceKotOrderVoice(order);
}

/** Announces what a guest has added to an order, once for each addition. */
export async function announceQrOrderAddOn(addOn: QrAddOn): Promise<void> {
  if (!isHeardNow()) return;
  const { dispatchKey, orderId, version = '', tableName, addOnItems } = addOn;
  const id = orderId?.trim();
  const key = dispatchKey?.trim() || (id ? `add:${id}:${version}` : '');
  const items = itemLinesFromPayload(addOnItems);
  await announceOnce(key, compose({ kind: 'qr_addon', tableNumber: tableName, items }));
}

/** Announces that a guest wants to cancel or change an order, once for each wish. */
export async function announceGuestRequest(
  key: string,
  order: PosOrder,
  kind: 'cancel_request' | 'change_request',
): Promise<void> {
  if (!isHeardNow()) return;
  const tableNumber = tableNumberFromOrder(order);
  await announceOnce(key, compose({ kind, tableNumber, customerName: customerNameFromOrder(order) }));
}

forgetAfter('restaurant', () => {
  clearTimeout(repeatTimer);
  lastAnnouncement = null;
});

export const hasLastQrAnnouncement = (): boolean => lastAnnouncement !== null;

/** Says the last announcement again, muted or not: somebody asked for it. False when there is nothing to say. */
export function repeatLastQrAnnouncement(): boolean {
  if (!lastAnnouncement || !spokenLanguage()) return false;
  void chimeAndSpeak(lastAnnouncement);
  return true;
}

/** Lets the user hear at once how announcements sound. */
export function speakTestAnnouncement(): void {
  const sample = compose({
    kind: 'qr_new',
    tableNumber: '12',
    customerName: 'रवि',
    items: [
      { name: 'पनीर बटर मसाला', qty: 1 },
      { name: 'बटर नान', qty: 2 },
    ],
  });
  if (!sample) return;
  lastAnnouncement = sample;
  speak(sample.text, sample.language, sample.volume);
}
