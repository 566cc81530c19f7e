/*
 * Paints a letter from a dot pattern into a buffer of three bytes a pixel, row by row from the
 * top, and encodes that as a PNG.
 */
import { encodePng } from '../core/png';

/** The first letters of the pictured sample dishes, 5 dots wide and 7 high. */
const letters: Record<string, string[]> = {
  B: ['####.', '#...#', '#...#', '####.', '#...#', '#...#', '####.'],
  C: ['.####', '#....', '#....', '#....', '#....', '#....', '.####'],
  D: ['####.', '#...#', '#...#', '#...#', '#...#', '#...#', '####.'],
  M: ['#...#', '##.##', '#.#.#', '#.#.#', '#...#', '#...#', '#...#'],
  P: ['####.', '#...#', '#...#', '####.', '#....', '#....', '#....'],
};

const colours = [
  [180, 83, 9],
  [153, 27, 27],
  [22, 101, 52],
  [30, 64, 175],
  [107, 33, 168],
];

const dotSize = 12;
const size = 150;

/** Stands for a photo: a coloured square with the dish's first letter. */
export function letterTile(name: string, number: number): Buffer {
  // Without a pattern for the first character, lower-case ones included, the square stays plain.
  const rows = letters[name.charAt(0)] ?? [];
  const colour = colours[number % colours.length]!;
  // (150 - 60) / 2 = 45 pixels at the left and (150 - 84) / 2 = 33 at the top. Both must be whole,
  // as byte offsets are made of them.
  const left = (size - 5 * dotSize) / 2;
  const top = (size - 7 * dotSize) / 2;
  const pixels = Buffer.alloc(size * size * 3, Uint8Array.from(colour));
  rows.forEach((row, y) => {
    for (let x = 0; x < row.length; x += 1) {
      if (row[x] !== '#') continue;
      for (let line = 0; line < dotSize; line += 1) {
        // The first dot's first line starts at (33 * 150 + 45) * 3 = 14985 and fills 36 bytes, 12
        // white pixels.
        const at = ((top + y * dotSize + line) * size + left + x * dotSize) * 3;
        pixels.fill(255, at, at + dotSize * 3);
      }
    }
  });
  return encodePng(size, size, pixels);
}
