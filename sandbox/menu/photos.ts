import { ApiError } from '../core/errors';
import { maxPictureBytes, pictureMime, storePicture } from '../core/pictures';
import type { UploadedFile } from '../core/route';
import { isoTime } from '../core/time';
import type { World } from '../core/world';
import type { Dish } from './types';

/** Clients tell a photo that failed from other faults by this very message, and show `error`. */
export const refusePhoto = (reason: string): ApiError =>
  new ApiError(500, 'PHOTO_FAILED', 'Image processing failed', { error: reason });

/** A photo inside JSON, as Base64. */
export function readPhoto(imageData: string): UploadedFile {
  const bytes = Buffer.from(imageData.replace(/^data:[^,]*,/, ''), 'base64');
  const mime = pictureMime(bytes);
  if (!mime) throw refusePhoto('Please choose a JPEG, PNG or WebP picture.');
  if (bytes.length > maxPictureBytes) throw refusePhoto('The picture is too large.');
  return { bytes, mime };
}

/** The picture members of a dish after a save; a new photo takes the place of the old one. */
export function photoMembers(
  world: World,
  old: string | undefined,
  photo: UploadedFile | undefined,
  isCleared: boolean | undefined,
): Pick<Dish, 'image' | 'imageUpdatedAt'> {
  if (!photo && !isCleared) return {};
  if (old) world.files.delete(old);
  const imageUpdatedAt = isoTime(world.now());
  return { image: photo && storePicture(world, 'menu', photo), imageUpdatedAt };
}
