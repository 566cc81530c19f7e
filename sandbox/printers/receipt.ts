/*
 * Turns a finished paper into what a job shows of it: plain text, the contents of its QR codes and
 * a PNG. All three go through the same rows, but only the PNG needs fonts, which come through one
 * typesetter shared by all receipts.
 */
import jsQR from 'jsqr';
import { type Bitmap, createBitmap, draw, stack } from '@/paper/bitmap';
import { encodePng } from '@/paper/png';
import { CELL_WIDTH, Typesetter } from '@/paper/typesetter';
import type { Paper, PrintedRow } from './escposReader';
import { readFontFile } from './fontFiles';

/** Dots across the paper, of the narrow and the wide kind. */
const PAPER_WIDTHS = [384, 576] as const;
const MARGIN = 16;
/** The smallest QR code: 21 modules of 2 dots. */
const SMALLEST_CODE = 42;

const typesetter = new Typesetter(readFontFile);

const widthOf = (row: PrintedRow): number =>
  row.kind === 'text' ? row.text.length * CELL_WIDTH : row.bitmap.width;

export const textOf = ({ rows }: Paper): string =>
  rows
    .map((row) =>
      row.kind === 'text' ? row.text.trimEnd() : `[picture ${row.bitmap.width}x${row.bitmap.height}]`,
    )
    .join('\n')
    .trimEnd();

/**
 * Answers null for a picture that is too small or has no readable code. The decoder wants four
 * bytes a pixel, so a set dot becomes opaque black and an empty one opaque white.
 */
function readCode({ width, height, dots }: Bitmap): string | null {
  if (width < SMALLEST_CODE || height < SMALLEST_CODE) return null;
  const pixels = new Uint8ClampedArray(width * height * 4);
  for (let dot = 0; dot < dots.length; dot++) {
    pixels.fill(dots[dot] ? 0 : 255, dot * 4, dot * 4 + 3);
    pixels[dot * 4 + 3] = 255;
  }
  return jsQR(pixels, width, height, { inversionAttempts: 'dontInvert' })?.data ?? null;
}

/** What the QR codes on the paper say. */
export const codesOf = ({ rows }: Paper): string[] =>
  rows.flatMap((row) => (row.kind === 'picture' ? (readCode(row.bitmap) ?? []) : []));

/** The paper as it came out of the printer. */
export async function pictureOf({ rows }: Paper): Promise<Buffer> {
  // Has to be finished before the rows are drawn, because drawing them doesn't wait for anything.
  await typesetter.prepare('');
  const widest = Math.max(0, ...rows.map(widthOf));
  // The narrowest paper that holds the widest row: 504 dots give 576, and 600 dots, wider than
  // either kind, give 600.
  const paperWidth = PAPER_WIDTHS.find((width) => widest <= width) ?? widest;
  const pictures = rows.map((row) => {
    const picture =
      row.kind === 'picture'
        ? row.bitmap
        : typesetter.drawRow({ ...row, parts: [{ column: 0, text: row.text }] }, row.text.length);
    // Left-aligned rows are drawn onto a line as wide as the paper; centred ones keep their own
    // width and leave their place to the stacking.
    if (row.centred) return picture;
    const line = createBitmap(paperWidth, picture.height);
    draw(line, picture, 0, 0);
    return line;
  });
  const margin = createBitmap(0, MARGIN);
  return Buffer.from(encodePng(stack([margin, ...pictures, margin], paperWidth)));
}
