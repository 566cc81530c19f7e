/*
 * English defines the keys; the Hindi table must have each of them to compile.
 */
import { en } from './en';
import { hi } from './hi';

export type AppLanguage = 'en' | 'hi';

export type MessageKey = keyof typeof en;

export type TranslationTable = Readonly<Record<MessageKey, string>>;

export const translations: Readonly<Record<AppLanguage, TranslationTable>> = { en, hi };
