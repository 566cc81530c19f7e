import * as Notifications from 'expo-notifications';
import { parseJson } from '@/utils/parseJson';
import { isRecord } from '@/utils/serverValues';
import type { GuestOrderNotifier, NotificationTap } from './types';

const CATEGORY = 'guest_qr_order';
const PRINT_NOW = 'print_now';
const CHIME = 'new_order.wav';
const VIBRATION_MS = [0, 400, 200, 400];

/** Sound and vibration belong to a channel and can't change once it exists, so each combination has its own. */
async function prepareChannel(hasSound: boolean, hasVibration: boolean): Promise<string> {
  const features = [hasSound && 'sound', hasVibration && 'vibration'].filter(Boolean);
  const id = `guest-orders-${features.join('-') || 'silent'}`;
  await Notifications.setNotificationChannelAsync(id, {
    name: `Guest orders (${features.join(' and ') || 'silent'})`,
    importance: Notifications.AndroidImportance.HIGH,
    sound: hasSound ? CHIME : null,
    enableVibrate: hasVibration,
    vibrationPattern: hasVibration ? VIBRATION_MS : null,
  });
  return id;
}

/** The background task gets the data as text, under a name that makes the library's listeners print a warning. */
function dataOf(content: Notifications.NotificationContent): Record<string, unknown> {
  const { data } = content;
  const parsed = data ?? parseJson((content as { dataString?: string }).dataString);
  return isRecord(parsed) ? parsed : {};
}

function readTap(response: unknown): NotificationTap | null {
  const { notification, actionIdentifier } = response as Notifications.NotificationResponse;
  const data = dataOf(notification.request.content);
  if (data.category !== CATEGORY) return null;
  const text = (name: string) => String(data[name] ?? '');
  return {
    notificationId: notification.request.identifier,
    action: {
      action: actionIdentifier === PRINT_NOW ? 'print_now' : 'view_order',
      orderId: text('orderId'),
      printJobId: text('printJobId'),
      kotPayload: text('kotPayload'),
      tableName: text('tableName'),
    },
  };
}

export const notifier: GuestOrderNotifier = {
  async show({ title, body, order, hasSound, hasVibration }) {
    const channelId = await prepareChannel(hasSound, hasVibration);
    await Notifications.setNotificationCategoryAsync(CATEGORY, [
      // Opening the closed app from a button would start its script a second time.
      { identifier: PRINT_NOW, buttonTitle: 'Print KOT now', options: { opensAppToForeground: false } },
    ]);
    // An order that waits for staff has no ticket yet.
    const buttons = order.orderId || order.printJobId ? { categoryIdentifier: CATEGORY } : {};
    await Notifications.scheduleNotificationAsync({
      content: { title, body, ...buttons, data: { ...order, category: CATEGORY } },
      trigger: { channelId },
    });
  },
  onTap(listener) {
    Notifications.addNotificationResponseReceivedListener((response) => {
      const tap = readTap(response);
      if (tap) listener(tap);
    });
  },
  readTap,
  takeLastTap() {
    const response = Notifications.getLastNotificationResponse();
    const tap = response && readTap(response);
    if (tap) Notifications.clearLastNotificationResponse();
    return tap;
  },
};
