/*
 * Holds the state and actions behind the review QR card. The code lives in the query cache under
 * `REVIEW_QR`, while bills use a separately stored link, and much of the work here is keeping the
 * two in step. A renewal writes the new code to the cache, then drops the stored link and loads it
 * afresh. Download and sharing start from the cached code.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { useWrite } from '@/components/useWrite';
import { showToastDone } from '@/domain/notifications/toastStore';
import { clearGlobalReviewQrCache, getGlobalRestaurantReviewQrUrl } from '@/domain/printing/billReviewQr';
import { type RestaurantReviewQr, regenerateRestaurantReviewQr } from '@/domain/reviews/api';
import { REVIEW_QR, useReviewQr } from '@/domain/reviews/useReviews';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { dialogs } from '@/platform/dialogs';
import { files } from '@/platform/files';
import { qr } from '@/platform/qr';
import { share } from '@/platform/share';
import { shareFile } from '@/platform/shareFile';
import { getErrorMessage } from '@/server/http/errors';
import { isRecord, readText } from '@/utils/serverValues';

const TITLE = 'Reviews';
/** Large enough for a sharp print on a poster. */
const PICTURE_PX = 1024;

/** The QR code that leads guests to the restaurant's review form. */
export function useRestaurantCode() {
  const client = useQueryClient();
  const code = useReviewQr();
  const renewal = useWrite();
  const isOnBills = usePosSettingsStore((store) => store.printReviewQrOnBill);
  const setOnBills = usePosSettingsStore((store) => store.setPrintReviewQrOnBill);
  const url = code.data?.url;
  // Runs again when the switch is turned on or the link changes, so a renewal also leads here.
  useEffect(() => {
    if (isOnBills) void keepLinkOfBills(url);
  }, [isOnBills, url]);

  const renew = () =>
    renewal.write({
      body: null,
      async send() {
        try {
          // Puts the answer straight into the cache, so the card shows the new code without
          // another request.
          client.setQueryData(REVIEW_QR, await regenerateRestaurantReviewQr());
        } catch (error) {
          // The server may have renewed the code although its answer failed.
          void code.refetch();
          // Without this, `send` would resolve and the failure would pass for a finished renewal.
          throw error;
        } finally {
          // Done after a failure too, as the old link may already be void. Clearing is awaited so
          // that it can't wipe the link loaded next; that load runs on its own and doesn't hold up
          // the renewal.
          await clearGlobalReviewQrCache();
          void getGlobalRestaurantReviewQrUrl(true);
        }
      },
      title: TITLE,
      failed: 'Could not regenerate QR',
      done: 'Review QR ready',
    });

  const download = async () => {
    // `refetch` reports a failure in its result and doesn't throw by default, so the error is read
    // from there.
    const { data, error } = code.data ? code : await code.refetch();
    if (data) await sharePicture(data.url);
    else await dialogs.alert(TITLE, getErrorMessage(error) || 'Could not load review QR');
  };

  return {
    url,
    /** Why no code can be shown, or null. */
    fault: code.isError && !url ? getErrorMessage(code.error) || 'Could not load review QR' : null,
    isBusy: code.isLoading || renewal.busy,
    isRenewing: renewal.busy,
    isOnBills,
    setOnBills,
    reload: code.refetch,
    renew,
    download,
    shareLink: () => code.data && shareLink(code.data),
  };
}

/** Bills have a stored link. If another device has renewed the code, that link leads nowhere: load the new one. */
async function keepLinkOfBills(url: string | undefined): Promise<void> {
  const kept = await getGlobalRestaurantReviewQrUrl();
  // Nothing is loaded while either link is unknown or when both are equal.
  if (kept && url && kept !== url) await getGlobalRestaurantReviewQrUrl(true);
}

async function sharePicture(url: string): Promise<void> {
  // A failed check counts as "no files". Then the link is shared as text, and a failure of that is
  // ignored.
  if (!(await share.fileAvailable().catch(() => false))) {
    await share.text({ message: url, url }).catch(() => undefined);
    return;
  }
  const failed = 'Could not export QR image';
  const shared = await shareFile({
    name: 'tavolex-review-qr.png',
    mimeType: 'image/png',
    dialogTitle: 'Save review QR',
    failed,
    write: (uri) => files.writeBase64(uri, qr.qrPngBase64(url, PICTURE_PX)),
  });
  if (shared.ok) showToastDone({ title: 'QR image ready — save or print' });
  else await dialogs.alert(TITLE, failed);
}

async function shareLink({ url, restaurant }: RestaurantReviewQr): Promise<void> {
  // The restaurant comes from the server unchecked, so its shape is tested before the name is
  // read.
  const name = (isRecord(restaurant) && readText(restaurant.name)) || 'our restaurant';
  await share
    .text({ message: `Share your feedback for ${name}:\n${url}`, url })
    .catch(() => dialogs.alert(TITLE, 'Could not share link'));
}
