import type { Bitmap } from '@/paper/bitmap';
import { dither } from '@/paper/dither';
import { base64Decode } from '@/platform/base64';
import { storage } from '@/platform/storage';
import { parseJson } from '@/utils/parseJson';
import { isRecord } from '@/utils/serverValues';
import { withTimeout } from '@/utils/withTimeout';

/** A guest waits for the bill, so a logo that loads slowly is left out. */
const LONGEST_WAIT_MS = 2_500;

/** 20 mm of paper. */
const MOST_ROWS = 160;

const logos = new Map<string, Promise<Bitmap>>();

/** Where the last logo is kept, for bills that are printed after a start without internet. */
const KEPT = 'tavolex-bill-logo-v1';

/** The logo in dots, at most so many wide; null when it can't be had in time and isn't kept. */
export async function loadLogo(address: string, maxDots: number): Promise<Bitmap | null> {
  const key = `${address} ${maxDots}`;
  let logo = logos.get(key);
  if (!logo) {
    logo = load(address, maxDots).then((png) => {
      storage.setItem(KEPT, JSON.stringify({ key, png })).catch(() => undefined);
      return dotsOf(png);
    });
    logos.set(key, logo);
    // After a failure the next bill loads it again. If it was only slow, the next bill has it.
    logo.catch(() => logos.delete(key));
  }
  return withTimeout(logo, LONGEST_WAIT_MS, () => new Error('The logo takes too long')).catch(() =>
    keptLogo(key).catch(() => null),
  );
}

async function keptLogo(key: string): Promise<Bitmap | null> {
  const kept = parseJson(await storage.getItem(KEPT));
  return isRecord(kept) && kept.key === key ? dotsOf(String(kept.png)) : null;
}

/** A small PNG file, in Base64. */
async function load(address: string, maxDots: number): Promise<string> {
  if (!/^https?:\/\//i.test(address)) throw new Error('A logo comes from a web server');
  const { manipulateAsync, SaveFormat } = await import('expo-image-manipulator');
  const options = { format: SaveFormat.PNG, base64: true };
  let picture = await manipulateAsync(address, [{ resize: { width: maxDots } }], options);
  if (picture.height > MOST_ROWS) {
    picture = await manipulateAsync(picture.uri, [{ resize: { height: MOST_ROWS } }], options);
  }
  return picture.base64!;
}

async function dotsOf(png: string): Promise<Bitmap> {
  const { readPng } = await import('@/paper/readPng');
  return dither(readPng(base64Decode(png)));
}
