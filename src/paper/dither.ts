import { type Bitmap, createBitmap } from './bitmap';
import type { GreyPicture } from './readPng';

/** Shades become patterns of dots: what a dot gets wrong is passed on to its neighbours. */
export function dither({ width, height, light }: GreyPicture): Bitmap {
  const bitmap = createBitmap(width, height);
  const rest = Float32Array.from(light);
  for (let at = 0; at < rest.length; at++) {
    const isBlack = rest[at]! < 0.5;
    if (isBlack) bitmap.dots[at] = 1;
    const error = rest[at]! - (isBlack ? 0 : 1);
    const x = at % width;
    if (x < width - 1) rest[at + 1]! += (error * 7) / 16;
    // Past the last row there is nothing to write to, which a typed array allows.
    if (x > 0) rest[at + width - 1]! += (error * 3) / 16;
    rest[at + width]! += (error * 5) / 16;
    if (x < width - 1) rest[at + width + 1]! += error / 16;
  }
  return bitmap;
}
