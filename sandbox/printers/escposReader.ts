import type { Bitmap } from '@/paper/bitmap';
import { createBitmap } from '@/paper/bitmap';

interface PrintedText {
  kind: 'text';
  text: string;
  bold: boolean;
  tall: boolean;
  centred: boolean;
}

interface PrintedPicture {
  kind: 'picture';
  bitmap: Bitmap;
  centred: boolean;
}

export type PrintedRow = PrintedText | PrintedPicture;

/** One ticket: everything up to a cut, or to the end of the connection. */
export interface Paper {
  rows: PrintedRow[];
  cuts: number;
  /** Bytes that no known command explains. */
  unknown: number[];
  byteCount: number;
}

const ESC = 0x1b;
const GS = 0x1d;
const LF = 0x0a;
/** Characters on the widest paper: longer rows go on below. */
const WIDEST_ROW = 48;
/** The app sends tall pictures in bands of this height. */
const BAND_ROWS = 128;

const emptyPaper = (): Paper => ({ rows: [], cuts: 0, unknown: [], byteCount: 0 });

/** Reads a printer's bytes as they arrive. It knows the commands that the app's tickets are made of, and no others. */
export class EscPosReader {
  private pending: Buffer = Buffer.alloc(0);
  private paper = emptyPaper();
  private text = '';
  private style = { bold: false, tall: false, centred: false };

  constructor(private readonly onPaper: (paper: Paper) => void) {}

  push(bytes: Buffer): void {
    this.pending = Buffer.concat([this.pending, bytes]);
    let at = 0;
    while (at < this.pending.length) {
      const length = this.readAt(at);
      // The rest of this command is still on its way.
      if (length === null) break;
      at += length;
    }
    this.pending = this.pending.subarray(at);
  }

  /** The connection ended; what was printed without a cut is a ticket too. */
  end(): void {
    this.paper.byteCount += this.pending.length;
    this.paper.unknown.push(...this.pending);
    this.pending = Buffer.alloc(0);
    this.finishPaper();
  }

  /** Carries out what stands at this place and answers its length; null when it is incomplete. */
  private readAt(at: number): number | null {
    const byte = this.pending[at]!;
    if (byte !== ESC && byte !== GS) {
      this.paper.byteCount += 1;
      if (byte === LF) this.feedLine();
      else if (byte >= 0x20 && byte <= 0x7e) this.print(String.fromCharCode(byte));
      else this.paper.unknown.push(byte);
      return 1;
    }
    const [command, argument] = [this.pending[at + 1], this.pending[at + 2]];
    if (command === undefined) return null;
    if (byte === ESC && command === 0x40) {
      this.style = { bold: false, tall: false, centred: false };
      return this.done(2);
    }
    if (argument === undefined) return null;
    if (byte === GS && command === 0x76 && argument === 0x30) return this.readPicture(at);
    if (byte === GS && command === 0x56 && argument === 66) {
      if (this.pending[at + 3] === undefined) return null;
      this.done(4);
      this.paper.cuts += 1;
      this.finishPaper();
      return 4;
    }
    if (byte === ESC && command === 0x61 && argument <= 1) this.style.centred = argument === 1;
    else if (byte === ESC && command === 0x45 && argument <= 1) this.style.bold = argument === 1;
    else if (byte === GS && command === 0x21 && argument <= 1) this.style.tall = argument === 1;
    else if (byte === ESC && command === 0x64) this.feed(argument);
    else {
      this.paper.unknown.push(byte);
      return this.done(1);
    }
    return this.done(3);
  }

  private done(length: number): number {
    this.paper.byteCount += length;
    return length;
  }

  private readPicture(at: number): number | null {
    if (this.pending.length < at + 8) return null;
    const stride = this.pending.readUInt16LE(at + 4);
    const height = this.pending.readUInt16LE(at + 6);
    const length = 8 + stride * height;
    if (this.pending.length < at + length) return null;
    const band = createBitmap(stride * 8, height);
    for (let dot = 0; dot < band.dots.length; dot++) {
      band.dots[dot] = (this.pending[at + 8 + (dot >> 3)]! >> (7 - (dot & 7))) & 1;
    }
    if (this.text) this.feedLine();
    this.addBand(band);
    return this.done(length);
  }

  private addBand(band: Bitmap): void {
    const last = this.paper.rows.at(-1);
    const goesOn = last?.kind === 'picture' && last.bitmap.width === band.width;
    if (!goesOn || last.bitmap.height % BAND_ROWS !== 0) {
      this.paper.rows.push({ kind: 'picture', bitmap: band, centred: this.style.centred });
      return;
    }
    const dots = new Uint8Array(last.bitmap.dots.length + band.dots.length);
    dots.set(last.bitmap.dots);
    dots.set(band.dots, last.bitmap.dots.length);
    last.bitmap = { width: band.width, height: last.bitmap.height + band.height, dots };
  }

  private print(character: string): void {
    if (this.text.length === WIDEST_ROW) this.feedLine();
    this.text += character;
  }

  private feedLine(): void {
    this.paper.rows.push({ kind: 'text', text: this.text, ...this.style });
    this.text = '';
  }

  private feed(rows: number): void {
    if (this.text) this.feedLine();
    for (let row = 0; row < rows; row++) this.feedLine();
  }

  private finishPaper(): void {
    if (this.text) this.feedLine();
    const { rows, cuts, unknown } = this.paper;
    if (rows.length + cuts + unknown.length > 0) this.onPaper(this.paper);
    this.paper = emptyPaper();
  }
}
