import { useNotificationPreferencesStore } from '@/domain/notifications/notificationPreferencesStore';
import {
  addOnItemsFromFcmData,
  isCancelTicket,
  parseQrKotPayload,
  type QrOrderPushData,
} from '@/domain/notifications/qrOrderWakeup';
import type { SpeechOptions } from '@/platform/types';
import { useAuthStore } from '@/server/session/authStore';
import { cookStation } from '@/server/session/cookStation';
import { isKitchenStaffUser } from '@/server/session/roles';
import type { AuthUser } from '@/server/session/user';
import { isRecord } from '@/utils/serverValues';
import { buildKotVoiceMessageFromFcm, itemLinesFromPayload, summarizeItemsForVoice } from './kotVoiceMessage';
import { announced } from './orderAnnouncements';
import { spokenLanguage, voiceOf } from './speaking';

/** What no other station cooks comes to the kitchen, so there each dish may be meant. */
function mayBeCookedBy(cook: AuthUser | null, line: unknown): boolean {
  const station = cookStation(cook);
  return station === 'kitchen' || (isRecord(line) && line.kitchenStation === station);
}

/**
 * What the background worker says about a push message; null when nothing is to be said or it has been announced. The
 * worker knows itself when the device is muted.
 */
export function spokenTextOfPush(data: QrOrderPushData): (SpeechOptions & { text: string }) | null {
  const language = spokenLanguage();
  if (!language || isCancelTicket(data)) return null;
  // A cook can do nothing yet about an order that waits to be accepted.
  const { user } = useAuthStore.getState();
  if (isKitchenStaffUser(user) && !parseQrKotPayload(data)) return null;
  const lines = addOnItemsFromFcmData(data);
  const ownLines = isKitchenStaffUser(user) ? lines?.filter((line) => mayBeCookedBy(user, line)) : lines;
  if (lines && ownLines?.length === 0) return null;

  const isAddOn = data.kotType?.toUpperCase() === 'ADD';
  const key = ((!isAddOn && data.orderId) || data.dispatchKey || '').trim();
  if (key && announced.isClaimed(key)) return null;
  // Else it would be announced once more when the app comes to the front.
  if (key) void announced.claim(key);

  const { announceCustomerName, announceItemNames, voiceVolume } = useNotificationPreferencesStore.getState();
  const items = itemLinesFromPayload(ownLines);
  const text = buildKotVoiceMessageFromFcm(
    {
      itemSummary: summarizeItemsForVoice(items, language),
      announceCustomer: announceCustomerName,
      announceItems: announceItemNames,
      ...data,
    },
    language,
  );
  return { text, ...voiceOf(language, voiceVolume) };
}
