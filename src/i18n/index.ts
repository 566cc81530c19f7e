export { currentTexts } from './currentTexts';
export { formatMsg } from './formatMsg';
export { LanguageProvider, STORAGE_KEYS, useLanguage, useTranslation } from './LanguageProvider';
export { timeWords } from './timeWords';
export { type AppLanguage, type MessageKey, type TranslationTable, translations } from './translations';
