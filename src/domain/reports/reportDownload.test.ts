import { files } from '@/platform/fakes/files';
import { sandbox } from '@/platform/sandbox';
import { shareReportDownload } from './reportDownload';

const texts = { dialogTitle: 'Download', noReport: 'No report' };
const bytesOf = (text: string) => Uint8Array.from(text, (sign) => sign.charCodeAt(0));

beforeEach(() => sandbox.reset());

test.each([
  ['attachment; filename="Sales Report 2026-03-09.pdf"', 'pdf', 'Sales_Report_2026-03-09.pdf'],
  ["attachment; filename*=UTF-8''Report%20%E2%82%B9.xlsx", 'excel', 'Report_.xlsx'],
  ['attachment; filename=50%.pdf; size=3', 'pdf', '50_.pdf'],
  ['', 'excel', 'TAVOLEX_Report.xlsx'],
  ['inline', 'pdf', 'TAVOLEX_Report.pdf'],
] as const)('the file of "%s" (%s) is shared as %s', async (disposition, format, filename) => {
  const data = bytesOf(format === 'pdf' ? '%PDF-1.4' : 'PK\x03\x04\xff');
  const result = await shareReportDownload(data.buffer, format, disposition, texts);
  expect(result).toEqual({ ok: true, filename, bytes: data.length });
  expect(await files.readBytes(files.sharedDir() + filename)).toEqual(data);
});

test.each([
  ['nothing', undefined, 'Empty file'],
  ['no bytes', new ArrayBuffer(0), 'Empty file'],
  ['the page of a Wi-Fi', bytesOf('<!DOCTYPE html>'), 'No report'],
  ['the other format', bytesOf('PK\x03\x04'), 'No report'],
])('%s is shared by nobody', async (_, data, message) => {
  expect(await shareReportDownload(data, 'pdf', '', texts)).toEqual({ ok: false, message });
  expect(sandbox.calls.filter(({ name }) => name === 'share.file')).toEqual([]);
});
