import type { Cell } from './workbook';

const linesPerPage = 45;
const columns = [50, 250, 350];

/** The built-in fonts of PDF readers have Latin letters only. */
const pdfText = (text: string) =>
  `(${text.replace(/[^\x20-\x7e\xa0-\xff]/g, '?').replace(/[()\\]/g, '\\$&')})`;

const written = (cell: Cell) => (typeof cell === 'number' ? cell.toLocaleString('en-IN') : cell);

function pageContent(rows: Cell[][]): string {
  const lines = rows.flatMap((row, line) =>
    row.map((cell, column) => {
      const [x, y] = [columns[column] ?? 450, 790 - line * 16];
      return `1 0 0 1 ${x} ${y} Tm ${pdfText(written(cell))} Tj`;
    }),
  );
  return `BT /F1 11 Tf ${lines.join('\n')} ET`;
}

/** A PDF with the rows under each other, on as many pages as they need. */
export function pdfOf(rows: Cell[][]): Buffer {
  const pages = Array.from({ length: Math.max(1, Math.ceil(rows.length / linesPerPage)) }, (_, page) =>
    pageContent(rows.slice(page * linesPerPage, (page + 1) * linesPerPage)),
  );
  // Objects 1 to 3 are the catalogue, the list of pages and the font; then each page and its content.
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Count ${pages.length} /Kids [${pages.map((_, page) => `${4 + page * 2} 0 R`).join(' ')}] >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >>',
    ...pages.flatMap((content, page) => [
      `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Resources << /Font << /F1 3 0 R >> >> /Contents ${5 + page * 2} 0 R >>`,
      `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
    ]),
  ];
  let text = '%PDF-1.4\n';
  const offsets = objects.map((object, index) => {
    const offset = text.length;
    text += `${index + 1} 0 obj\n${object}\nendobj\n`;
    return `${String(offset).padStart(10, '0')} 00000 n \n`;
  });
  const count = objects.length + 1;
  const table = `xref\n0 ${count}\n0000000000 65535 f \n${offsets.join('')}`;
  const trailer = `trailer\n<< /Size ${count} /Root 1 0 R >>\nstartxref\n${text.length}\n%%EOF\n`;
  // Every character above is one byte in this encoding, so the offsets hold.
  return Buffer.from(text + table + trailer, 'latin1');
}
