import type { CartLine, PosOrderItem } from '@/domain/orders/types';
import { isRecord, textOf } from '@/utils/serverValues';

/** What the till writes, in lower case, where nobody gave a name. */
export const STAND_IN_NAMES: readonly string[] = [
  'dine-in',
  'dine in',
  'counter',
  'takeaway',
  'parcel',
  'walk-in',
  'walk in',
];

/** The name that the guest gave; '' without one. */
export function givenName(name: unknown): string {
  const text = textOf(name);
  return STAND_IN_NAMES.includes(text.toLowerCase()) ? '' : text;
}

const PRINTABLE_ASCII = /^[\x20-\x7e]+$/;
const isPrintableAscii = (text: string) => PRINTABLE_ASCII.test(text);

/** "क k ख kh" as a table from each letter to its Latin ones. */
const table = (pairs: string) => {
  const words = pairs.trim().split(/\s+/);
  return new Map(
    words.flatMap((word, i) => (i % 2 === 0 ? [[word, words[i + 1] ?? '']] : [])) as [string, string][],
  );
};

const DIGITS = table('० 0 १ 1 २ 2 ३ 3 ४ 4 ५ 5 ६ 6 ७ 7 ८ 8 ९ 9');
const VOWELS = table('अ a आ aa इ i ई ee उ u ऊ oo ऋ ri ए e ऐ ai ओ o औ au');
const CONSONANTS = table(`
  क k ख kh ग g घ gh ङ ng  च ch छ chh ज j झ jh ञ ny  ट t ठ th ड d ढ dh ण n  त t थ th द d ध dh न n
  प p फ ph ब b भ bh म m  य y र r ल l व v  श sh ष sh स s ह h`);
const CONJUNCTS = table('क्ष ksh त्र tr ज्ञ gy');
/** Vowel signs, candrabindu, anusvara and visarga: they follow the letter that they change. */
const SIGNS = new Map([
  ['\u093e', 'aa'],
  ['\u093f', 'i'],
  ['\u0940', 'ee'],
  ['\u0941', 'u'],
  ['\u0942', 'oo'],
  ['\u0943', 'ri'],
  ['\u0947', 'e'],
  ['\u0948', 'ai'],
  ['\u094b', 'o'],
  ['\u094c', 'au'],
  ['\u0901', 'n'],
  ['\u0902', 'n'],
  ['\u0903', 'h'],
]);
/** Takes the vowel that a consonant otherwise carries. */
const VIRAMA = '\u094d';

/** The Latin letters of a Devanagari text. What has none is left out. */
export function transliterateDevanagari(text: string | null | undefined): string {
  const source = text ?? '';
  let latin = '';
  for (let at = 0; at < source.length; at += 1) {
    const letter = source.charAt(at);
    const next = source.charAt(at + 1);
    const conjunct = CONJUNCTS.get(source.slice(at, at + 3));
    const consonant = CONSONANTS.get(letter);
    if (conjunct) {
      latin += conjunct;
      at += 2;
    } else if (consonant) {
      const sign = SIGNS.get(next);
      latin += consonant + (sign ?? (next === VIRAMA || next === '' ? '' : 'a'));
      if (sign || next === VIRAMA) at += 1;
    } else if (/\s/.test(letter)) {
      latin += ' ';
    } else {
      latin +=
        DIGITS.get(letter) ??
        VOWELS.get(letter) ??
        SIGNS.get(letter) ??
        (isPrintableAscii(letter) ? letter : '');
    }
  }
  return latin.replace(/ +/g, ' ').trim();
}

/**
 * The form in which a receipt printer gets a name: the one in Latin letters if there is one, else the name as written.
 * With `asciiOnly` what is left of it in ASCII.
 */
export function thermalPrintName(
  name: string | null | undefined,
  nameRoman: string | null | undefined,
  fallback = 'Item',
  { asciiOnly = false }: { asciiOnly?: boolean } = {},
): string {
  const roman = textOf(nameRoman);
  const written = textOf(name);
  if (isPrintableAscii(roman)) return roman;
  if (!written) return fallback;
  // The ticket prints a hint where it leaves out letters that the printer lacks. A name cut here could be another dish's,
  // without a hint.
  if (!asciiOnly || isPrintableAscii(written)) return written;
  return transliterateDevanagari(written) || fallback;
}

/**
 * The size in which a dish was sold, as " (Large)": the name under which it was ordered tells it, those on the menu don't.
 * '' when there is none.
 */
export function soldSize(nameOnMenu: string | undefined, nameAsSold: string | undefined): string {
  const [size = ''] = /\s*\([^()]*\)$/.exec(textOf(nameAsSold)) ?? [];
  return !nameOnMenu || textOf(nameOnMenu).endsWith(size) ? '' : size;
}

export function thermalPrintLineName(
  line: PosOrderItem | CartLine | null | undefined,
  fallback = 'Item',
): string {
  if (!isRecord(line)) return fallback;
  const { menuItem, nameRoman, snapshotName, customName, name }: PosOrderItem = line as PosOrderItem;
  const item = isRecord(menuItem) ? menuItem : {};
  const written = textOf(item.name) || textOf(snapshotName) || textOf(customName) || textOf(name);
  const roman = textOf(nameRoman ?? item.nameRoman);
  const size = soldSize(item.name, snapshotName);
  return thermalPrintName(written + size, roman && roman + size, fallback);
}
