import { files } from '@/platform/files';
import { photos } from '@/platform/photos';
import type { CropArea } from '@/platform/types';

/* Makes an upload of any photo on the device: a square JPEG of one size. */

export interface PickedImageAsset {
  uri: string;
  mimeType: string | null;
  fileName: string | null;
  /** In pixels, as the picker reports them. */
  width?: number | null;
  height?: number | null;
}

const WIDTH = 1200;
const JPEG_QUALITY = 0.82;
const MAX_BYTES = 5 * 1024 * 1024;
/** Sides that differ by no more count as equal. */
const SQUARE_TOLERANCE = 2;

const UNPREPARED = 'Could not prepare photo for upload.';
const UNREADABLE = 'Could not read the selected photo. Try another image.';

/** A part of the app that isn't in this installation. */
export const isMissingPart = (error: unknown): boolean =>
  /native module|cannot find|UnavailabilityError|ERR_UNAVAILABLE|ExponentImagePicker/i.test(
    error instanceof Error ? `${error.name} ${error.message}` : String(error),
  );

const withScheme = (uri: string) => (uri.startsWith('/') ? `file://${uri}` : uri);

/** Fails with a sentence for the user. */
export async function normalizePickedImageForUpload(asset: PickedImageAsset): Promise<PickedImageAsset> {
  const picked = withScheme(asset.uri.trim());
  if (!picked) return asset;
  if (!files.cacheDir) throw new Error(UNPREPARED);
  const source = /^(content|ph|assets-library):\/\//.test(picked)
    ? await copyToCache(picked, `${files.cacheDir}tavolex-upload-stage-${Date.now()}.jpg`)
    : picked;
  const area = squareOf(await sizeOf(source, asset));
  const square = area ? await changed(photos.crop(source, area, 1)) : source;
  const uri = await changed(photos.resize(square, WIDTH, JPEG_QUALITY));
  const { exists, size } = await files.info(uri);
  if (!exists || size === 0) throw new Error(UNREADABLE);
  if (size > MAX_BYTES) throw new Error('Image must be 5 MB or smaller.');
  return { uri, mimeType: 'image/jpeg', fileName: `menu-item-${Date.now()}.jpg` };
}

/** The library gives some photos under addresses that only the file system can read. */
async function copyToCache(from: string, to: string): Promise<string> {
  try {
    await files.copy(from, to).catch(async () => files.writeBase64(to, await files.readBase64(from)));
  } catch {
    throw new Error(UNREADABLE);
  }
  return to;
}

async function sizeOf(uri: string, { width, height }: PickedImageAsset) {
  if (width && height && width > 0 && height > 0) return { width, height };
  try {
    return await photos.imageSize(uri);
  } catch (error) {
    throw error instanceof Error ? error : new Error('Could not read the selected photo.');
  }
}

/** The middle of the picture; null for one that is square already. */
function squareOf({ width, height }: { width: number; height: number }): CropArea | null {
  const side = Math.min(width, height);
  if (side <= 0) throw new Error(UNREADABLE);
  if (Math.abs(width - height) <= SQUARE_TOLERANCE) return null;
  return {
    originX: Math.floor((width - side) / 2),
    originY: Math.floor((height - side) / 2),
    width: side,
    height: side,
  };
}

async function changed(picture: Promise<string>): Promise<string> {
  const uri = await picture.catch((error: unknown) => {
    if (!isMissingPart(error)) throw error;
    throw new Error('This installation of the app cannot process photos. Install the latest version again.');
  });
  if (!uri) throw new Error(UNPREPARED);
  return uri;
}

export async function readNormalizedImageBase64(asset: PickedImageAsset): Promise<string> {
  const { uri } = await normalizePickedImageForUpload(asset);
  return files.readBase64(withScheme(uri));
}

/** What a server takes for a photo of this type; phones also make types that it doesn't know. */
export function normalizeUploadMimeType(type: string | null | undefined): string {
  const text = (type ?? '').trim().toLowerCase();
  return text.startsWith('image/') && !/hei[cf]/.test(text) ? text : 'image/jpeg';
}
