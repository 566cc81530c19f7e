import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { fieldsLike, keptFields } from '@/platform/deviceStorage';
import { formatDeviceTime, parseTimestamp } from '@/utils/timeFormatter';

export type NotificationCategory =
  | 'qr_orders'
  | 'kot_events'
  | 'billing_events'
  | 'payment_events'
  | 'inventory_events'
  | 'staff_events'
  | 'marketing';
export type NotificationPriority = 'low' | 'medium' | 'high' | 'critical';
/** Which toasts may pop up: "full" from medium priority on, "important" from high on, "silent" critical ones only. */
export type NotificationMode = 'full' | 'important' | 'silent';
export type VoiceLanguage = 'hi' | 'en' | 'off';

interface Preferences {
  /** "silent" also mutes chime, voice and vibration. */
  mode: NotificationMode;
  categories: Record<NotificationCategory, boolean>;
  voiceLanguage: VoiceLanguage;
  /** Chime, voice and vibration are muted until the user turns them on again. */
  qrVoiceMuted: boolean;
  soundAlerts: boolean;
  vibrations: boolean;
  qrVoiceAnnouncements: boolean;
  announceCustomerName: boolean;
  announceItemNames: boolean;
  repeatQrAnnouncementOnce: boolean;
  showLastQrVoiceButton: boolean;
  /** 0 to 1. */
  voiceVolume: number;
  /** End of a timed mute, in milliseconds since the epoch. */
  muteUntil: number | null;
  /** What a cook has replaced for herself: it comes back when she signs out. */
  replaced: Partial<Preferences> | null;
}

interface Actions {
  setMode(mode: NotificationMode): void;
  /** A critical category stays on whatever is asked. */
  setCategoryEnabled(category: NotificationCategory, enabled: boolean): void;
  setVoiceLanguage(language: VoiceLanguage): void;
  setQrVoiceMuted(value: boolean): void;
  setSoundAlerts(value: boolean): void;
  setVibrations(value: boolean): void;
  setQrVoiceAnnouncements(value: boolean): void;
  setAnnounceCustomerName(value: boolean): void;
  setAnnounceItemNames(value: boolean): void;
  setRepeatQrAnnouncementOnce(value: boolean): void;
  setShowLastQrVoiceButton(value: boolean): void;
  setVoiceVolume(value: number | string): void;
  /** False, without muting, when no calendar reaches so far. */
  muteForMinutes(minutes: number | string): boolean;
  muteUntilManual(): void;
  unmuteAll(): void;
  /**
   * For a cook, who has no other switch: turning the voice on also ends a silence that somebody else has left on the device.
   * `language`: the app's, for a device that speaks none.
   */
  setOwnVoice(isOn: boolean, language: Exclude<VoiceLanguage, 'off'>): void;
  endOwnVoice(): void;
  /** True when a timed mute had run out and was cleared. */
  clearExpiredTimedMute(): boolean;
  canPopup(priority: string, category: string): boolean;
}

const defaults: Preferences = {
  mode: 'important',
  categories: {
    qr_orders: true,
    kot_events: true,
    billing_events: true,
    payment_events: true,
    inventory_events: true,
    staff_events: true,
    marketing: false,
  },
  voiceLanguage: 'hi',
  qrVoiceMuted: false,
  soundAlerts: true,
  vibrations: true,
  qrVoiceAnnouncements: true,
  announceCustomerName: true,
  announceItemNames: true,
  repeatQrAnnouncementOnce: false,
  showLastQrVoiceButton: true,
  voiceVolume: 1,
  muteUntil: null,
  replaced: null,
};

const alwaysOn: readonly string[] = ['qr_orders', 'payment_events', 'billing_events'];

export const isCriticalCategory = (category: string) => alwaysOn.includes(category);

/** A time beyond all calendars ends nothing, and no screen can show it. */
const readMuteUntil = (stored: unknown) =>
  typeof stored === 'number' && parseTimestamp(stored) ? stored : null;

function clampVolume(value: number): number {
  return Number.isFinite(value) ? Math.min(1, Math.max(0, value)) : 1;
}

export const useNotificationPreferencesStore = create<Preferences & Actions>()(
  persist(
    (set, get) => ({
      ...defaults,

      setMode: (mode) => set({ mode }),
      setCategoryEnabled: (category, enabled) =>
        set(({ categories }) => ({
          categories: { ...categories, [category]: isCriticalCategory(category) || Boolean(enabled) },
        })),
      setVoiceLanguage: (voiceLanguage) => set({ voiceLanguage }),
      setQrVoiceMuted: (value) => set({ qrVoiceMuted: Boolean(value) }),
      setSoundAlerts: (value) => set({ soundAlerts: Boolean(value) }),
      setVibrations: (value) => set({ vibrations: Boolean(value) }),
      setQrVoiceAnnouncements: (value) => set({ qrVoiceAnnouncements: Boolean(value) }),
      setAnnounceCustomerName: (value) => set({ announceCustomerName: Boolean(value) }),
      setAnnounceItemNames: (value) => set({ announceItemNames: Boolean(value) }),
      setRepeatQrAnnouncementOnce: (value) => set({ repeatQrAnnouncementOnce: Boolean(value) }),
      setShowLastQrVoiceButton: (value) => set({ showLastQrVoiceButton: Boolean(value) }),
      setVoiceVolume: (value) => set({ voiceVolume: clampVolume(Number(value)) }),

      muteForMinutes: (minutes) => {
        const wholeMinutes = Math.max(1, Math.round(Number(minutes) || 0));
        const muteUntil = Date.now() + wholeMinutes * 60_000;
        if (!parseTimestamp(muteUntil)) return false;
        set({ muteUntil });
        return true;
      },
      muteUntilManual: () => set({ qrVoiceMuted: true, muteUntil: null }),
      unmuteAll: () => set({ qrVoiceMuted: false, muteUntil: null }),
      setOwnVoice: (isOn, language) =>
        set((now) => {
          const { mode, voiceLanguage, qrVoiceMuted, qrVoiceAnnouncements, muteUntil } = now;
          const before = { mode, voiceLanguage, qrVoiceMuted, qrVoiceAnnouncements, muteUntil };
          return {
            replaced: now.replaced ?? before,
            qrVoiceAnnouncements: isOn,
            ...(isOn && {
              mode: mode === 'silent' ? 'important' : mode,
              voiceLanguage: voiceLanguage === 'off' ? language : voiceLanguage,
              qrVoiceMuted: false,
              muteUntil: null,
            }),
          };
        }),
      endOwnVoice: () => {
        const { replaced } = get();
        const { muteUntil, ...kept } = fieldsLike(replaced, defaults);
        if (replaced) set({ ...kept, muteUntil: readMuteUntil(muteUntil), replaced: null });
      },
      clearExpiredTimedMute: () => {
        const { muteUntil } = get();
        if (muteUntil === null || Date.now() < muteUntil) return false;
        set({ muteUntil: null });
        return true;
      },

      canPopup: (priority, category) => {
        const { mode, categories } = get();
        if (!isCriticalCategory(category) && !categories[category as NotificationCategory]) return false;
        if (priority === 'critical') return true;
        if (mode === 'silent') return false;
        return priority === 'high' || (priority === 'medium' && mode !== 'important');
      },
    }),
    {
      ...keptFields<Preferences & Actions, Preferences>('tavolex-notification-preferences-v1', defaults),
      merge: (stored, current) => {
        const kept = fieldsLike(stored, defaults);
        // A category added since the preferences were stored keeps its default instead of being silently off.
        const categories = { ...current.categories, ...fieldsLike(kept.categories, defaults.categories) };
        return { ...current, ...kept, categories, muteUntil: readMuteUntil(kept.muteUntil) };
      },
    },
  ),
);

const preferences = () => useNotificationPreferencesStore.getState();

/** Whether chime, voice and vibration are silenced. Orders, push messages, tickets and toasts never are. */
export function isNotificationFeedbackMuted(): boolean {
  preferences().clearExpiredTimedMute();
  const { mode, qrVoiceMuted, muteUntil } = preferences();
  return mode === 'silent' || qrVoiceMuted || muteUntil !== null;
}

export const canPlayNotificationSound = () => !isNotificationFeedbackMuted() && preferences().soundAlerts;

export const canVibrateForNotification = () => !isNotificationFeedbackMuted() && preferences().vibrations;

export const canPlayVoiceAnnouncement = () =>
  !isNotificationFeedbackMuted() &&
  preferences().qrVoiceAnnouncements &&
  preferences().voiceLanguage !== 'off';

/** The muted flag for the worker that alerts while the app is not in front. */
export const nativeFeedbackMutedPayload = isNotificationFeedbackMuted;

/** What the background worker is told about. */
const workerFields = [
  'mode',
  'muteUntil',
  'qrVoiceMuted',
  'voiceLanguage',
  'soundAlerts',
  'vibrations',
  'qrVoiceAnnouncements',
  'repeatQrAnnouncementOnce',
] as const;

/**
 * Calls `listener` after every change that the background worker must learn of, including the one when the stored
 * preferences have been read. The module that configures the worker subscribes here, so that no screen has to tell it.
 */
export function onWorkerPreferencesChange(listener: () => void): () => void {
  return useNotificationPreferencesStore.subscribe((now, before) => {
    if (workerFields.some((field) => now[field] !== before[field])) listener();
  });
}

export function formatMuteStatusLabel(muteUntil: number | null, manual: boolean): string {
  if (manual) return 'Muted until you turn sound back on';
  if (muteUntil === null || Date.now() >= muteUntil)
    return 'Sound on — notifications still arrive silently when muted';
  return `Muted until ${formatDeviceTime(muteUntil)}`;
}
