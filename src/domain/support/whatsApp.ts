import { appInfo } from '@/platform/appInfo';
import { links } from '@/platform/links';
import { digitsOf } from '@/utils/phoneNumbers';
import { succeeds } from '@/utils/succeeds';

/** The digits as WhatsApp's links want them: country code first, no plus. A number without one is Indian. */
export function normalizeWhatsAppPhone(text: string | null | undefined): string {
  const digits = digitsOf(text);
  if (digits.length === 10) return `91${digits}`;
  return digits.length === 11 && digits.startsWith('0') ? `91${digits.slice(1)}` : digits;
}

export function isValidWhatsAppMobile(text: string | null | undefined): boolean {
  const { length } = normalizeWhatsAppPhone(text);
  return length >= 10 && length <= 15;
}

/** The web link that opens a chat with this number: country code first, whatever else is written between the digits. */
export function whatsappChatLink(number: string, text?: string): string {
  return `${appInfo.whatsappLink}/${digitsOf(number)}${text ? `?text=${encodeURIComponent(text)}` : ''}`;
}

export const whatsAppDeepLink = (phone: string, message: string): string =>
  whatsappChatLink(normalizeWhatsAppPhone(phone), message);

const sendQuery = (phone: string, message: string) => {
  const digits = normalizeWhatsAppPhone(phone);
  return `${digits ? `phone=${digits}&` : ''}text=${encodeURIComponent(message)}`;
};

const whatsAppAppDeepLink = (phone: string, message: string) =>
  `whatsapp://send?${sendQuery(phone, message)}`;

export const openLink = (url: string): Promise<boolean> => succeeds(links.open(url));

/** Opens the chat with the message ready to be sent; in a browser where the app is missing. False: neither opened. */
export async function openWhatsAppWithMessage(typedPhone: string, message: string): Promise<boolean> {
  // With fewer digits it is an extension or half a number: the user chooses the chat.
  const phone = digitsOf(typedPhone).length >= 8 ? typedPhone : '';
  return (
    (await openLink(whatsAppAppDeepLink(phone, message))) ||
    (await openLink(whatsAppDeepLink(phone, message))) ||
    (await openLink(`${appInfo.whatsappSendLink}?${sendQuery(phone, message)}`))
  );
}
