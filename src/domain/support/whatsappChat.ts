import { appInfo } from '@/platform/appInfo';

/** The web link that opens a chat with this number: country code first, whatever else is written between the digits. */
export function whatsappChatLink(number: string, text?: string): string {
  const digits = number.replace(/\D/g, '');
  return `${appInfo.whatsappLink}/${digits}${text ? `?text=${encodeURIComponent(text)}` : ''}`;
}
