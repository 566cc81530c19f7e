import { letters } from './scripts';
import type { Line, TextPart } from './types';

/** How many character columns a text takes. */
export type Measure = (text: string) => number;

export interface Letters {
  measure: Measure;
  /** A text without what no font has. */
  printable: (text: string) => string;
}

export interface RowStyle {
  bold?: boolean;
  tall?: boolean;
}

export interface Column {
  width: number;
  align: 'left' | 'right';
}

const GAP = 1;
const HANGING_INDENT = 2;

/** Where a line may end: not between "no" and the word that it forbids, before or behind it ("Onion NO, garlic"). */
const BREAKS = /(?<!\bno) (?!no(?:,|$))/i;

/** A ticket while it is laid out: every text wraps inside its own columns, nothing is cut off. */
export class Sheet {
  readonly lines: Line[] = [];

  constructor(
    readonly columns: number,
    private readonly measure: Measure,
  ) {}

  row(parts: TextPart[], { bold = false, tall = false }: RowStyle = {}): void {
    this.lines.push({ kind: 'text', parts, bold, tall });
  }

  blank(): void {
    this.row([]);
  }

  rule(sign = '-'): void {
    this.row([{ column: 0, text: sign.repeat(this.columns) }]);
  }

  centred(text: string, style?: RowStyle): void {
    for (const line of this.wrapEvenly(text)) {
      this.row([{ column: Math.floor((this.columns - this.measure(line)) / 2), text: line }], style);
    }
  }

  /** The first line begins after `marker`, the following ones below its text. */
  left(text: string, style?: RowStyle, marker = ''): void {
    this.wrap(text, this.columns - marker.length).forEach((line, index) => {
      const mark = index === 0 && marker ? [{ column: 0, text: marker }] : [];
      this.row([...mark, { column: marker.length, text: line }], style);
    });
  }

  /**
   * The first line has the marker, those that go on have "|" in its place: what guests write must not look like what the till
   * prints, nor the rest of a note like another one.
   */
  marked(text: string, marker: string, style?: RowStyle): void {
    this.wrap(text, this.columns - marker.length).forEach((line, index) => {
      const mark = index === 0 ? marker : marker.replace(/\S/, '|');
      this.row(
        [
          { column: 0, text: mark },
          { column: marker.length, text: line },
        ],
        style,
      );
    });
  }

  /** Both texts in one row when there is room, else one below the other. */
  pair(left: string, right: string, style?: RowStyle): void {
    const rightWidth = this.measure(right);
    const rightPart = { column: this.columns - rightWidth, text: right };
    if (left && right && this.measure(left) + 2 * GAP + rightWidth <= this.columns) {
      this.row([{ column: 0, text: left }, rightPart], style);
      return;
    }
    this.left(left, style);
    if (left && right && rightWidth <= this.columns) this.row([rightPart], style);
    else this.left(right, style);
  }

  /** One row of a table. A text longer than its column goes on below, indented, so that each row's start stands out. */
  cells(columns: readonly Column[], texts: readonly string[], style?: RowStyle): void {
    const wrapped = columns.map((column, index) =>
      this.wrap(texts[index] ?? '', column.width, HANGING_INDENT),
    );
    const height = Math.max(...wrapped.map((lines) => lines.length));
    for (let line = 0; line < height; line++) {
      let start = 0;
      const parts: TextPart[] = [];
      columns.forEach(({ width, align }, index) => {
        const text = wrapped[index]![line];
        const indent = line > 0 ? HANGING_INDENT : 0;
        const column = align === 'left' ? start + indent : start + width - this.measure(text ?? '');
        if (text) parts.push({ column, text });
        start += width + GAP;
      });
      this.row(parts, style);
    }
  }

  /** Lines of about the same length instead of a full one and a rest. */
  private wrapEvenly(text: string): string[] {
    let lines = this.wrap(text, this.columns);
    for (let width = this.columns - 1; lines.length > 1 && width > 0; width--) {
      const narrower = this.wrap(text, width);
      if (narrower.length > lines.length) break;
      lines = narrower;
    }
    return lines;
  }

  /** Lines after the first are narrower by `indent`. */
  private wrap(text: string, width: number, indent = 0): string[] {
    const lines: string[] = [];
    let line = '';
    for (const word of text.split(BREAKS)) {
      const longer = line ? `${line} ${word}` : word;
      if (this.measure(longer) <= (lines.length === 0 ? width : width - indent)) {
        line = longer;
        continue;
      }
      if (line) lines.push(line);
      line = word;
      if (this.measure(word) > width - indent) {
        const pieces = this.breakWord(word, width - indent);
        line = pieces.pop()!;
        lines.push(...pieces);
      }
    }
    if (line) lines.push(line);
    return lines;
  }

  private breakWord(word: string, width: number): string[] {
    const pieces = [''];
    for (const letter of letters(word)) {
      const last = pieces.at(-1)!;
      if (last && this.measure(last + letter) > width) pieces.push(letter);
      else pieces[pieces.length - 1] = last + letter;
    }
    return pieces;
  }
}
