import { restaurantOf } from '@/server/session/authUser';
import type { AuthUser } from '@/server/session/user';

export const BILL_MESSAGE_PRESET_OPTIONS = [
  { id: 'premium', label: 'Premium', subtitle: 'Restaurant name + warm thank-you + Tavolex' },
  { id: 'namaste', label: 'Namaste & Welcome', subtitle: 'Classic Indian hospitality' },
  { id: 'welcome_guest', label: 'Welcome Guest', subtitle: 'Light and friendly' },
  { id: 'atithi_devo_bhava', label: 'Atithi Devo Bhava', subtitle: 'Serving happiness' },
  { id: 'cafe_branded', label: 'Cafe style', subtitle: 'Fresh food, great taste' },
  { id: 'hindi_english', label: 'Hindi + English', subtitle: 'Bilingual (ASCII-safe for thermal)' },
  { id: 'none', label: 'None', subtitle: 'Shop details only, simple thank-you' },
] as const;

export type BillMessagePreset = (typeof BILL_MESSAGE_PRESET_OPTIONS)[number]['id'];

export interface BillMessages {
  welcomeLines: string[];
  thankYouLines: string[];
}

const MESSAGES: Record<BillMessagePreset, (shop: string) => [welcome: string[], thanks: string[]]> = {
  premium: (shop) => [
    [`Welcome to ${shop}`, 'Great Food - Great Service', 'Great Memories'],
    ['Thank You For Visiting', 'We Truly Appreciate Your Support', 'Visit Again Soon', 'Powered by Tavolex'],
  ],
  namaste: () => [
    ['Namaste & Welcome', 'Thank you for choosing us today.', 'We are delighted to serve you.'],
    [
      'Thank You For Visiting',
      'Your presence made our day special.',
      'We look forward to serving you again.',
    ],
  ],
  welcome_guest: () => [
    ['Welcome Guest', 'Good food, great moments,', 'and memorable experiences.'],
    ['Thank You', 'We hope you enjoyed your meal.', 'Have a wonderful day ahead.'],
  ],
  atithi_devo_bhava: () => [
    ['Atithi Devo Bhava', 'Serving happiness, one meal at a time.'],
    ['Thank You For Dining With Us', 'Your support means a lot to us.', 'Visit Again Soon!'],
  ],
  cafe_branded: (shop) => [
    [`Welcome to ${shop}`, 'Fresh Food - Great Taste', 'Happy Service'],
    ['Thank You For Your Order', 'Good Food Brings People Together.', 'See You Again Soon!'],
  ],
  hindi_english: () => [
    [
      'Aapka hardik swagat hai',
      'Thank you for choosing us',
      'Swad, sewa aur santushti',
      'yahi hamari pehchan hai.',
    ],
    ['Dhanyavaad - Thank You For Visiting', 'Phir se padhariyega', 'Visit Again Soon'],
  ],
  none: () => [[], ['Thank you!']],
};

export function normalizeBillMessagePreset(id: unknown): BillMessagePreset {
  const wanted = String(id ?? '').trim();
  return BILL_MESSAGE_PRESET_OPTIONS.find((option) => option.id === wanted)?.id ?? 'premium';
}

export const billMessagePresetFromUser = (user: AuthUser | null | undefined): BillMessagePreset =>
  normalizeBillMessagePreset(restaurantOf(user)?.settings?.billMessagePreset);

/** Emojis and other symbols, with the invisible characters that may follow them to colour or join them. */
const SYMBOLS = /[\u{2600}-\u{27bf}\u{1f300}-\u{1faff}][\ufe0f\u200d]*/gu;

/** Receipt printers can't print emojis. */
const thermalLine = (text: string) =>
  text.replace(SYMBOLS, '').replaceAll('•', '-').replace(/\s+/g, ' ').trim();

export function resolveBillMessages(preset: unknown, shopName: string | null | undefined): BillMessages {
  const shop = thermalLine(shopName ?? '') || 'Our Restaurant';
  const [welcomeLines, thankYouLines] = MESSAGES[normalizeBillMessagePreset(preset)](shop);
  return { welcomeLines, thankYouLines };
}

/** As the bill carries them; an empty message is left out. */
export function billMessagesToPrintFields({ welcomeLines, thankYouLines }: BillMessages) {
  const welcomeMessage = welcomeLines.join('\n').trim();
  const thankYouMessage = thankYouLines.join('\n').trim();
  return { ...(welcomeMessage && { welcomeMessage }), ...(thankYouMessage && { thankYouMessage }) };
}
