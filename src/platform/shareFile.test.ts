/*
 * Checks how pictures, documents and other files are named, written and handed to the share sheet,
 * and what the caller is told on failure. The sandbox records the calls and makes chosen ones
 * fail.
 */
import { files } from './fakes/files';
import { sandbox } from './sandbox';
import { shareFile, shareHtmlAsPdf, shareRemoteImage } from './shareFile';

const shared = () =>
  sandbox.calls.flatMap(({ name, args }) => (name === 'share.file' ? [[args[0], args[1]]] : []));

beforeEach(() => sandbox.reset());

// A whole run of characters outside the permitted set becomes one underscore, so the last name
// shrinks to "_". An ending that is there already isn't added twice.
test.each([
  ['Cafe 9-global-qr', 'Cafe_9-global-qr.png'],
  ['menu.png', 'menu.png'],
  ['आंगन', '_.png'],
])('the picture "%s" is downloaded and shared as %s', async (name, file) => {
  expect(await shareRemoteImage('https://tavolex.test/qr.png', name)).toEqual({ ok: true });
  const uri = `file:///cache/shared/${file}`;
  expect(sandbox.calls.find((call) => call.name === 'files.download')?.args[1]).toBe(uri);
  // The options also hold a UTI, which is undefined for a picture; toEqual passes over undefined
  // properties.
  expect(shared()).toEqual([[uri, { mimeType: 'image/png', dialogTitle: 'Save QR code' }]]);
});

describe('a document', () => {
  const document = { html: '<p>आंगन</p>', dialogTitle: 'Download bill PDF' };
  const share = (filename: string) => shareHtmlAsPdf({ ...document, filename });

  test.each([
    ['Bill INV/7.pdf', 'Bill_INV_7'],
    ['Cafe-global-qr-poster', 'Cafe-global-qr-poster'],
  ])('named "%s" is shared as PDF, or as the page where none can be made', async (filename, name) => {
    await files.writeText('file:///cache/print.pdf', 'PDF');
    expect(await share(filename)).toEqual({ ok: true, format: 'pdf' });
    // What is shared is a copy under the document's name, so the printed file can be removed
    // afterwards.
    expect(await files.info('file:///cache/print.pdf')).toMatchObject({ exists: false });
    // The rejected printing leaves no PDF address, which switches name, type and content to the
    // page together.
    sandbox.fail('pdf.fromHtml', 'No printing service');
    expect(await share(filename)).toEqual({ ok: true, format: 'html' });
    expect(shared()).toEqual([
      [`file:///cache/shared/${name}.pdf`, expect.objectContaining({ mimeType: 'application/pdf' })],
      [`file:///cache/shared/${name}.html`, expect.objectContaining({ mimeType: 'text/html' })],
    ]);
    expect(Buffer.from(await files.readBytes(`file:///cache/shared/${name}.html`)).toString()).toBe(
      document.html,
    );
  });
});

test('what goes wrong is told, and never thrown', async () => {
  const write = jest.fn(async () => {
    throw new Error('Disk full');
  });
  const file = {
    name: 'a.csv',
    mimeType: 'text/csv',
    dialogTitle: 'Export',
    failed: 'Could not export',
    write,
  };
  expect(await shareFile(file)).toEqual({ ok: false, message: 'Disk full' });
  // A rejection that is no Error carries no message to show, so the file's own text for failures
  // takes its place.
  expect(await shareFile({ ...file, write: () => Promise.reject('odd') })).toEqual({
    ok: false,
    message: 'Could not export',
  });
  // The first call above has used this mock. Only when that is forgotten does the last line prove
  // that availability is asked before anything is written.
  write.mockClear();
  sandbox.set('share.fileAvailable', false);
  expect(await shareFile(file)).toEqual({
    ok: false,
    message: 'Sharing is not available on this device.',
  });
  expect(write).not.toHaveBeenCalled();
});
