import { createBillReviewQrUrl, fetchRestaurantReviewQr } from '@/domain/reviews/api';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { appInfo } from '@/platform/appInfo';
import { storage } from '@/platform/storage';
import { devWarn } from '@/platform/telemetry';
import { type AccountStamp, currentAccountStamp, isSameRestaurant } from '@/server/session/accountStamp';
import { isServerId } from '@/utils/ids';
import { isRecord } from '@/utils/serverValues';
import { withTimeout } from '@/utils/withTimeout';

const KEY = 'tavolex_global_review_qr_url';
const DAY_MS = 86_400_000;
/** How long a known link is used while the server doesn't answer. */
const WEEK_MS = 7 * DAY_MS;
/** Shorter than `LONGEST_WAIT_MS`, so that the known link still comes in time for the bill. */
const RENEWAL_WAIT_MS = 2_000;

/** The link of one restaurant: on another's bills it would collect reviews for the wrong one. */
interface KeptLink {
  url: string;
  /** Milliseconds since the epoch. */
  at: number;
  account: AccountStamp;
}

let kept: KeptLink | null = null;

const isUsable = (link: KeptLink | null): link is KeptLink =>
  link !== null && Date.now() - link.at < WEEK_MS && isSameRestaurant(link.account, currentAccountStamp());

async function readStored(): Promise<KeptLink | null> {
  try {
    const link: unknown = JSON.parse((await storage.getItem(KEY)) ?? 'null');
    if (!isRecord(link) || typeof link.url !== 'string' || typeof link.at !== 'number') return null;
    const { reviewLegacyHost } = appInfo;
    if (!link.url || (reviewLegacyHost && link.url.includes(reviewLegacyHost))) return null;
    return link as unknown as KeptLink;
  } catch (error) {
    devWarn('The stored review link is not readable', error);
    return null;
  }
}

/** When to ask again whether the owner has made a new code: the old one leads nowhere then. */
let askAgainAtMs = 0;
/** While the server doesn't answer, only one bill in this time waits for it. */
const SILENT_FOR_MS = 600_000;

/** The restaurant's review link; null when there is none to be had. `force` asks the server. */
export async function getGlobalRestaurantReviewQrUrl(force = false): Promise<string | null> {
  if (force) await clearGlobalReviewQrCache();
  if (!isUsable(kept)) kept = await readStored();
  if (!isUsable(kept)) return askForLink();
  const { url } = kept;
  if (Date.now() < askAgainAtMs) return url;
  askAgainAtMs = Date.now() + SILENT_FOR_MS;
  const tooLate = () => new Error('The review link came too late');
  return (await withTimeout(askForLink(), RENEWAL_WAIT_MS, tooLate).catch(() => null)) ?? url;
}

async function askForLink(): Promise<string | null> {
  const account = currentAccountStamp();
  const code = await fetchRestaurantReviewQr().catch(() => null);
  if (!code || !account) return code?.url ?? null;
  askAgainAtMs = Date.now() + DAY_MS;
  kept = { url: code.url, at: Date.now(), account };
  storage.setItem(KEY, JSON.stringify(kept)).catch((error) => devWarn('The review link was not kept', error));
  return code.url;
}

export async function clearGlobalReviewQrCache(): Promise<void> {
  kept = null;
  await storage.removeItem(KEY).catch((error) => devWarn('The review link was not removed', error));
}

/** The restaurant's link for a bill, else one for its order alone. */
export async function resolveBillReviewQrUrl(orderId: string | null | undefined): Promise<string | null> {
  if (!usePosSettingsStore.getState().printReviewQrOnBill) return null;
  const id = orderId?.trim();
  return (
    (await getGlobalRestaurantReviewQrUrl()) ??
    (isServerId(id) ? await createBillReviewQrUrl(id).catch(() => null) : null)
  );
}

/** The customer doesn't wait longer for the code: a link that comes later is printed on the next bill. */
const LONGEST_WAIT_MS = 2_500;

/** Puts the review link that the settings ask for on a bill, in place of any other. */
export async function withBillReviewQr<Bill extends { reviewQrUrl?: string }>(
  bill: Bill,
  orderId: string | null | undefined,
): Promise<Bill> {
  const { reviewQrUrl: _, ...plain } = bill;
  const url = await withTimeout(
    resolveBillReviewQrUrl(orderId),
    LONGEST_WAIT_MS,
    () => new Error('The review link came too late'),
  ).catch(() => null);
  return { ...plain, ...(url && { reviewQrUrl: url }) } as Bill;
}
