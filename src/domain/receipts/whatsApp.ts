import { whatsappChatLink } from '@/domain/support/whatsappChat';
import { appInfo } from '@/platform/appInfo';
import { links } from '@/platform/links';
import { digitsOf } from '@/utils/phoneNumbers';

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

export const whatsAppDeepLink = (phone: string, message: string): string =>
  whatsappChatLink(normalizeWhatsAppPhone(phone), message);

const sendQuery = (phone: string, message: string) => {
  const digits = normalizeWhatsAppPhone(phone);
  return `${digits ? `phone=${digits}&` : ''}text=${encodeURIComponent(message)}`;
};

const whatsAppAppDeepLink = (phone: string, message: string) =>
  `whatsapp://send?${sendQuery(phone, message)}`;

export const openLink = (url: string): Promise<boolean> =>
  links.open(url).then(
    () => true,
    () => false,
  );

/** Opens the chat with the message ready to be sent; in a browser where the app is missing. False: neither opened. */
export async function openWhatsAppWithMessage(phone: string, message: string): Promise<boolean> {
  return (
    (await openLink(whatsAppAppDeepLink(phone, message))) ||
    (await openLink(whatsAppDeepLink(phone, message))) ||
    (await openLink(`${appInfo.whatsappSendLink}?${sendQuery(phone, message)}`))
  );
}
