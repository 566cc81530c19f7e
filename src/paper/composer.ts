import { type Bitmap, createBitmap, stack } from './bitmap';
import { encode } from './escpos';
import { type BillPictures, layoutBill } from './layoutBill';
import { layoutKot } from './layoutKot';
import { layoutTest } from './layoutTest';
import { pauseWhenDue } from './pause';
import { qrBitmap } from './qrBitmap';
import { isAscii } from './scripts';
import type { Letters, Measure } from './sheet';
import { plain } from './text';
import type { BillPreviewParams, KotPreviewParams, Line } from './types';
import type { Typesetter } from './typesetter';
import { normalizePaperWidthChars, type PaperChars, paperDotsForChars } from './width';

const DEFAULT_QR_MODULE_DOTS = 4;
/** White above and below the picture of a ticket. */
const PREVIEW_MARGIN = 16;

const measureAscii: Measure = (text) => text.length;

const ASCII_LETTERS: Letters = { measure: measureAscii, printable: (text) => text };

export interface Ticket {
  columns: PaperChars;
  lines: Line[];
}

/** From what is to be printed to a printer's bytes or a picture. The same in the app, in tests and in the sandbox. */
export class Composer {
  private typesetter: Promise<Typesetter> | null = null;
  /** Bill after bill carries the same code, and working one out takes longer than all the rest. */
  private lastCode: { key: string; picture: Bitmap | null } | null = null;

  /** The typesetter is large and most tickets do without, so it is loaded when first needed. */
  constructor(private readonly loadTypesetter: () => Promise<Typesetter>) {}

  async bill(bill: BillPreviewParams, logo: Bitmap | null = null): Promise<Ticket> {
    await pauseWhenDue();
    const columns = normalizePaperWidthChars(bill.paperWidth);
    const reviewQr = bill.reviewQrUrl ? this.code(bill.reviewQrUrl, columns, bill.reviewQrModuleSize) : null;
    const pictures: BillPictures = { logo, reviewQr };
    return { columns, lines: layoutBill(bill, columns, await this.lettersFor(bill), pictures) };
  }

  async kot(kot: KotPreviewParams, printedAt: Date): Promise<Ticket> {
    await pauseWhenDue();
    const columns = normalizePaperWidthChars(kot.paperWidth);
    return { columns, lines: layoutKot(kot, columns, await this.lettersFor(kot), printedAt) };
  }

  test(paperWidth: number | undefined): Ticket {
    const columns = normalizePaperWidthChars(paperWidth);
    return { columns, lines: layoutTest(columns, measureAscii) };
  }

  /** The bytes for an ESC/POS printer. */
  async encode({ lines, columns }: Ticket): Promise<Uint8Array> {
    const isPlain = lines.every(
      (line) => line.kind === 'picture' || line.parts.every((part) => isAscii(part.text)),
    );
    const typesetter = isPlain ? null : await this.getTypesetter();
    return encode(lines, columns, (row) => typesetter!.drawRow(row, columns));
  }

  /** The ticket as it comes out of the printer. */
  async picture({ lines, columns }: Ticket): Promise<Bitmap> {
    const typesetter = await this.getTypesetter();
    await typesetter.prepare('');
    const margin = createBitmap(0, PREVIEW_MARGIN);
    const rows: Bitmap[] = [margin];
    for (const line of lines) {
      rows.push(line.kind === 'picture' ? line.bitmap : typesetter.drawRow(line, columns));
      await pauseWhenDue();
    }
    return stack([...rows, margin], paperDotsForChars(columns));
  }

  /** Loads fonts only for texts beyond ASCII: most tickets need none. */
  private async lettersFor(params: object): Promise<Letters> {
    const text = plain(JSON.stringify(params));
    if (isAscii(text)) return ASCII_LETTERS;
    const typesetter = await this.getTypesetter();
    await typesetter.prepare(text);
    return {
      measure: (part) => (isAscii(part) ? part.length : typesetter.measure(part)),
      printable: (part) => (isAscii(part) ? part : typesetter.printable(part)),
    };
  }

  private code(text: string, columns: PaperChars, moduleDots = DEFAULT_QR_MODULE_DOTS): Bitmap | null {
    const key = `${moduleDots} ${columns} ${text}`;
    if (this.lastCode?.key !== key) {
      this.lastCode = { key, picture: qrBitmap(text, moduleDots, paperDotsForChars(columns)) };
    }
    return this.lastCode.picture;
  }

  private getTypesetter(): Promise<Typesetter> {
    this.typesetter ??= this.loadTypesetter();
    // If it can't be loaded, the next ticket tries again.
    this.typesetter.catch(() => {
      this.typesetter = null;
    });
    return this.typesetter;
  }
}
