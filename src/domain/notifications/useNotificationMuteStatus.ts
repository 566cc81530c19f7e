import { useEffect } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { formatMuteStatusLabel, useNotificationPreferencesStore } from './notificationPreferencesStore';

const TICK_MS = 30_000;

/** The mute as a screen shows it. A timed mute that runs out is cleared within 30 s while a screen looks at it. */
export function useNotificationMuteStatus() {
  const status = useNotificationPreferencesStore(
    useShallow(({ mode, muteUntil, qrVoiceMuted, soundAlerts, vibrations, qrVoiceAnnouncements }) => ({
      isMuted: mode === 'silent' || qrVoiceMuted || muteUntil !== null,
      muteUntil,
      qrVoiceMuted,
      soundAlerts,
      vibrations,
      qrVoiceAnnouncements,
    })),
  );
  const clearExpired = useNotificationPreferencesStore((store) => store.clearExpiredTimedMute);
  useEffect(() => {
    clearExpired();
    const timer = setInterval(clearExpired, TICK_MS);
    return () => clearInterval(timer);
  }, [clearExpired]);
  return { ...status, statusLabel: formatMuteStatusLabel(status.muteUntil, status.qrVoiceMuted) };
}
