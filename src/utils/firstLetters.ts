const joiner = '[\\u094d\\u09cd\\u0a4d\\u0acd\\u0b4d\\u0c4d\\u0ccd\\u0d4d]\\u200d?';

/*
 * A letter as people see it. Its signs belong to it, and so do the consonants joined before it ("क्षि" is one letter);
 * a flag is made of two characters, and other emoji are held together by a joiner of their own.
 */
const letters = new RegExp(
  [
    `(?:\\p{L}\\p{M}*${joiner}(?=\\p{L}))*[\\p{L}\\p{N}]\\p{M}*`,
    '[\\u{1f1e6}-\\u{1f1ff}]{2}',
    '\\P{M}[\\p{M}\\u{1f3fb}-\\u{1f3ff}]*(?:\\u200d\\P{M}[\\p{M}\\u{1f3fb}-\\u{1f3ff}]*)*',
  ].join('|'),
  'gu',
);

/** The first letters of a name, for an avatar. `slice` would cut a Hindi letter apart. */
export function firstLetters(text: string, count: number): string {
  return (text.trim().match(letters) ?? []).slice(0, count).join('');
}
