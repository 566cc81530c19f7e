import { setImmediate as pause } from 'node:timers/promises';
import { promisify } from 'node:util';
import { deflate } from 'node:zlib';
import { pngFile } from '@/paper/png';
import { fixedRandom } from './seeding';
import type { ServedFile } from './world';

/** Red, green and blue from 0 to 255; what lies beyond is cut off. */
export type Colour = [red: number, green: number, blue: number];

interface Relief {
  /** How far it throws its shadow, in pixels. */
  height?: number;
  /** How much darker its edge is than its middle, 0 to 1. */
  round?: number;
  /** How uneven its surface is, 0 to 1. */
  rough?: number;
}

export interface Painter {
  /** Lies on everything that was there before. */
  disc(x: number, y: number, radius: number, colour: Colour, relief: Relief): void;
}

const compress = promisify(deflate);

/** Grain on the surface of things: a square of random shades that repeats. */
const grainSize = 128;
const grain = Float32Array.from({ length: grainSize * grainSize }, fixedRandom(99));
const grainAt = (x: number, y: number) =>
  grain[(y & (grainSize - 1)) * grainSize + (x & (grainSize - 1))]! - 0.5;

/** Uneven in large spots and in small ones. */
const unevenness = (x: number, y: number) => grainAt(x >> 3, y >> 3) * 0.5 + grainAt(x >> 1, y >> 1) * 0.5;

/**
 * A square PNG that looks and weighs like a photo. It takes some hundredths of a second, in steps between which others
 * get their turn.
 */
export async function canvas(
  size: number,
  ground: Colour,
  draw: (painter: Painter) => void,
): Promise<Buffer> {
  const pixels = new Uint8ClampedArray(size * size * 3);
  const steps: (() => void)[] = [];

  function disc(
    ...[x, y, radius, colour, { height = 0, round = 0, rough = 0 }]: Parameters<Painter['disc']>
  ) {
    const reach = radius + height + 1;
    const [left, right] = [Math.max(0, Math.floor(x - reach)), Math.min(size - 1, Math.ceil(x + reach))];
    const [top, bottom] = [Math.max(0, Math.floor(y - reach)), Math.min(size - 1, Math.ceil(y + reach))];
    for (let row = top; row <= bottom; row += 1) {
      for (let column = left; column <= right; column += 1) {
        const [dx, dy] = [column - x, row - y];
        const far = Math.hypot(dx, dy);
        const at = (row * size + column) * 3;
        // The edge is one pixel wide; without that it would look cut out.
        const cover = Math.min(1, Math.max(0, radius + 0.5 - far));
        if (height > 0 && cover < 1) {
          const behind = radius + height * 0.7 - Math.hypot(dx - height * 0.4, dy - height * 0.5);
          const shade = 1 - 0.45 * Math.min(1, Math.max(0, behind / height));
          for (let part = 0; part < 3; part += 1) pixels[at + part]! *= shade;
        }
        if (cover === 0) continue;
        // The light comes from the upper left.
        const slope = round === 0 ? 0 : round * ((far / radius) ** 2 * 0.6 + ((dx + dy) / radius) * 0.25);
        const light = 1 - slope + (rough === 0 ? 0 : rough * unevenness(column, row));
        for (let part = 0; part < 3; part += 1) {
          pixels[at + part] = pixels[at + part]! * (1 - cover) + colour[part]! * light * cover;
        }
      }
    }
  }

  for (let row = 0, at = 0; row < size; row += 1) {
    for (let column = 0; column < size; column += 1) {
      const light = 1 + 0.18 * grainAt(column >> 6, row >> 1) - ((row + column) / size) * 0.12;
      for (let part = 0; part < 3; part += 1, at += 1) pixels[at] = ground[part]! * light;
    }
    if (row % 60 === 59) await pause();
  }
  draw({ disc: (...what) => steps.push(() => disc(...what)) });
  for (const [index, step] of steps.entries()) {
    step();
    if (index % 40 === 0) await pause();
  }

  const rows = Buffer.alloc(size * (size * 3 + 1));
  for (let row = 0, at = 0, out = 0; row < size; row += 1) {
    // The filter of the row: each pixel is stored as the difference from the one on its left.
    rows[out++] = 1;
    const before = [0, 0, 0];
    for (let column = 0; column < size; column += 1) {
      // What a camera adds: without it the file would be far smaller than a photo's.
      const noise = Math.round(grainAt(column, row) * 5);
      for (let part = 0; part < 3; part += 1) {
        const value = Math.min(255, Math.max(0, pixels[at++]! + noise));
        rows[out++] = value - before[part]!;
        before[part] = value;
      }
    }
    if (row % 60 === 59) await pause();
  }
  const redGreenBlue = { bitDepth: 8, colourType: 2 };
  const content = await compress(rows, { level: 1 });
  return Buffer.from(pngFile({ width: size, height: size }, redGreenBlue, content));
}

const drawn = new Map<string, Promise<Buffer>>();

/** A picture for `World.files` that is drawn when somebody looks at it for the first time, and once in a process. */
export const drawnFile = (name: string, draw: () => Promise<Buffer>): ServedFile => ({
  mime: 'image/png',
  bytes() {
    const picture = drawn.get(name) ?? draw();
    drawn.set(name, picture);
    return picture;
  },
});
