/*
 * Chooses the words in which categories and dishes are shown in the reader's language. Categories
 * go through a fixed table, while a dish brings its Hindi name in its own record. Both fall back
 * to the name as typed when there is no Hindi one.
 */
import { type AppLanguage, translations } from '@/i18n';
import { readText } from '@/utils/serverValues';
import type { MenuItem } from './types';

/**
 * Written by Hindi name, then turned round so that each English spelling is a key: `drinks` and
 * `drink` both lead to पेय. Spellings must be in lower case here, since the lookup lowers its text
 * first.
 */
const HINDI_CATEGORIES = new Map(
  Object.entries({
    'मुख्य व्यंजन': ['mains', 'main course', 'main courses'],
    'शुरुआती व्यंजन': ['starters', 'starter', 'appetizer', 'appetizers'],
    पेय: ['beverages', 'beverage', 'drinks', 'drink'],
    मिठाइयाँ: ['desserts'],
    मिठाई: ['dessert'],
    'रोटी व ब्रेड': ['breads', 'bread'],
    चावल: ['rice'],
    'चावल व बिरयानी': ['rice & biryani'],
    सूप: ['soups', 'soup'],
    सलाद: ['salads', 'salad'],
    नाश्ता: ['snacks', 'snack', 'breakfast'],
    कॉम्बो: ['combos', 'combo'],
    थाली: ['thali'],
    'दोपहर का भोजन': ['lunch'],
    'रात का भोजन': ['dinner'],
    'साइड डिश': ['sides', 'side dish', 'side dishes'],
    विशेष: ['specials', 'special'],
    चाइनीज़: ['chinese'],
    कॉन्टिनेंटल: ['continental'],
    भारतीय: ['indian'],
    'उत्तर भारतीय': ['north indian'],
    'दक्षिण भारतीय': ['south indian'],
    'फास्ट फ़ूड': ['fastfood', 'fast food'],
    'बच्चों के लिए': ['kids'],
    'बच्चों का मेनू': ['kids menu'],
    सिज़लर: ['sizzlers'],
    आइसक्रीम: ['ice cream'],
    जूस: ['juices', 'juice'],
    कॉफ़ी: ['coffee'],
    चाय: ['tea'],
    शेक: ['shakes', 'shake'],
    मॉकटेल: ['mocktails'],
  }).flatMap(([hindi, names]) => names.map((name) => [name, hindi] as const)),
);

/** Restaurants type their categories in English; the usual ones are shown in Hindi to whoever reads Hindi. */
export function translateCategoryForDisplay(name: string, language: AppLanguage): string {
  if (language !== 'hi') return name;
  const text = name.trim();
  const key = text.toLowerCase();
  if (key === 'uncategorized') return translations.hi.uncategorized;
  // Only a whole name matches: " Main Course " is found, but "Veg Main Course" is shown as typed,
  // without outer blanks.
  return HINDI_CATEGORIES.get(key) ?? text;
}

/** A record can hold the Hindi name under any of these. */
export const HINDI_NAME_FIELDS = ['nameHi', 'name_hi', 'hindiName', 'displayNameHi', 'nameHindi'] as const;

/** What a dish is called on every screen. */
export function displayMenuItemName(item: MenuItem | null | undefined, language: AppLanguage): string {
  const record = (item ?? {}) as Record<string, unknown>;
  // The first field with text wins, so the order of `HINDI_NAME_FIELDS` is a ranking. In other
  // languages this is `false`.
  const hindi = language === 'hi' && HINDI_NAME_FIELDS.map((field) => readText(record[field])).find(Boolean);
  // `||` rather than `??`, so that a blank name also falls through to the general word.
  return hindi || String(item?.name ?? '').trim() || (language === 'hi' ? translations.hi.item : 'Item');
}
