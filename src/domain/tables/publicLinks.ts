import { appInfo } from '@/platform/appInfo';
import { qr } from '@/platform/qr';

/* The pages on which guests order, and the pictures that lead there. */

export const CUSTOMER_ORDER_BASE = appInfo.orderingSite.replace(/\/$/, '');

/** '' without a slug. */
export function buildPublicStoreUrl(slug: string | null | undefined): string {
  const name = (slug ?? '').trim().toLowerCase();
  return name && `${CUSTOMER_ORDER_BASE}/store/${encodeURIComponent(name)}`;
}

/** '' without a restaurant. */
export function buildCounterQrUrl(restaurantId: string | null | undefined): string {
  const id = (restaurantId ?? '').trim();
  return id && `${CUSTOMER_ORDER_BASE}/qr/global/${encodeURIComponent(id)}`;
}

export const buildTableQrUrl = (tableId: string): string =>
  `${CUSTOMER_ORDER_BASE}/table/${encodeURIComponent(tableId)}`;

/** The address of a PNG picture. Where no service draws them, the picture itself is in the address. */
export const buildQrCodeImageUrl = (text: string, sizePx = 512): string =>
  appInfo.qrImageService
    ? `${appInfo.qrImageService}/v1/create-qr-code/?size=${sizePx}x${sizePx}&data=${encodeURIComponent(text)}`
    : `data:image/png;base64,${qr.qrPngBase64(text, sizePx)}`;
