/*
 * Checks what the types can't: the content of the texts in both languages. Failing keys are
 * collected and compared with an empty list, so a failure names them all at once.
 */
import { type MessageKey, translations } from './translations';

const { en, hi } = translations;
const keys = Object.keys(en) as MessageKey[];
/**
 * Sorted, so that "{count} of {total}" and a Hindi text with {total} first both give
 * "{count},{total}".
 */
const placeholders = (text: string) => (text.match(/\{\w*\}/g) ?? []).sort();

const lines = (text: string) => text.split('\n').length;

test('no text is empty, and both languages fill the same placeholders and make the same points', () => {
  // The last condition also rejects a placeholder that occurs twice in one English text.
  const faulty = keys.filter(
    (key) =>
      !en[key].trim() ||
      !hi[key].trim() ||
      placeholders(en[key]).join() !== placeholders(hi[key]).join() ||
      lines(en[key]) !== lines(hi[key]) ||
      new Set(placeholders(en[key])).size < placeholders(en[key]).length,
  );
  expect(faulty).toEqual([]);
});

test.each(['en', 'hi'] as const)('texts that are joined to others keep their blank (%s)', (language) => {
  const t = translations[language];
  expect(t.tableConfirmPrefix).toMatch(/\S $/);
  expect(t.reportHourDetailPctNet).toMatch(/^ \S/);
});

test('reasons for rejecting a guest order arrive whole: the server takes 80 characters', () => {
  const reasons = keys.filter((key) => key.startsWith('tableQrReason'));
  // The length counts UTF-16 units, so a Devanagari vowel sign counts as a character of its own.
  expect(reasons.filter((key) => en[key].length > 80 || hi[key].length > 80)).toEqual([]);
});
