/*
 * Guests forbid and allow with signs: "❌ onion ✅ garlic". Paper has only words for them, and those must never say the
 * opposite of the note: "🚫 Peanut allergy" warns of peanuts, so it can't become "NO Peanut allergy".
 */

const REFUSALS = '❌✖✗✘⛔🚫🙅';
const CONSENTS = '✅✔☑';
const REFUSAL = new RegExp(`[${REFUSALS}]`, 'u');
const CONSENT = new RegExp(`[${CONSENTS}]`, 'u');

/** What gives a sign its colour or person. */
const LOOK = '[\\u{1f3fb}-\\u{1f3ff}\\p{M}\\p{Cf}♀♂]*';
const REFUSALS_IN_A_ROW = `[${REFUSALS}](?:[^\\p{L}\\p{N}${CONSENTS}]*[${REFUSALS}])*`;
/** Each with the blank before it. */
const SIGNS = new RegExp(`( ?(?:${REFUSALS_IN_A_ROW}|[${CONSENTS}])${LOOK})`, 'u');

export const withoutSigns = (note: string): string =>
  note.replace(new RegExp(`[${REFUSALS}${CONSENTS}]`, 'gu'), '');

/** Beside a number this sign means "times". */
const TIMES = /(?<=\d ?)✖\ufe0f?|✖\ufe0f?(?=\d)/g;

/** Up to the next comma or the end of a sentence. */
const PHRASES = /[^,;.!?،，、。।]+/g;

/** "Allergy" and "allergic" in the languages of `scripts.ts` and in those with Latin letters, as people misspell them too. */
const ALLERGY =
  /[ae]ll?er[gj]|intoleran|लर्?ज|লা?(?:র|ৰ)্?জ(?:ি|ী)|ਲਰ੍?ਜ|લર્?જ|ଲା?ର୍?ଜ(?:ି|ୀ)|லெ?ர்?ஜ|ஒவ்வா|లె?ర్?జ|ಲೆ?ರ್?ಜ|ല(?:ർ|ര്\u200d?)ജ/iu;
const ALLERGIC_TO = /[ae]ll?er[gj]\p{L}* (?:to|from|of|with)$/iu;

/** "❌ no onion" forbids once, and "NO no onion" would allow. */
const NEGATION = /^ *(?:no|not|without|do not|don['’]?t|बिना)(?![\p{L}\p{M}])/iu;

const hasWord = (text = ''): boolean => /[\p{L}\p{N}]/u.test(text);

function spellPhrase(phrase: string, note: string): string {
  // Words and signs take turns.
  const parts = phrase.split(SIGNS);
  // "Onion ❌ garlic ✅"
  const areBehindWords = hasWord(parts[0]) && !hasWord(parts.at(-1));
  const spell = (sign: string, before: string, after: string): string => {
    const isBeforeWord = hasWord(after);
    // "Onion❌ extra cheese"
    const isGlued = !sign.startsWith(' ') && after.startsWith(' ');
    const isBehind = hasWord(before) && (areBehindWords || isGlued || !isBeforeWord);
    // Without the comma it would seem to belong to the next word.
    const end = !isBehind ? ' ' : isBeforeWord ? ', ' : '';
    if (CONSENT.test(sign)) return isBehind || !isBeforeWord ? end : ' YES ';
    // A sign by itself, as in "Nut allergy! 🚫", may belong to any word of the note.
    const own = isBehind ? before : isBeforeWord ? after : note;
    const isSaid = ALLERGY.test(own) || ALLERGIC_TO.test(before) || (!isBehind && NEGATION.test(after));
    return isSaid ? end : ` NO${end}`;
  };
  return parts
    .map((part, at) => (at % 2 === 0 ? part : spell(part, parts[at - 1]!, parts[at + 1]!)))
    .join('');
}

/** A line of a note with words in place of such signs. Where a note forbids nothing, a tick only stresses what it says. */
export function spellSigns(line: string, note: string): string {
  const text = line.replace(TIMES, 'x');
  return REFUSAL.test(note) ? text.replace(PHRASES, (phrase) => spellPhrase(phrase, note)) : text;
}
