import type { Bitmap } from '@/paper/bitmap';
import { dither } from '@/paper/dither';
import { base64Decode } from '@/platform/base64';
import { withTimeout } from '@/utils/withTimeout';

/** A guest waits for the bill, so a logo that loads slowly is left out. */
const LONGEST_WAIT_MS = 2_500;

/** 20 mm of paper. */
const MOST_ROWS = 160;

const logos = new Map<string, Promise<Bitmap>>();

/** The logo in dots, at most so many wide; null when it can't be had in time. */
export async function loadLogo(address: string, maxDots: number): Promise<Bitmap | null> {
  const key = `${address} ${maxDots}`;
  let logo = logos.get(key);
  if (!logo) {
    logo = convert(address, maxDots);
    logos.set(key, logo);
    // After a failure the next bill loads it again. If it was only slow, the next bill has it.
    logo.catch(() => logos.delete(key));
  }
  return withTimeout(logo, LONGEST_WAIT_MS, () => new Error('The logo takes too long')).catch(() => null);
}

async function convert(address: string, maxDots: number): Promise<Bitmap> {
  if (!/^https?:\/\//i.test(address)) throw new Error('A logo comes from a web server');
  const { manipulateAsync, SaveFormat } = await import('expo-image-manipulator');
  const options = { format: SaveFormat.PNG, base64: true };
  let picture = await manipulateAsync(address, [{ resize: { width: maxDots } }], options);
  if (picture.height > MOST_ROWS) {
    picture = await manipulateAsync(picture.uri, [{ resize: { height: MOST_ROWS } }], options);
  }
  const { readPng } = await import('@/paper/readPng');
  return dither(readPng(base64Decode(picture.base64!)));
}
