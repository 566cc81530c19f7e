import { translations } from './translations';

interface Phrase {
  hindi: RegExp;
  english: string;
}

/** Built for the first Hindi text. */
let phrases: Phrase[] | undefined;

/** A text that is mostly gaps fits many others: those with most words of their own come first. */
const ownLength = (text: string) => (text.includes('{') ? text.replace(/\{\w+\}/g, '').length : 1000);

const literally = (text: string) => text.replace(/[$()*+.?[\\\]^{|}]/g, '\\$&');

function readPhrases(): Phrase[] {
  const { en, hi } = translations;
  return (Object.keys(en) as (keyof typeof en)[])
    .sort((a, b) => ownLength(hi[b]) - ownLength(hi[a]))
    .map((key) => ({
      hindi: new RegExp(`^${literally(hi[key]).replace(/\\\{(\w+)\\\}/g, '(?<$1>.*?)')}$`, 's'),
      english: en[key],
    }));
}

/** What a text of the app says in English, names and numbers in it included. Any other text stays as it is. */
export function englishOf(text: string): string {
  if (!/[\u0900-\u097f]/.test(text)) return text;
  phrases ??= readPhrases();
  for (const { hindi, english } of phrases) {
    const match = text.match(hindi);
    if (match) return english.replace(/\{(\w+)\}/g, (gap, name) => match.groups?.[name] ?? gap);
  }
  return text;
}
