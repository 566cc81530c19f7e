/*
 * Finds the font file that belongs to a script in the installed font packages and reads it from
 * disk on each call.
 */
import { readFile } from 'node:fs/promises';
import type { Script } from '@/paper/scripts';

const FONTS: Record<Script, string> = {
  latin: 'roboto-mono/500Medium/RobotoMono',
  devanagari: 'noto-sans-devanagari/500Medium/NotoSansDevanagari',
  bengali: 'noto-sans-bengali/500Medium/NotoSansBengali',
  gurmukhi: 'noto-sans-gurmukhi/500Medium/NotoSansGurmukhi',
  gujarati: 'noto-sans-gujarati/500Medium/NotoSansGujarati',
  oriya: 'noto-sans-oriya/500Medium/NotoSansOriya',
  tamil: 'noto-sans-tamil/500Medium/NotoSansTamil',
  telugu: 'noto-sans-telugu/500Medium/NotoSansTelugu',
  kannada: 'noto-sans-kannada/500Medium/NotoSansKannada',
  malayalam: 'noto-sans-malayalam/500Medium/NotoSansMalayalam',
};

/** The fonts of the app's printer module, read from the packages they come in. */
export const readFontFile = async (script: Script): Promise<Uint8Array> =>
  readFile(require.resolve(`@expo-google-fonts/${FONTS[script]}_500Medium.ttf`));
