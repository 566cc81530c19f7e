import { type Measure, Sheet } from './sheet';
import type { Line } from './types';

/** Shows whether the paper width is set right: the digits must fill exactly one line. */
export function layoutTest(columns: number, measure: Measure): Line[] {
  const sheet = new Sheet(columns, measure);
  sheet.centred('TAVOLEX POS', { bold: true, tall: true });
  sheet.centred('Printer test');
  sheet.rule();
  sheet.left('1234567890'.repeat(5).slice(0, columns));
  sheet.rule();
  sheet.pair('Paper', columns === 32 ? '58 mm' : '80 mm');
  sheet.pair('Characters per line', String(columns));
  sheet.rule();
  sheet.centred('The printer is ready.', { bold: true });
  return sheet.lines;
}
