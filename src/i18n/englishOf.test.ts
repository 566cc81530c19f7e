/*
 * Takes the Hindi texts through `englishOf` and back to English, with '7' in every gap.
 */
import { englishOf } from './englishOf';
import { type MessageKey, translations } from './translations';

test('each Hindi text is known again, with what was filled in', () => {
  const keys = Object.keys(translations.en) as MessageKey[];
  const filled = (language: 'en' | 'hi', key: MessageKey) =>
    translations[language][key].replace(/\{\w+\}/g, '7');
  // Keys may share the same Hindi text, which can't tell them apart, so the English of any such
  // key is accepted.
  const lost = keys.filter((key) => {
    const english = englishOf(filled('hi', key));
    return !keys.some((same) => filled('hi', same) === filled('hi', key) && filled('en', same) === english);
  });
  expect(lost).toEqual([]);
  expect(englishOf('मीरा')).toBe('मीरा');
});
