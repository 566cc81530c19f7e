import { appState } from '@/platform/appState';
import { events } from '@/platform/events';
import { push } from '@/platform/push';
import { speech } from '@/platform/speech';
import { storage } from '@/platform/storage';
import type { PushMessage, QrNotificationAction, SpeechOptions } from '@/platform/types';
import { askTwice } from '@/utils/askTwice';
import { parseJson } from '@/utils/parseJson';
import { pause } from '@/utils/pause';
import { withTimeout } from '@/utils/withTimeout';
import { claimAction } from './deliveredActions';
import { notifier } from './notifier';
import type { NotificationTap, PrintWorkerConfig, PrintWorkerOperations } from './types';

/*
 * Prints guest orders and alerts staff while the app is not in front. A push message starts the app's own script without a
 * screen, so there is no second print engine: the ticket goes through the same guards as any other and can't come twice.
 */

type PushData = PushMessage['data'];

/** What the upper parts of the app do for the worker. */
export interface PrintWorkerHooks {
  /** Whether the message tells of a guest's order. */
  isGuestOrder(data: PushData): boolean;
  /** Waits for session and stores, then prints through the guarded routine. False when no ticket came out. */
  print(data: PushData): Promise<boolean>;
  /** The sentence that announces the order; null when it is not to be spoken. */
  spokenText(data: PushData): (SpeechOptions & { text: string }) | null;
  /** Carries out a tap on a notification when no screen listens for it. */
  action(action: QrNotificationAction): Promise<void>;
}

/** The token is left out: the script that prints has its own session. */
type StoredConfig = Omit<PrintWorkerConfig, 'accessToken'>;

const CONFIG_KEY = 'tavolex-print-worker-config-v1';
/** An alert doesn't wait longer for its ticket: the printer may be off. */
const LONGEST_WAIT_FOR_TICKET_MS = 4_000;
const REPEAT_AFTER_MS = 15_000;

let hooks: PrintWorkerHooks | null = null;
let isAppInFront = false;
let config: StoredConfig | null = null;

/** Call once when the script starts, before the first message can arrive. */
export function setWorkerHooks(newHooks: PrintWorkerHooks): void {
  hooks = newHooks;
  push.setWorker({
    onMessage: ({ data }) => handleMessage(data),
    async onNotificationResponse(response) {
      const tap = notifier.readTap(response);
      if (tap) await deliver(tap);
    },
  });
  notifier.onTap((tap) => void deliver(tap));
}

async function loadConfig(): Promise<StoredConfig | null> {
  config ??= parseJson(await askTwice(() => storage.getItem(CONFIG_KEY))) as StoredConfig | null;
  return config;
}

/** `qrVoiceMuted` is also set by a timed mute, and stays set when its time is over. */
const isMuted = ({ qrVoiceMuted, muteUntil }: StoredConfig): boolean =>
  muteUntil > 0 ? muteUntil > Date.now() : qrVoiceMuted;

async function handleMessage(data: PushData): Promise<void> {
  if (!hooks?.isGuestOrder(data)) return;
  const settings = await loadConfig();
  if (!settings?.enabled || isAppInFront || appState.current() === 'active') return;

  const printing = hooks.print(data).catch((error) => {
    console.warn('A guest order was not printed in the background', error);
  });
  const isRepeat =
    data.suppressUserAlert?.toLowerCase() === 'true' || data.deliveryMode?.toLowerCase() === 'retry';
  if (!isRepeat) {
    await withTimeout(printing, LONGEST_WAIT_FOR_TICKET_MS, () => new Error('Late')).catch(() => {
      // The ticket may still be printed later.
    });
    await alertStaff(data, settings);
  }
  // The system stops the script when this function ends, so it waits for the printer.
  await printing;
}

const TITLES: Partial<Record<string, string>> = {
  ADD: 'Guest added to the order',
  CANCEL: 'Guest order: dishes cancelled',
};

async function alertStaff(data: PushData, settings: StoredConfig): Promise<void> {
  const { orderId = '', printJobId = '', kotPayload = '', tableName = '', customerName = '' } = data;
  const muted = isMuted(settings);
  await notifier
    .show({
      title: TITLES[data.kotType?.toUpperCase() ?? ''] ?? 'New guest order',
      body: [tableName, customerName].filter(Boolean).join(' - '),
      order: { orderId, printJobId, kotPayload, tableName },
      hasSound: settings.soundAlerts && !muted,
      hasVibration: settings.vibrationsEnabled && !muted,
    })
    .catch((error) => console.warn('A guest order could not be shown', error));

  const spoken = settings.qrVoiceAnnouncements && !muted ? hooks?.spokenText(data) : null;
  if (!spoken) return;
  const { text, ...options } = spoken;
  speech.speak(text, options);
  if (!settings.repeatQrVoiceOnce) return;
  await pause(REPEAT_AFTER_MS);
  // By now somebody may have opened the app, or muted it.
  if (!isAppInFront && config && !isMuted(config)) speech.speak(text, options);
}

/**
 * A tap goes to the part of the app that listens, else to the hook. If neither can take it, it is kept until somebody asks
 * for it.
 */
async function deliver({ notificationId, action }: NotificationTap): Promise<void> {
  const isHeard = events.hasListeners('TavolQrNotificationAction');
  if (!isHeard && !hooks) return;
  if (!(await claimAction(`${notificationId}:${action.action}`))) return;
  if (isHeard) events.emit('TavolQrNotificationAction', action);
  else await hooks?.action(action);
}

export const printWorker: PrintWorkerOperations = {
  async saveQrKotNativeConfig({ accessToken: _, ...settings }) {
    config = settings;
    await storage.setItem(CONFIG_KEY, JSON.stringify(settings));
    return { success: true };
  },
  async setAppForeground(isInFront) {
    isAppInFront = isInFront;
  },
  async startNotificationKotPrint({ orderId, printJobId, kotPayload, reason }) {
    const ticket = parseJson(kotPayload) as { lines?: unknown } | null;
    const hasLines = Array.isArray(ticket?.lines) && ticket.lines.length > 0;
    if (!hooks || !hasLines) return { success: false };
    return { success: await hooks.print({ orderId, printJobId, kotPayload, reason }) };
  },
  async consumePendingQrNotificationAction() {
    const tap = notifier.takeLastTap();
    if (!tap || !(await claimAction(`${tap.notificationId}:${tap.action.action}`))) return null;
    return tap.action;
  },
};
