import { restaurantOf } from '@/server/session/authUser';
import type { AuthRestaurant, AuthUser } from '@/server/session/user';
import { listOf } from '@/utils/serverValues';

export const KOT_QUICK_TEXTS_MAX = 12;
export const KOT_QUICK_TEXT_MAX_LEN = 80;

export const DEFAULT_KOT_QUICK_TEXTS: readonly string[] = [
  'Daily vegetable of thali',
  'Less spicy',
  'No onion',
  'Extra gravy',
  'Pack separately',
];

/** A restaurant's own list as it is offered: no blanks, nothing twice, not more than there is room for. */
export function normalizeKotQuickTexts(list: unknown): string[] {
  const texts = new Map<string, string>();
  for (const element of listOf(list)) {
    if (texts.size === KOT_QUICK_TEXTS_MAX) break;
    const text = String(element ?? '')
      .trim()
      .replace(/\s+/g, ' ')
      .slice(0, KOT_QUICK_TEXT_MAX_LEN);
    const key = text.toLowerCase();
    if (text && !texts.has(key)) texts.set(key, text);
  }
  return [...texts.values()];
}

export function kotQuickTextsOf(restaurant: AuthRestaurant | null): string[] {
  const own = normalizeKotQuickTexts(restaurant?.settings?.kotQuickTexts);
  return own.length > 0 ? own : [...DEFAULT_KOT_QUICK_TEXTS];
}

export const kotQuickTextsFromUser = (user: AuthUser | null | undefined): string[] =>
  kotQuickTextsOf(restaurantOf(user ?? null));

export class QuickTextsFullError extends Error {}

/** Throws where there is no room: otherwise the text would vanish without a word. */
export function withQuickText(texts: readonly string[], text: string): string[] {
  const added = normalizeKotQuickTexts([text, ...texts]);
  if (added.length === texts.length && texts.length >= KOT_QUICK_TEXTS_MAX) throw new QuickTextsFullError();
  return [...texts, text];
}

export const noteHoldsQuickText = (note: string, text: string) =>
  note.toLowerCase().includes(text.toLowerCase());

export function appendKotQuickText(
  note: string | null | undefined,
  quickText: string | null | undefined,
): string {
  const present = String(note ?? '').trim();
  const added = String(quickText ?? '').trim();
  if (!added || (present && noteHoldsQuickText(present, added))) return present;
  return present ? `${present}; ${added}` : added;
}
