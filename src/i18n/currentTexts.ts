import { type TranslationTable, translations } from './translations';

let texts: TranslationTable = translations.en;

/** The texts of the chosen language, for code outside of components. */
export const currentTexts = (): TranslationTable => texts;

export const setCurrentTexts = (chosen: TranslationTable): void => {
  texts = chosen;
};
