/*
 * Builds small PNG files by filtering known pixels as an encoder would, then checks that `readPng`
 * undoes this and turns colour and opacity into light. The ten rows go through filters 0 to 4
 * twice. The dither test needs no file: it feeds even greys straight to `dither` and counts dots.
 */
import { deflateSync } from 'node:zlib';
import { dither } from './dither';
import { readPng } from './readPng';

const WIDTH = 7;
const HEIGHT = 10;

/** A colour type 6 file whose rows take turns with the five filters. */
function pngOf(pixelAt: (x: number, y: number) => number[]): Uint8Array {
  const stride = WIDTH * 4;
  const raw = Buffer.from(
    Array.from({ length: WIDTH * HEIGHT }, (_, dot) => pixelAt(dot % WIDTH, Math.floor(dot / WIDTH))).flat(),
  );
  const at = (x: number, y: number) => (x < 0 || y < 0 ? 0 : raw[y * stride + x]!);
  const rows = Array.from({ length: HEIGHT }, (_, y) => [
    y % 5,
    ...Array.from({ length: stride }, (_byte, x) => {
      const [left, above, corner] = [at(x - 4, y), at(x, y - 1), at(x - 4, y - 1)];
      // The sort is stable, so on a tie left wins over above, and above over corner, as in
      // `nearest`.
      const byDistance = [left, above, corner].sort(
        (a, b) => Math.abs(left + above - corner - a) - Math.abs(left + above - corner - b),
      );
      // Differences wrap at 256, as the reader's byte array does when it adds the guess back: 0
      // less a guess of 36 is stored as 220.
      return (at(x, y) - [0, left, above, (left + above) >> 1, byDistance[0]!][y % 5]!) & 255;
    }),
  ]);
  // 8 bytes of signature and 25 of the IHDR chunk. Signature and checksum stay zero, since
  // `readPng` looks at neither.
  const header = Buffer.alloc(33);
  header.writeUInt32BE(13, 8);
  header.write('IHDR', 12, 'latin1');
  header.writeUInt32BE(WIDTH, 16);
  header.writeUInt32BE(HEIGHT, 20);
  header.set([8, 6, 0, 0, 0], 24);
  const data = deflateSync(Buffer.from(rows.flat()));
  const chunk = Buffer.alloc(data.length + 12);
  chunk.writeUInt32BE(data.length, 0);
  chunk.write('IDAT', 4, 'latin1');
  data.copy(chunk, 8);
  return Buffer.concat([header, chunk]);
}

test('colours turn into shades, and what is transparent stays white', () => {
  const { width, height, light } = readPng(pngOf((x, y) => [x * 36, x * 36, x * 36, y < 5 ? 255 : 0]));
  expect([width, height]).toEqual([WIDTH, HEIGHT]);
  for (let y = 0; y < HEIGHT; y++) {
    for (let x = 0; x < WIDTH; x++) expect(light[y * WIDTH + x]).toBeCloseTo(y < 5 ? (x * 36) / 255 : 1);
  }
});

test('a shade becomes as many dots as it is dark', () => {
  const inkOf = (light: number) =>
    dither({ width: 40, height: 40, light: new Float32Array(1600).fill(light) }).dots.filter(Boolean).length /
    1600;
  expect([0, 1].map(inkOf)).toEqual([1, 0]);
  expect(inkOf(0.75)).toBeCloseTo(0.25, 1);
});

test('other files are refused', () => {
  const palette = pngOf(() => [0, 0, 0, 0]);
  // Byte 25 holds the colour type; 3 has no entry in `SAMPLES_PER_DOT`, so `readPng` throws before
  // it unpacks anything.
  palette[25] = 3;
  expect(() => readPng(palette)).toThrow('not supported');
});
