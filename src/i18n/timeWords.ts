/*
 * Gives the time formatter its words in the language of the app. The English set comes from the
 * formatter itself, the Hindi one is kept here.
 */
import { englishTimeWords, type TimeFormatterStrings } from '@/utils/timeFormatter';
import type { AppLanguage } from './translations';

/**
 * Hindi has one word for yesterday and tomorrow. Singular and plural are separate keys even where
 * both texts are the same.
 */
const hi: TimeFormatterStrings = {
  justNow: 'अभी',
  today: 'आज',
  yesterday: 'कल',
  tomorrow: 'कल',
  ago: 'पहले',
  left: 'शेष',
  in: 'में',
  startsIn: 'शुरू होगा',
  sec: 'सेकंड',
  secs: 'सेकंड',
  min: 'मिनट',
  mins: 'मिनट',
  hr: 'घंटा',
  hrs: 'घंटे',
  day: 'दिन',
  days: 'दिन',
  week: 'सप्ताह',
  weeks: 'सप्ताह',
  month: 'महीना',
  months: 'महीने',
  year: 'साल',
  years: 'साल',
  compact: { sec: 'से', min: 'मि', hr: 'घं', day: 'दि', week: 'स', month: 'म', year: 'सा' },
};

/** For the option `strings` of the functions that write times: `timeWords[language]`. */
export const timeWords: Readonly<Record<AppLanguage, TimeFormatterStrings>> = { en: englishTimeWords, hi };
