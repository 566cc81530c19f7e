import { sandbox } from '@/platform/sandbox';
import { shareRemoteImage } from '@/platform/shareFile';
import { buildCounterQrUrl, buildPublicStoreUrl, buildQrCodeImageUrl, buildTableQrUrl } from './publicLinks';
import { shareGlobalQrPoster, shareTableQrsPdf } from './qrPosters';

const callsOf = (name: string) => sandbox.calls.filter((call) => call.name === name).map(({ args }) => args);

const SITE = 'https://order.tavolex.example';

test('links lead to the restaurant’s pages', () => {
  expect(buildPublicStoreUrl(' Cafe-Nine ')).toBe(`${SITE}/store/cafe-nine`);
  expect(buildCounterQrUrl(' AbC1 ')).toBe(`${SITE}/qr/global/AbC1`);
  expect(buildTableQrUrl('t1')).toBe(`${SITE}/table/t1`);
  expect([buildPublicStoreUrl(' '), buildCounterQrUrl(undefined)]).toEqual(['', '']);
});

test('a picture comes from the service, or is drawn here and can be shared all the same', async () => {
  const drawn = buildQrCodeImageUrl(SITE, 240);
  expect(await shareRemoteImage(drawn, 'Cafe 9-global-qr')).toEqual({ ok: true });
  expect(callsOf('files.writeBase64')).toEqual([
    ['file:///cache/shared/Cafe_9-global-qr.png', expect.stringMatching(/^iVBOR/)],
  ]);
  sandbox.set('appInfo.qrImageService', 'https://qr.test');
  expect(buildQrCodeImageUrl('a b&c')).toBe('https://qr.test/v1/create-qr-code/?size=512x512&data=a%20b%26c');
});

test('names are printed as they are written', async () => {
  sandbox.set('appInfo.qrImageService', '');
  const restaurantName = '<b>"Dal" & Co</b>';
  const tables = [1, '<i>2', 3].map((tableNumber, n) => ({ _id: `t${n}`, tableNumber }));
  await shareTableQrsPdf({ restaurantName, tables });
  await shareGlobalQrPoster({ restaurantName, storeUrl: SITE, size: 'a5' });
  const pages = callsOf('pdf.fromHtml').map(([html]) => String(html));
  expect(pages).toHaveLength(2);
  for (const html of pages) {
    expect(html).toContain('&lt;b&gt;&quot;Dal&quot; &amp; Co&lt;/b&gt;');
    expect(html).not.toMatch(/<b>|<i>/);
  }
  // Also without a network.
  expect(pages[1]).toContain('src="data:image/png;base64,');
  expect(pages[0]!.match(/<img /g)).toHaveLength(3);
  expect(await shareTableQrsPdf({ restaurantName, tables: [] })).toMatchObject({ ok: false });
});
