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

const dotSize = 24;
const size = 300;

/** Stands for a photo: a coloured square with the dish's first letter. */
export function letterTile(name: string, number: number): Buffer {
  const rows = letters[name.charAt(0)] ?? [];
  const colour = colours[number % colours.length]!;
  const left = (size - 5 * dotSize) / 2;
  const top = (size - 7 * dotSize) / 2;
  const pixels = new Uint8Array(size * size * 3);
  for (let y = 0; y < size; y += 1) {
    const row = rows[Math.floor((y - top) / dotSize)];
    for (let x = 0; x < size; x += 1) {
      const isLetter = row?.[Math.floor((x - left) / dotSize)] === '#';
      pixels.set(isLetter ? [255, 255, 255] : colour, (y * size + x) * 3);
    }
  }
  return encodePng(size, size, pixels);
}
