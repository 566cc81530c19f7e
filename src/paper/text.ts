import { firstLetters } from '@/utils/firstLetters';
import { textOf } from '@/utils/serverValues';
import { isAscii } from './scripts';
import type { Letters } from './sheet';
import { spellSigns, withoutSigns } from './signs';
import type { PrintItem } from './types';

/** Signs for which Unicode knows no plain form of its own. */
const PLAIN_SIGNS: Record<string, string> = {
  '₹': 'Rs.',
  '‘': "'",
  '’': "'",
  '“': '"',
  '”': '"',
  '•': '-',
  '·': '-',
  '×': 'x',
  '⁄': '/',
  '−': '-',
  ß: 'ss',
  æ: 'ae',
  Æ: 'AE',
  ø: 'o',
  Ø: 'O',
};

/** Pictures that only greet, or stress what is written. */
const GREETINGS = /[©®™♀♂‼❗⚠☺❤✨👋👌👍👏💕💖💗💙💚💛🤗🤝🥰\u{1f600}-\u{1f64f}]/gu;

/** Accents, emoji with their flags and skin tones, signs of writing direction, halves of broken characters. */
const DROPPED = /[\p{M}\p{Cf}\p{Cs}\p{Extended_Pictographic}\u{1f1e6}-\u{1f1ff}\u{1f3fb}-\u{1f3ff}]/gu;

/** A joiner says something only between Indian letters; emoji are glued with it too. */
const LONE_JOINER = /(?<![\u0900-\u0d7f])[\u200c\u200d]/g;

const toPlainSigns = (signs: string): string =>
  signs
    .normalize('NFKD')
    .replace(DROPPED, '')
    .replace(/[\u2010-\u2015]/g, '-')
    .replace(/[^\x20-\x7e]/g, (sign) => PLAIN_SIGNS[sign] ?? sign);

/**
 * A text as it may go on paper, on one line: letters of printers' own set wherever they serve, Indian scripts kept.
 * These texts come from guests too, so nothing is left that a printer could take for a command. `note`: what the line is of.
 */
export function plain(text: unknown, note = text): string {
  const given = typeof text === 'string' || typeof text === 'number' ? String(text) : '';
  const clean = isAscii(given)
    ? given
    : spellSigns(given.replace(/[\p{Cc}\p{Z}]+/gu, ' '), String(note).slice(0, LONGEST_NOTE))
        // "1½" would become "11/2".
        .replace(/(?<=\d)(?=[¼-¾⅐-⅞])/g, ' ')
        .replace(/[^\x20-\x7e\u0900-\u0d7f\u200c\u200d]+/g, toPlainSigns)
        .replace(LONE_JOINER, '');
  return clean.replace(/ +/g, ' ').trim();
}

/** The same for a text of several lines. */
export const plainLines = (text: unknown): string[] =>
  String(text ?? '')
    .split(/\r\n|[\n\r\u2028\u2029]/)
    .map((line) => plain(line, text))
    .filter(Boolean);

const LONGEST_NAME = 40;

/** A name that a guest may have typed. It is cut, since paper is expensive. */
export const plainName = (text: unknown): string => firstLetters(plain(text), LONGEST_NAME).trim();

const LONGEST_NOTE = 1_000;
const MOST_NOTE_LINES = 30;

/** A note, which may tell of an allergy: long ones end with a hint. Lines that only draw something are left out. */
export function plainNote(text: unknown): string[] {
  const written = plainLines(text).filter((line) => /[\p{L}\p{N}]/u.test(line));
  const lines: string[] = [];
  let room = LONGEST_NOTE;
  for (const line of written.slice(0, MOST_NOTE_LINES)) {
    if (room > 0) lines.push(line.slice(0, room));
    room -= line.length;
  }
  return room < 0 || lines.length < written.length ? [...lines, '... more on the screen'] : lines;
}

/** Whether a note has a picture that may stand for an ingredient: pictures can't be printed. */
export const hasLostPicture = (note: unknown): boolean =>
  /\p{Extended_Pictographic}/u.test(withoutSigns(textOf(note)).replace(GREETINGS, ''));

/** A dish's name. Where letters of it are in no font, its other name stands beside what is left. */
export function dishOnPaper({ name, otherName }: PrintItem, printable: Letters['printable']): string {
  const given = plain(name);
  const known = printable(given);
  const names = known && known === given ? [known] : [known, printable(plain(otherName))];
  return names.filter(Boolean).join(' / ') || 'Item';
}

/** "T5" and "5" need the word before them; "Counter", "Parcel" or "Terrace 2" speak for themselves. */
export function placeOnPaper(tableName: unknown): string {
  const name = plainName(tableName);
  return /^[A-Za-z]?-?\d+[A-Za-z]?$/.test(name) ? `Table ${name}` : name;
}
