/*
 * Checks that signs, joined consonants, flags and joined emoji stay with their letter, and that
 * leading blanks are skipped.
 */
import { firstLetters } from './firstLetters';

test.each([
  ['  Priya', 2, 'Pr'],
  ['क्षितिज', 1, 'क्षि'],
  ['श्रीवास्तव', 2, 'श्रीवा'],
  ['हिंदी', 2, 'हिंदी'],
  ['É̀mile', 1, 'É̀'],
  ['9 Café', 2, '9 '],
  ['👩‍🍳 Meera', 1, '👩‍🍳'],
  ['🇮🇳 Thali', 1, '🇮🇳'],
  ['ಕ್ಷೀರ', 1, 'ಕ್ಷೀ'],
  ['', 2, ''],
])('%s: the first %d', (text, count, letters) => {
  expect(firstLetters(text, count)).toBe(letters);
});
