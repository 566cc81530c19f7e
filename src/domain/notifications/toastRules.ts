import { englishOf } from '@/i18n/englishOf';
import type { NotificationCategory, NotificationPriority } from './notificationPreferencesStore';

/*
 * What a toast's words tell of its weight. Each rule looks at title and subtitle together, in English and lower case; a
 * phrase also matches inside a longer word ("bill" in "billing").
 */

const routine =
  /configured|configuration|setup|registered|registration|ready|synced|sync success|refresh success|loaded|updated|saved|reconnected|background.*active|notification.*active/;

const printerWarning =
  /printer offline|printer not connected|no kitchen printer|bluetooth.*disconnect|print failed|printer may be disconnected|out of range/;

const paymentFailure = /payment fail|भुगतान.*fail/;

export const toastText = (title: string, subtitle: string) =>
  `${englishOf(title)} ${englishOf(subtitle)}`.toLowerCase();

/** News of success that nobody needs to be interrupted for. */
export const isRoutineUiNoise = (text: string) => routine.test(text);

export const isPrinterWarning = (text: string) => printerWarning.test(text);

/** News that must not come with a green check mark, whoever sends them. */
export const isBadNews = (text: string) => printerWarning.test(text) || paymentFailure.test(text);

/** The first rule that matches decides. */
const rules: readonly [RegExp, NotificationPriority, NotificationCategory][] = [
  [routine, 'low', 'staff_events'],
  [/sent to kitchen|send to kitchen|kot sent|kitchen.*sent/, 'high', 'kot_events'],
  [/qr|new order|table .*order/, 'critical', 'qr_orders'],
  [paymentFailure, 'critical', 'payment_events'],
  [printerWarning, 'medium', 'kot_events'],
  [/waiter call|help requested|new dine.?in/, 'high', 'staff_events'],
  [/payment|paid|bill/, 'medium', 'billing_events'],
  [/kot|kitchen|print/, 'medium', 'kot_events'],
  [/inventory|stock|purchase|vendor/, 'low', 'inventory_events'],
];

export function classifyToast(text: string): {
  priority: NotificationPriority;
  category: NotificationCategory;
} {
  const [, priority, category] = rules.find(([words]) => words.test(text)) ?? [null, 'low', 'staff_events'];
  return { priority, category } as const;
}
