export { currentTexts } from './currentTexts';
export { formatMsg } from './formatMsg';
export { LanguageProvider, STORAGE_KEYS, useLanguage, useTranslation } from './LanguageProvider';
export { type AppLanguage, type MessageKey, type TranslationTable, translations } from './translations';
