import { showToastFailure } from '@/domain/notifications/toastStore';
import { repeatLastQrAnnouncement } from '@/domain/voice/orderAnnouncements';
import { currentTexts } from '@/i18n/currentTexts';

/** Speaks the last announced order again. */
export function repeatVoice(): void {
  if (!repeatLastQrAnnouncement()) showToastFailure({ title: currentTexts().tableRepeatVoiceEmpty });
}
