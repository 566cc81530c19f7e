/*
 * Reads the codes of `qrPicture` back with jsQR, at two sizes, one text with Hindi letters.
 */
import { inflateSync } from 'node:zlib';
import jsQR from 'jsqr';
import { qrPicture } from './qrPicture';

/** The pixels of a PNG as `encodePng` writes it. */
function readPng(png: Buffer): { width: number; pixels: Uint8ClampedArray } {
  const width = png.readUInt32BE(16);
  const height = png.readUInt32BE(20);
  // Inflating stops at the end of the packed data, so the checksum and IEND behind it do no harm.
  const rows = inflateSync(png.subarray(png.indexOf('IDAT') + 4));
  const pixels = new Uint8ClampedArray(width * height * 4);
  for (let index = 0; index < width * height; index += 1) {
    // A row is one filter byte longer than its pixels. At width 300, index 301 is row 1, column 1:
    // 901 + 1 + 3 = byte 905.
    const at = Math.floor(index / width) * (width * 3 + 1) + 1 + (index % width) * 3;
    pixels.set([...rows.subarray(at, at + 3), 255], index * 4);
  }
  return { width, pixels };
}

test.each([
  ['https://order.tavolex.example/store/chandanvela-rasoi', 300],
  ['upi://pay?pa=chandanvela@sandbox&pn=चंदनवेला&am=12.50', 100],
])('a scanner reads "%s" at %i pixels', (text, size) => {
  const { width, pixels } = readPng(qrPicture(text, size));
  expect(width).toBe(size);
  const read = jsQR(pixels, width, width);
  expect(Buffer.from(read!.binaryData).toString()).toBe(text);
});
