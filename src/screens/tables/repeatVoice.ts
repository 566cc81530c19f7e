import { showToastFailure } from '@/domain/notifications/toastStore';
import { repeatLastQrAnnouncement } from '@/domain/voice/orderAnnouncements';
import { currentTexts } from '@/i18n/currentTexts';

/** Says the last order again, for whoever missed it. */
export function repeatVoice(): void {
  if (!repeatLastQrAnnouncement()) showToastFailure({ title: currentTexts().tableRepeatVoiceEmpty });
}
