import qrcode from 'qrcode-generator';
import { type Bitmap, createBitmap, draw } from './bitmap';
import { encodePng } from './png';

/** White modules that scanners need around a code. */
const QUIET_MODULES = 4;

/** A QR code of `dotsPerModule`, smaller where the paper asks for it; null when the text is too long to be read back. */
export function qrBitmap(text: string, dotsPerModule: number, maxWidth: number): Bitmap | null {
  const code = qrcode(0, 'M');
  try {
    // The library takes one byte from each character.
    code.addData(String.fromCharCode(...new TextEncoder().encode(text)));
    code.make();
  } catch {
    // More than any code can hold.
    return null;
  }
  const modules = code.getModuleCount();
  const size = modules + 2 * QUIET_MODULES;
  const scale = Math.min(dotsPerModule, Math.floor(maxWidth / size));
  // Thermal printing runs a little: single dots melt together.
  if (scale < 2) return null;
  const bitmap = createBitmap(size * scale, size * scale);
  const { dots, width } = bitmap;
  for (let row = 0; row < modules; row++) {
    const top = (row + QUIET_MODULES) * scale * width;
    for (let column = 0; column < modules; column++) {
      const left = top + (column + QUIET_MODULES) * scale;
      if (code.isDark(row, column)) dots.fill(1, left, left + scale);
    }
    for (let copy = 1; copy < scale; copy++) dots.copyWithin(top + copy * width, top, top + width);
  }
  return bitmap;
}

/** The code as a square PNG file; null when it has no room for the text. */
export function qrPng(text: string, size: number): Uint8Array | null {
  const code = qrBitmap(text, size, size);
  if (!code) return null;
  // Every module is a whole number of dots; what is left over becomes a wider margin.
  const picture = createBitmap(size, size);
  const margin = Math.floor((size - code.width) / 2);
  draw(picture, code, margin, margin);
  return encodePng(picture);
}
