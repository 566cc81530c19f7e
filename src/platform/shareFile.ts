import { files } from '@/platform/files';
import { pdf } from '@/platform/pdf';
import { share } from '@/platform/share';

export type ShareResult = { ok: true } | { ok: false; message: string };
export type ShareDocumentResult = { ok: true; format: 'pdf' | 'html' } | { ok: false; message: string };

interface SharedFile {
  /** With its ending. Characters that a file name can't hold are replaced. */
  name: string;
  mimeType: string;
  /** The title of the share sheet. */
  dialogTitle: string;
  /** What the user is told when the failure has no message of its own. */
  failed: string;
  /** Writes the file at this address. */
  write: (uri: string) => Promise<unknown>;
}

const safeName = (name: string) => name.replace(/[^A-Za-z0-9_.-]+/g, '_');

/** Makes a file and opens the share sheet for it. Never rejects. */
export async function shareFile({
  name,
  mimeType,
  dialogTitle,
  failed,
  write,
}: SharedFile): Promise<ShareResult> {
  try {
    if (!(await share.fileAvailable())) {
      return { ok: false, message: 'Sharing is not available on this device.' };
    }
    const uri = files.sharedDir() + safeName(name);
    await write(uri);
    const UTI = mimeType === 'application/pdf' ? 'com.adobe.pdf' : undefined;
    await share.file(uri, { mimeType, dialogTitle, UTI });
    return { ok: true };
  } catch (error) {
    return { ok: false, message: (error instanceof Error && error.message) || failed };
  }
}

/** Shares a document as PDF, or as the page itself where no PDF can be made. */
export async function shareHtmlAsPdf({
  html,
  filename,
  dialogTitle,
}: {
  html: string;
  filename: string;
  dialogTitle: string;
}): Promise<ShareDocumentResult> {
  const printed = await pdf.fromHtml(html).catch(() => '');
  const name = safeName(filename).replace(/\.pdf$/i, '');
  const shared = await shareFile({
    name: `${name}${printed ? '.pdf' : '.html'}`,
    mimeType: printed ? 'application/pdf' : 'text/html',
    dialogTitle,
    failed: 'Could not create PDF',
    write: (uri) => (printed ? files.copy(printed, uri) : files.writeText(uri, html)),
  });
  if (printed) await files.remove(printed).catch(() => undefined);
  return shared.ok ? { ok: true, format: printed ? 'pdf' : 'html' } : shared;
}

/** Shares the picture at an address, or in it, as PNG. */
export const shareRemoteImage = (address: string, name: string): Promise<ShareResult> =>
  shareFile({
    name: name.endsWith('.png') ? name : `${name}.png`,
    mimeType: 'image/png',
    dialogTitle: 'Save QR code',
    failed: 'Could not download QR',
    write: (uri) => {
      const [, drawn] = address.split('data:image/png;base64,');
      return drawn ? files.writeBase64(uri, drawn) : files.download(address, uri).result;
    },
  });
