import { randomUUID } from 'node:crypto';
import type { UploadedFile } from './route';
import type { World } from './world';

export const maxPictureBytes = 10 * 1024 * 1024;

/** What a file really is, by its first bytes; undefined for anything but a JPEG, PNG or WebP picture. */
export function pictureMime(bytes: Buffer): UploadedFile['mime'] | undefined {
  const start = bytes.toString('latin1', 0, 12);
  if (start.startsWith('\xff\xd8\xff')) return 'image/jpeg';
  if (start.startsWith('\x89PNG\r\n\x1a\n')) return 'image/png';
  if (start.startsWith('RIFF') && start.endsWith('WEBP')) return 'image/webp';
  return undefined;
}

/** Keeps a picture under a name of the server's own making and gives its path from the root. */
export function storePicture(world: World, folder: 'menu' | 'logos' | 'people', file: UploadedFile): string {
  const path = `/uploads/${folder}/${randomUUID()}.${file.mime.slice('image/'.length)}`;
  world.files.set(path, file);
  return path;
}
