/** The scripts of India that tickets are printed in, in the order of their Unicode blocks. */
const INDIC_SCRIPTS = [
  'devanagari',
  'bengali',
  'gurmukhi',
  'gujarati',
  'oriya',
  'tamil',
  'telugu',
  'kannada',
  'malayalam',
] as const;

/** "latin" stands for everything else. */
export type Script = 'latin' | (typeof INDIC_SCRIPTS)[number];

const BLOCKS_START = 0x0900;
const BLOCK_SIZE = 0x80;
/** All nine blocks are built alike: the sign that joins a consonant with the next one has the same place in each. */
const VIRAMA_PLACE = 0x4d;

/** Invisible characters that choose between the forms of a letter. */
export const isJoiner = (character: string): boolean => character === '\u200c' || character === '\u200d';
/** Blanks and the full stops of Devanagari serve all these scripts. */
const isShared = (character: string): boolean => isJoiner(character) || /[ \u0964\u0965]/.test(character);

export const isAscii = (text: string): boolean => /^[\x20-\x7e]*$/.test(text);

function scriptOf(character: string): Script {
  const block = Math.floor((character.codePointAt(0)! - BLOCKS_START) / BLOCK_SIZE);
  return INDIC_SCRIPTS[block] ?? 'latin';
}

/** Cuts a text where its script changes. */
export function scriptRuns(text: string): { script: Script; text: string }[] {
  if (isAscii(text)) return text ? [{ script: 'latin', text }] : [];
  const runs: { script: Script; text: string }[] = [];
  for (const character of text) {
    const last = runs.at(-1);
    const staysIn = last && last.script !== 'latin' && isShared(character);
    const script = staysIn ? last.script : scriptOf(character);
    if (last?.script === script) last.text += character;
    else runs.push({ script, text: character });
  }
  return runs;
}

function joinsNext(character: string): boolean {
  const place = character.codePointAt(0)! - BLOCKS_START;
  const isVirama = scriptOf(character) !== 'latin' && place % BLOCK_SIZE === VIRAMA_PLACE;
  return isVirama || character === '\u200d';
}

/** The pieces between which a word may be broken: a letter stays with its marks and with the letters it is joined to. */
export function letters(word: string): string[] {
  const pieces: string[] = [];
  let isJoined = false;
  for (const character of word) {
    if (pieces.length > 0 && (isJoined || isJoiner(character) || /\p{M}/u.test(character))) {
      pieces[pieces.length - 1] += character;
    } else pieces.push(character);
    isJoined = joinsNext(character);
  }
  return pieces;
}
