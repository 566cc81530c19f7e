import { type Bitmap, packRows } from './bitmap';
import { concat } from './concat';
import { pauseWhenDue } from './pause';
import { isAscii } from './scripts';
import type { Line, TextRow } from './types';

const ESC = 0x1b;
const GS = 0x1d;
const LF = 0x0a;
/** Printers hold a picture in memory before they print it; cheap ones have little. */
const BAND_ROWS = 128;
/** Brings the last row past the edge at which paper is torn off where there is no cutter. */
const FINAL_FEED_ROWS = 3;

/** Resets a printer and prints nothing. */
export const INITIALIZE = Uint8Array.of(ESC, 0x40);
const CENTRE = [ESC, 0x61, 1];
const bold = (on: boolean) => [ESC, 0x45, on ? 1 : 0];
const tall = (on: boolean) => [GS, 0x21, on ? 1 : 0];
const feed = (rows: number) => [ESC, 0x64, rows];
const CUT = [GS, 0x56, 66, 0];

/** Draws a row that has letters beyond the printer's own. */
type DrawRow = (row: TextRow, columns: number) => Bitmap;

/** Full width, so that a centring printer keeps the columns below each other. */
function textBytes({ parts }: TextRow, columns: number): Uint8Array {
  const row = new Uint8Array(columns + 1).fill(0x20);
  for (const { column, text } of parts) {
    for (let at = 0; at < text.length; at++) row[column + at] = text.charCodeAt(at);
  }
  row[columns] = LF;
  return row;
}

function pictureBytes(bitmap: Bitmap): Uint8Array[] {
  const bands: Uint8Array[] = [];
  const stride = Math.ceil(bitmap.width / 8);
  for (let top = 0; top < bitmap.height; top += BAND_ROWS) {
    const rows = Math.min(BAND_ROWS, bitmap.height - top);
    bands.push(Uint8Array.of(GS, 0x76, 0x30, 0, stride & 255, stride >> 8, rows & 255, rows >> 8));
    bands.push(packRows(bitmap, top, rows));
  }
  return bands;
}

/**
 * The bytes that print a ticket. Rows in plain ASCII go as the printer's own text, everything else as a picture of the
 * row: printers disagree about code pages, and none of them has the scripts of India.
 */
export async function encode(lines: readonly Line[], columns: number, drawRow: DrawRow): Promise<Uint8Array> {
  const pieces: Uint8Array[] = [INITIALIZE, Uint8Array.from(CENTRE)];
  const style = { bold: false, tall: false };
  for (const line of lines) {
    if (line.kind === 'picture') {
      pieces.push(...pictureBytes(line.bitmap));
    } else if (line.parts.every((part) => isAscii(part.text))) {
      if (line.bold !== style.bold) pieces.push(Uint8Array.from(bold(line.bold)));
      if (line.tall !== style.tall) pieces.push(Uint8Array.from(tall(line.tall)));
      Object.assign(style, { bold: line.bold, tall: line.tall });
      pieces.push(textBytes(line, columns));
    } else {
      pieces.push(...pictureBytes(drawRow(line, columns)));
    }
    await pauseWhenDue();
  }
  pieces.push(Uint8Array.from([...feed(FINAL_FEED_ROWS), ...CUT]));
  return concat(pieces);
}
