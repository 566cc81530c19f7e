import { files } from '@/platform/files';
import { ids } from '@/platform/ids';
import { resolveRemoteMediaUri } from '@/server/http/mediaUrl';
import { isRecord, readText } from '@/utils/serverValues';
import type { MenuItem } from './types';

const IMAGE_FIELDS = [
  'image',
  'imageUrl',
  'imagePath',
  'thumbnailUrl',
  'thumbnail',
  'photo',
  'coverImage',
] as const;

function textOfImage(value: unknown): string {
  return readText(isRecord(value) ? (value.url ?? value.secure_url ?? value.src ?? value.href) : value);
}

/** What the dish says about its picture: an address, a path of the server or the picture itself. '' without one. */
export function pickMenuItemImageRaw(item: MenuItem | null | undefined): string {
  for (const field of IMAGE_FIELDS) {
    const value = item?.[field];
    const found = Array.isArray(value) ? value.map(textOfImage).find(Boolean) : textOfImage(value);
    if (found) return found;
  }
  return '';
}

/** The dish's picture with its version: an exchanged picture can have the old address. */
export function menuItemImageRef(item: MenuItem | null | undefined): string {
  const image = pickMenuItemImageRaw(item);
  const version = String(item?.imageUpdatedAt ?? '').trim();
  return image && version ? `${image}#v=${version}` : image;
}

/** An address that can be loaded, or ''. */
export function resolveMenuImageUrl(ref: unknown): string {
  const text = readText(ref);
  if (/^(https?:\/\/|data:|blob:)/i.test(text)) return text;
  return text && (resolveRemoteMediaUri(text) ?? '');
}

/** Tells one picture from another. */
export function menuImageFingerprint(ref: string): string {
  if (ref.startsWith('data:')) return `b64-${ref.length}-${ref.slice(-64)}`;
  const path = /^[a-z][a-z0-9+.-]*:\/\/[^/?#]*(\/[^?#]*)/i.exec(ref)?.[1];
  return path ?? ref.slice(0, 120);
}

const withoutVersion = (ref: string) => ref.split('#', 1)[0]!.trim();

/**
 * What an image view loads: '' without a picture, null for a picture inside the record, which has to be written to a file
 * first. The address names picture and version, so that caches may keep what they have and still show an exchanged one.
 */
export function remoteImageUri(ref: string): string | null {
  const source = withoutVersion(ref);
  const uri = resolveMenuImageUrl(source);
  if (uri.startsWith('data:')) return null;
  if (!uri || uri.startsWith('blob:')) return uri;
  const name = menuImageFingerprint(source).slice(0, 160) + ref.slice(source.length);
  return `${uri}${uri.includes('?') ? '&' : '?'}mimg=${encodeURIComponent(name)}`;
}

/** The files of pictures that came inside a record, by the picture. */
const written = new Map<string, Promise<string>>();

/** The same for any picture. One inside a record is shown from a file: views are slow with long texts. */
export async function resolveMenuImageUriForDisplay(ref: string): Promise<string> {
  const remote = remoteImageUri(ref);
  if (remote !== null) return remote;
  const picture = withoutVersion(ref);
  const known = await written.get(picture);
  if (known && (await files.info(known).catch(() => null))?.size) return known;
  const writing = writePicture(picture).catch(() => '');
  written.set(picture, writing);
  return (await writing) || picture;
}

async function writePicture(picture: string): Promise<string> {
  // Only a device has files that a view can load.
  if (!files.cacheDir?.startsWith('file:')) return '';
  const type = /^data:([^;,]*)/i.exec(picture)?.[1]?.toLowerCase() ?? '';
  const extension = ['png', 'webp'].find((name) => type.includes(name)) ?? 'jpg';
  const uri = `${files.cacheDir}menu-display-${await ids.sha256Hex(picture)}.${extension}`;
  await files.writeBase64(uri, picture.slice(picture.indexOf(',') + 1));
  return uri;
}
