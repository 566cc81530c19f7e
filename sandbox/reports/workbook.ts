/*
 * Builds an Excel file from rows of cells: each cell becomes XML, the rows become one sheet, and
 * fflate packs it with the four small parts that lead Excel to it. Those parts refer to each other
 * by path and id, so a name changed in one must change in the others.
 */
import { strToU8, zipSync } from 'fflate';

export type Cell = string | number;

/**
 * Replaced in one pass, so the & of a fresh &lt; is not escaped again. Quotes may stay, as cell
 * texts stand between tags, not in attributes.
 */
const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' };

/** Control characters have no place in XML at all. */
const escaped = (text: string) =>
  text
    .toWellFormed()
    // biome-ignore lint/suspicious/noControlCharactersInRegex: these are the ones to remove
    .replace(/[\u0000-\u0008\u000b\u000c\u000e-\u001f\ufffe\uffff]/g, '')
    .replace(/[&<>]/g, (sign) => escapes[sign] ?? '');

/**
 * Numbers stay numbers that Excel can add up. Texts are written in place, which spares a table of
 * shared strings and keeps "=1+1" a text.
 */
const cellXml = (cell: Cell) =>
  typeof cell === 'number'
    ? `<c><v>${cell}</v></c>`
    : `<c t="inlineStr"><is><t xml:space="preserve">${escaped(cell)}</t></is></c>`;

const head = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>';
const openXml = 'http://schemas.openxmlformats.org';

/** Workbooks with the same rows are equal, whenever they are made. */
const madeAt = new Date(2026, 0, 1);

/** An Excel workbook with one sheet. */
export function workbook(rows: Cell[][]): Buffer {
  // Cells carry no reference, so their order alone places them; an empty row must still be written
  // to keep its gap.
  const sheet = rows.map((row) => `<row>${row.map(cellXml).join('')}</row>`).join('');
  const part = (name: string, type: string) =>
    `<Override PartName="/xl/${name}" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.${type}+xml"/>`;
  const relation = (type: string, target: string) =>
    `${head}<Relationships xmlns="${openXml}/package/2006/relationships"><Relationship Id="rId1" Type="${openXml}/officeDocument/2006/relationships/${type}" Target="${target}"/></Relationships>`;
  const texts = {
    '[Content_Types].xml': `${head}<Types xmlns="${openXml}/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>${part('workbook.xml', 'sheet.main')}${part('sheet1.xml', 'worksheet')}</Types>`,
    '_rels/.rels': relation('officeDocument', 'xl/workbook.xml'),
    'xl/_rels/workbook.xml.rels': relation('worksheet', 'sheet1.xml'),
    'xl/workbook.xml': `${head}<workbook xmlns="${openXml}/spreadsheetml/2006/main" xmlns:r="${openXml}/officeDocument/2006/relationships"><sheets><sheet name="Sales" sheetId="1" r:id="rId1"/></sheets></workbook>`,
    'xl/sheet1.xml': `${head}<worksheet xmlns="${openXml}/spreadsheetml/2006/main"><sheetData>${sheet}</sheetData></worksheet>`,
  };
  const files = Object.entries(texts).map(([name, text]) => [name, strToU8(text)]);
  return Buffer.from(zipSync(Object.fromEntries(files), { level: 0, mtime: madeAt }));
}
