import { type ShareDocumentResult, type ShareResult, shareHtmlAsPdf } from '@/platform/shareFile';
import { escapeHtml } from '@/utils/escapeHtml';
import { buildQrCodeImageUrl, buildTableQrUrl } from './publicLinks';

/* Sheets to print, with codes that guests scan. */

const page = (title: string, style: string, body: string) => `<!DOCTYPE html>
<html>
<head>
<meta charset="utf-8">
<title>${title}</title>
<style>body { font-family: sans-serif; color: #1c1917; text-align: center; } ${style}</style>
</head>
<body>${body}</body>
</html>`;

interface GlobalPoster {
  restaurantName: string;
  storeUrl: string;
  /** "a5" is made to stand on a counter. */
  size: 'a4' | 'a5';
}

const POSTER_PX = {
  a4: { width: 480, padding: 40, heading: 28, tagline: 15, code: 280, steps: 14 },
  a5: { width: 320, padding: 24, heading: 22, tagline: 13, code: 200, steps: 12 },
};

export function shareGlobalQrPoster(poster: GlobalPoster): Promise<ShareDocumentResult> {
  const { restaurantName, storeUrl, size } = poster;
  const px = size === 'a5' ? POSTER_PX.a5 : POSTER_PX.a4;
  const style = `
    @page { margin: 24px; } body { margin: 24px; }
    .card { box-sizing: border-box; max-width: ${px.width}px; margin: 0 auto; padding: ${px.padding}px;
      border: 1px solid #e7e5e4; border-radius: 16px; }
    h1 { margin: 0 0 8px; font-size: ${px.heading}px; text-transform: capitalize; }
    .tagline { margin: 0 0 20px; font-size: ${px.tagline}px; color: #57534e; }
    .steps { margin: 20px 0; font-size: ${px.steps}px; line-height: 1.7; text-align: left; }
    .link { font-size: 11px; color: #78716c; overflow-wrap: anywhere; }`;
  const html = page(
    'Global QR Poster',
    style,
    `<div class="card">
<h1>${escapeHtml(restaurantName)}</h1>
<p class="tagline">Scan · Browse menu · Order from your phone</p>
<img src="${escapeHtml(buildQrCodeImageUrl(storeUrl, 2 * px.code))}" width="${px.code}" height="${px.code}" alt="Store QR">
<div class="steps">1. Scan this QR with your phone camera<br>2. Pick counter pickup, takeaway, or dine-in<br>3. Pay at counter or online</div>
<div class="link">${escapeHtml(storeUrl)}</div>
</div>`,
  );
  return shareHtmlAsPdf({
    html,
    filename: `${restaurantName}-global-qr-poster`,
    dialogTitle: 'Print Global QR Poster',
  });
}

interface TableCodes {
  restaurantName: string;
  /** In the order in which they are printed. */
  tables: readonly { _id: string; tableNumber: string | number }[];
}

export async function shareTableQrsPdf({
  restaurantName,
  tables,
}: TableCodes): Promise<ShareDocumentResult | ShareResult> {
  if (tables.length === 0) return { ok: false, message: 'No tables to export.' };
  const name = escapeHtml(restaurantName);
  const cards = tables.map(
    ({ _id, tableNumber }) => `<div class="card">
<div class="name">${name}</div>
<div class="table">Table ${escapeHtml(tableNumber)}</div>
<img src="${escapeHtml(buildQrCodeImageUrl(buildTableQrUrl(_id), 240))}" width="200" height="200" alt="">
<div class="hint">Scan to order</div>
</div>`,
  );
  const style = `
    @page { margin: 16px; } body { margin: 16px; }
    h1 { margin: 0; font-size: 22px; } .tagline { margin: 4px 0 12px; font-size: 13px; }
    .card { display: inline-block; box-sizing: border-box; width: 46%; margin: 2%; padding: 16px 8px;
      border: 1px solid #e7e5e4; border-radius: 12px; vertical-align: top; break-inside: avoid; }
    .name { font-size: 11px; color: #78716c; } .table { margin: 4px 0 8px; font-size: 20px; font-weight: 800; }
    .hint { margin-top: 6px; font-size: 10px; color: #78716c; }`;
  const html = page(
    'Table QR Codes',
    style,
    // Blanks between the cards would take room: two would no longer fit beside each other.
    `<h1>${name}</h1><p class="tagline">Table QR codes — scan to order from your phone</p><div>${cards.join('')}</div>`,
  );
  return shareHtmlAsPdf({
    html,
    filename: `${restaurantName}-table-qr-codes`,
    dialogTitle: 'Download Table QR Codes',
  });
}
