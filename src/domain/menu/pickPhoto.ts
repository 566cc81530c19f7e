import { appInfo } from '@/platform/appInfo';
import { dialogs } from '@/platform/dialogs';
import { photos } from '@/platform/photos';
import { isMissingPart, normalizePickedImageForUpload, type PickedImageAsset } from './squarePhoto';

interface Options {
  /** Called when a photo is chosen and its preparation begins. */
  onProcessing?: () => void;
  /** Told to whoever refuses access to the photos. */
  denied?: string;
}

const tell = (message: string) => void dialogs.alert('Photos', message, [{ text: 'OK' }]);

/** Lets the user choose a photo and makes it ready for an upload. Null without one: what failed has been told by then. */
export async function pickSquareImageAssetFromLibrary({
  onProcessing,
  denied = 'Allow photo library access to choose a photo.',
}: Options = {}): Promise<PickedImageAsset | null> {
  try {
    if (!(await photos.requestLibrary())) {
      tell(denied);
      return null;
    }
    const picked = await photos.pickImage({ quality: 0.9 });
    const uri = picked.cancelled ? '' : picked.uri.trim();
    if (picked.cancelled || !uri) return null;
    onProcessing?.();
    return await normalizePickedImageForUpload({ ...picked, uri });
  } catch (error) {
    tell(
      isMissingPart(error)
        ? `Photos cannot be chosen in this installation of the app. Get the latest version from ${appInfo.downloadPage}`
        : 'Could not open your photo library. Try again.',
    );
    return null;
  }
}

/** The same for whoever needs the address only. */
export async function pickSquareImageFromLibrary(options?: Options): Promise<string | null> {
  return (await pickSquareImageAssetFromLibrary(options))?.uri ?? null;
}
