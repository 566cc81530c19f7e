import './textDecoder';
import { create, type Font, type GlyphRun, registerFormat, registerShaper } from 'fontkit/core';
import { TTFFont } from 'fontkit/formats/TTFFont';
import { IndicShaper } from 'fontkit/shapers/IndicShaper';
import { type Bitmap, createBitmap, draw } from './bitmap';
import { OutlineFiller } from './outline';
import { pauseWhenDue } from './pause';
import { isJoiner, type Script, scriptRuns } from './scripts';
import type { TextRow } from './types';

/** In dots: the cell of printers' own letters, so that drawn rows share their columns. */
export const CELL_WIDTH = 12;

registerFormat(TTFFont);
registerShaper(IndicShaper);

/** Letters of `latin` are exactly one character cell wide at this height. */
const LETTER_HEIGHT: Record<'latin' | 'indic', number> = { latin: 20, indic: 24 };
/** Between words of an Indian script, in dots. */
const WORD_GAP = 8;

/** Dots above and below the baseline: of a printer's own rows, and at least of drawn ones. */
const ROW = { above: 23, below: 7 };
const TALL_ROW = { above: 42, below: 8 };
/** Between the letters of a drawn row and the next row, where they reach beyond the usual height. */
const ROW_GAP = 2;

/** More than any menu has; guests' names and notes would otherwise fill the memory over the weeks. */
const KEPT_WORDS = 3_000;

/** A word as dots on paper. */
interface Ink {
  bitmap: Bitmap;
  /** Where the upper left corner lies, from the pen on the baseline. */
  left: number;
  top: number;
}

interface Shaped {
  run: GlyphRun;
  /** From the font's units to dots. */
  scale: number;
  /** In dots. */
  width: number;
  regular?: Ink;
  tall?: Ink;
}

interface PlacedInk {
  ink: Ink;
  x: number;
}

/** Draws what printers' own letters can't say. Words are drawn once and kept: dishes come back all day. */
export class Typesetter {
  private readonly fonts = new Map<Script, Promise<Font>>();
  private readonly loaded = new Map<Script, Font>();
  private readonly words = new Map<string, Shaped>();

  constructor(private readonly readFontFile: (script: Script) => Promise<Uint8Array>) {}

  /** Call with a ticket's texts before anything else is asked about them. */
  async prepare(text: string): Promise<void> {
    const runs = scriptRuns(text);
    await Promise.all(
      [...new Set<Script>(['latin', ...runs.map((run) => run.script)])].map((script) => this.load(script)),
    );
    if (this.words.size > KEPT_WORDS) this.words.clear();
    // Shaping is the slow part, so it is done word by word with pauses.
    for (const run of runs) {
      if (run.script === 'latin') continue;
      for (const word of run.text.split(' ')) {
        this.shape(run.script, word);
        await pauseWhenDue();
      }
    }
  }

  /** The width of a text in character columns. */
  measure(text: string): number {
    let width = 0;
    this.eachWord(text, (script, word) => {
      width += this.advance(script, word);
    });
    return Math.ceil(width / CELL_WIDTH);
  }

  /** What can be printed of a text: some letters, such as Urdu or Chinese ones, are in no font. */
  printable(text: string): string {
    const known = scriptRuns(text).flatMap((run) =>
      Array.from(run.text).filter((letter) => hasLetter(this.loaded.get(run.script)!, letter)),
    );
    return known.join('').replace(/ +/g, ' ').trim();
  }

  /** One row of text as a picture; it grows with letters that reach far up or down. */
  drawRow({ parts, bold, tall }: TextRow, columns: number): Bitmap {
    const inks: PlacedInk[] = [];
    for (const part of parts) {
      let pen = part.column * CELL_WIDTH;
      this.eachWord(part.text, (script, word) => {
        if (word !== ' ') inks.push({ ink: this.ink(script, word, tall), x: Math.round(pen) });
        pen += this.advance(script, word);
      });
    }
    const { above, below } = tall ? TALL_ROW : ROW;
    const baseline = Math.max(above, ...inks.map(({ ink }) => ROW_GAP - ink.top));
    const reach = Math.max(below, ...inks.map(({ ink }) => ink.top + ink.bitmap.height + ROW_GAP));
    const row = createBitmap(columns * CELL_WIDTH, baseline + reach);
    for (const { ink, x } of inks) {
      draw(row, ink.bitmap, x + ink.left, baseline + ink.top);
      if (bold) draw(row, ink.bitmap, x + ink.left + 1, baseline + ink.top);
    }
    return row;
  }

  private load(script: Script): Promise<Font> {
    const known = this.fonts.get(script);
    if (known) return known;
    const font = this.readFontFile(script).then((bytes) => {
      const opened = create(bytes) as Font;
      this.loaded.set(script, opened);
      return opened;
    });
    this.fonts.set(script, font);
    // If the font can't be loaded, the next ticket tries again.
    font.catch(() => this.fonts.delete(script));
    return font;
  }

  /** Single letters for `latin`, whose cells are all alike; whole words for scripts whose letters join. */
  private eachWord(text: string, visit: (script: Script, word: string) => void): void {
    for (const run of scriptRuns(text)) {
      const words = run.script === 'latin' ? run.text : run.text.split(/( )/).filter(Boolean);
      for (const word of words) visit(run.script, word);
    }
  }

  private advance(script: Script, word: string): number {
    if (script === 'latin') return CELL_WIDTH;
    return word === ' ' ? WORD_GAP : this.shape(script, word).width;
  }

  private shape(script: Script, word: string): Shaped {
    const key = `${script}:${word}`;
    const known = this.words.get(key);
    if (known) return known;
    const font = this.loaded.get(script)!;
    const run = font.layout(withoutUnknown(font, word));
    const scale = LETTER_HEIGHT[script === 'latin' ? 'latin' : 'indic'] / font.unitsPerEm;
    const shaped = { run, scale, width: run.advanceWidth * scale };
    this.words.set(key, shaped);
    return shaped;
  }

  private ink(script: Script, word: string, tall: boolean): Ink {
    const shaped = this.shape(script, word);
    const known = tall ? shaped.tall : shaped.regular;
    if (known) return known;
    const { run, scale } = shaped;
    const scaleY = tall ? scale * 2 : scale;
    const filler = new OutlineFiller();
    let pen = 0;
    run.glyphs.forEach((glyph, index) => {
      const { xOffset, yOffset, xAdvance } = run.positions[index]!;
      filler.add(glyph.path.commands, scale, scaleY, (pen + xOffset) * scale, -yOffset * scaleY);
      pen += xAdvance;
    });
    const ink = filler.fill();
    if (tall) shaped.tall = ink;
    else shaped.regular = ink;
    return ink;
  }
}

const hasLetter = (font: Font, letter: string): boolean =>
  font.hasGlyphForCodePoint(letter.codePointAt(0)!) || isJoiner(letter);

const withoutUnknown = (font: Font, word: string): string =>
  Array.from(word, (letter) => (hasLetter(font, letter) ? letter : '?')).join('');
