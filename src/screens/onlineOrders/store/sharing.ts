import { showToastFailure } from '@/domain/notifications/toastStore';
import { shareHomeOrderLink } from '@/domain/onlineOrders/homeOrderLink';
import { currentTexts } from '@/i18n/currentTexts';
import { dialogs } from '@/platform/dialogs';
import { type ShareDocumentResult, type ShareResult, shareRemoteImage } from '@/platform/shareFile';

/** Tells the user if a file could not be shared. After a success the share sheet has shown enough. */
export async function tellShared(
  work: Promise<ShareResult | ShareDocumentResult>,
  { title, failed }: { title: string; failed: string },
): Promise<void> {
  const result = await work;
  if (!result.ok) await dialogs.alert(title, result.message || failed);
}

export const sharePicture = (picture: string, name: string): Promise<void> =>
  tellShared(shareRemoteImage(picture, name), { title: 'Download failed', failed: 'Could not save QR' });

/** True if the user has really sent the link. */
export async function shareLink(link: string, restaurantName: string): Promise<boolean> {
  try {
    return await shareHomeOrderLink(link, restaurantName);
  } catch {
    showToastFailure({ title: currentTexts().onlineShareFailed });
    return false;
  }
}
