import { appInfo } from '@/platform/appInfo';
import { digitsOf } from '@/utils/phoneNumbers';

/** The web link that opens a chat with this number: country code first, whatever else is written between the digits. */
export function whatsappChatLink(number: string, text?: string): string {
  return `${appInfo.whatsappLink}/${digitsOf(number)}${text ? `?text=${encodeURIComponent(text)}` : ''}`;
}
