/*
 * Draws texts with `qrPng`, unpacks the file by hand into RGBA pixels and has jsQR scan them, so
 * that drawing, packing and text encoding are checked together.
 */
import { inflateSync } from 'node:zlib';
import jsQR from 'jsqr';
import { qrPng } from './qrBitmap';

/** The pixels of a PNG as `encodePng` writes it: one bit for each, a set one is white. */
function readPng(png: Buffer): { width: number; pixels: Uint8ClampedArray } {
  const width = png.readUInt32BE(16);
  const rows = inflateSync(png.subarray(png.indexOf('IDAT') + 4));
  const stride = 1 + Math.ceil(width / 8);
  const pixels = new Uint8ClampedArray(width * width * 4).fill(255);
  for (let index = 0; index < width * width; index += 1) {
    const [x, y] = [index % width, Math.floor(index / width)];
    const isWhite = (rows[y * stride + 1 + (x >> 3)]! >> (7 - (x & 7))) & 1;
    // Red, green and blue turn black; alpha keeps its 255 from the first fill.
    if (!isWhite) pixels.fill(0, index * 4, index * 4 + 3);
  }
  return { width, pixels };
}

test.each([
  ['https://order.tavolex.example/store/chandanvela-rasoi', 300],
  ['upi://pay?pa=chandanvela@sandbox&pn=चंदनवेला&am=12.50', 100],
])('a scanner reads "%s" at %i pixels', (text, size) => {
  const { width, pixels } = readPng(Buffer.from(qrPng(text, size)!));
  expect(width).toBe(size);
  const read = jsQR(pixels, width, width);
  // Bytes are compared because `qrBitmap` puts UTF-8 into the code, one byte for each character it
  // hands over.
  expect(Buffer.from(read!.binaryData).toString()).toBe(text);
});
