import { base64Encode } from '@/platform/base64';
import { files } from '@/platform/files';
import { shareFile } from '@/platform/shareFile';
import { sanitizeUserFacingError } from '@/server/http';
import { reportAPI } from './api';

export type ReportFormat = 'pdf' | 'excel';

/** Both days included. */
export interface ReportPeriod {
  from: string;
  to: string;
}

const formats = {
  pdf: { mimeType: 'application/pdf', ending: 'pdf', beginsWith: '%PDF' },
  excel: {
    mimeType: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
    ending: 'xlsx',
    beginsWith: 'PK\x03\x04',
  },
};

/** Always by date: the server's "today" may be another day than the one on the screen. */
export const buildReportDownloadParams = ({ from, to }: ReportPeriod, format: ReportFormat) => ({
  type: 'custom',
  format,
  startDate: from,
  endDate: to,
});

interface Texts {
  dialogTitle: string;
  /** The text for an answer that is no report. */
  noReport: string;
}

type Download = { ok: true; filename: string; bytes: number } | { ok: false; message: string };

/** Fetches the file of a period and opens the share sheet for it. Never rejects. */
export async function downloadReport(
  period: ReportPeriod,
  format: ReportFormat,
  texts: Texts,
): Promise<Download> {
  try {
    const { data, headers } = await reportAPI.downloadReport(buildReportDownloadParams(period, format));
    const disposition = headers['content-disposition'] ?? headers['Content-Disposition'];
    return await shareReportDownload(data, format, String(disposition ?? ''), texts);
  } catch (error) {
    return { ok: false, message: sanitizeUserFacingError(error, 'Download failed') };
  }
}

export async function shareReportDownload(
  data: unknown,
  format: ReportFormat,
  contentDisposition: string,
  { dialogTitle, noReport }: Texts,
): Promise<Download> {
  const { mimeType, beginsWith } = formats[format];
  const bytes = bytesOf(data);
  if (bytes.length === 0) return { ok: false, message: 'Empty file' };
  // A Wi-Fi that wants a sign-in answers with its own page, and says that all is well.
  if (String.fromCharCode(...bytes.subarray(0, beginsWith.length)) !== beginsWith) {
    return { ok: false, message: noReport };
  }
  const filename = reportFileName(contentDisposition, format);
  const shared = await shareFile({
    name: filename,
    mimeType,
    dialogTitle,
    failed: 'Could not save report',
    write: (uri) => files.writeBase64(uri, base64Encode(bytes)),
  });
  return shared.ok ? { ok: true, filename, bytes: bytes.length } : shared;
}

const bytesOf = (data: unknown): Uint8Array =>
  ArrayBuffer.isView(data)
    ? new Uint8Array(data.buffer, data.byteOffset, data.byteLength)
    : new Uint8Array((data ?? 0) as ArrayBuffer);

/** As the server names it, in letters that every device takes. */
function reportFileName(contentDisposition: string, format: ReportFormat): string {
  const [, named = ''] = /filename\*?\s*=\s*(?:UTF-8''|")?([^";]+)/i.exec(contentDisposition) ?? [];
  const name = decoded(named.trim().replace(/["']/g, ''));
  return name.replace(/[^A-Za-z0-9_.-]+/g, '_') || `TAVOLEX_Report.${formats[format].ending}`;
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
