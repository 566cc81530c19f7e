import type { CartLine } from '@/domain/orders/types';

/** As the device and the server keep a line: a dish's picture can be megabytes of text, and the menu has it anyway. */
export function withoutPictures(line: CartLine): CartLine {
  const { image, imageUrl, imagePath, thumbnailUrl, thumbnail, photo, coverImage, ...menuItem } =
    line.menuItem;
  return { ...line, menuItem };
}
