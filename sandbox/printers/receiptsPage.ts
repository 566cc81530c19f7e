/*
 * Builds a self-contained HTML page from the kept jobs, which the browser loads anew every three
 * seconds; the pictures are fetched separately from each job's own address.
 */
import type { Printers } from './printers';

const SHOWN_RECEIPTS = 30;

const clockTime = (at: string): string =>
  new Date(at).toLocaleTimeString('en-IN', { hour: 'numeric', minute: '2-digit', second: '2-digit' });

/** The newest receipts as they lie on the printers, for a person who tries the app. */
export function receiptsPage(printers: Printers): string {
  // Jobs come oldest first, so the last 30 are taken and turned round: of jobs 1 to 40 it shows 40
  // down to 11.
  const receipts = printers
    .jobs()
    .slice(-SHOWN_RECEIPTS)
    .reverse()
    .map(
      ({ id, port, at, png }) => `
      <figure>
        <figcaption>${printers.find(port)?.name} &middot; ${clockTime(at)}</figcaption>
        <img src="${png}" alt="Receipt ${id}">
      </figure>`,
    );
  // Read afresh for each page, as these are the ports really listened on, which may differ from
  // the known numbers.
  const addresses = printers.all
    .map(({ name, address }) => `${name} ${address.host}:${address.port}`)
    .join(', ');
  // Without receipts the joined text is empty and therefore falsy, so the note appears in its
  // place.
  return `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8">
    <meta name="viewport" content="width=device-width">
    <meta http-equiv="refresh" content="3">
    <title>Receipts</title>
    <style>
      body { margin: 24px; background: #e8eaed; color: #202124; font: 15px system-ui, sans-serif; }
      main { display: flex; flex-wrap: wrap; align-items: flex-start; gap: 24px; }
      figure { margin: 0; }
      figcaption { margin-bottom: 8px; font-weight: 600; }
      img { display: block; padding: 0 20px; background: #fff; box-shadow: 0 2px 8px #0003; }
    </style>
  </head>
  <body>
    <h1>Receipts</h1>
    <p>Print to ${addresses}. This page follows by itself.</p>
    <main>${receipts.join('') || '<p>Nothing printed yet.</p>'}</main>
  </body>
</html>`;
}
