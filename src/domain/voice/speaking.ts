import {
  canPlayNotificationSound,
  useNotificationPreferencesStore,
} from '@/domain/notifications/notificationPreferencesStore';
import { sound } from '@/platform/sound';
import { speech } from '@/platform/speech';
import type { SpeechOptions } from '@/platform/types';
import { pause } from '@/utils/pause';
import type { SpokenLanguage } from './kotVoiceMessage';

const VOICES: Record<SpokenLanguage, SpeechOptions> = {
  hi: { language: 'hi-IN', rate: 0.9, pitch: 1 },
  en: { language: 'en-US', rate: 0.95, pitch: 1 },
};

/** The words begin while the chime still rings. */
export const KOT_VOICE_CHIME_DELAY_MS = 300;

/** The language in which staff want to be told; null when they want no words. */
export function spokenLanguage(): SpokenLanguage | null {
  const { voiceLanguage } = useNotificationPreferencesStore.getState();
  if (voiceLanguage === 'off') return null;
  return voiceLanguage === 'en' ? 'en' : 'hi';
}

export const voiceOf = (language: SpokenLanguage, volume?: number): SpeechOptions => ({
  ...VOICES[language],
  ...(volume !== undefined && { volume: Math.min(1, Math.max(0, volume)) }),
});

/** Whatever is being said is broken off. */
export function speak(text: string, language: SpokenLanguage, volume?: number): void {
  speech.stop();
  speech.speak(text, voiceOf(language, volume));
}

/** Resolves when the delay has passed, with or without a chime. */
export async function playKotVoiceChimeThen(delayMs = KOT_VOICE_CHIME_DELAY_MS): Promise<void> {
  if (canPlayNotificationSound()) sound.playChime();
  await pause(delayMs);
}
