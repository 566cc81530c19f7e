/*
 * Picks a photo from the library, measures it, and crops or resizes it. The Expo modules are
 * loaded on demand inside the methods, and both ways of changing a photo share one helper that
 * resolves to the new file's address.
 */
import { Image } from 'react-native';
import type { CropArea, Photos } from './types';

type Change = { crop: CropArea } | { resize: { width: number } };

/**
 * The result is a JPEG whatever came in, so transparency is lost.
 */
async function change(uri: string, step: Change, quality: number): Promise<string> {
  const { manipulateAsync, SaveFormat } = await import('expo-image-manipulator');
  return (await manipulateAsync(uri, [step], { compress: quality, format: SaveFormat.JPEG })).uri;
}

export const photos: Photos = {
  async requestLibrary() {
    const { requestMediaLibraryPermissionsAsync } = await import('expo-image-picker');
    return (await requestMediaLibraryPermissionsAsync()).granted;
  },
  async pickImage({ quality }) {
    const { launchImageLibraryAsync } = await import('expo-image-picker');
    const { assets } = await launchImageLibraryAsync({ mediaTypes: 'images', quality });
    const picked = assets?.[0];
    // A closed picker gives null for its assets; an empty list counts as cancelled too.
    if (!picked) return { cancelled: true };
    // A width or height of 0 becomes null as well, hence `||` there instead of `??`.
    return {
      cancelled: false,
      uri: picked.uri,
      mimeType: picked.mimeType ?? null,
      fileName: picked.fileName ?? null,
      width: picked.width || null,
      height: picked.height || null,
    };
  },
  imageSize: (uri) =>
    new Promise((resolve, reject) => {
      // With callbacks, since react-native-web gives no promise.
      Image.getSize(uri, (width, height) => resolve({ width, height }), reject);
    }),
  crop: (uri, area, quality) => change(uri, { crop: area }, quality),
  // With the width alone given, the height follows in proportion.
  resize: (uri, width, quality) => change(uri, { resize: { width } }, quality),
};
