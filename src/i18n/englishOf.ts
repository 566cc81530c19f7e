import { translations } from './translations';

interface Phrase {
  hindi: RegExp;
  english: string;
}

/** Built when the first Hindi text is asked for. */
let phrases: Phrase[] | undefined;

/** "{name}: {count}" matches nearly every text, so texts with few letters of their own are tried last. */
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

/** Turns one of the app's Hindi texts, with what was filled in, back into English. Other texts stay as they are. */
export function englishOf(text: string): string {
  if (!/[\u0900-\u097f]/.test(text)) return text;
  phrases ??= readPhrases();
  for (const { hindi, english } of phrases) {
    const match = text.match(hindi);
    if (match) return english.replace(/\{(\w+)\}/g, (gap, name) => match.groups?.[name] ?? gap);
  }
  return text;
}
