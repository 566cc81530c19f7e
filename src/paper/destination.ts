import { firstLetters } from '@/utils/firstLetters';
import type { Sheet } from './sheet';
import { plain } from './text';
import type { PaperDetail } from './types';

const LONGEST = 200;

/** For the rider. What a guest typed stands behind the till's own words. */
export function layoutDestination(sheet: Sheet, destination: readonly PaperDetail[] = []): void {
  for (const { title, text } of destination) {
    sheet.left(firstLetters(plain(text), LONGEST).trim(), undefined, `${title} `);
  }
}
