/** Characters in a printed line: 32 on 58 mm paper, 42 on 80 mm paper. */
export type PaperChars = 32 | 42;

function readNumber(value: unknown): number {
  if (typeof value === 'number') return value;
  const text = String(value ?? '')
    .trim()
    .replace(/mm$/i, '')
    .trim();
  return text ? Number(text) : Number.NaN;
}

/** Takes a width in millimetres or in characters. */
export function mmToChars(value: unknown): PaperChars {
  const width = readNumber(value);
  if (width === 58) return 32;
  return width > 0 && width <= 36 ? 32 : 42;
}

export const paperSizeLabelToMm = (label: string | null | undefined): 58 | 80 =>
  (label ?? '').includes('58') ? 58 : 80;

export const paperSizeLabelToChars = (label: string | null | undefined): PaperChars =>
  mmToChars(paperSizeLabelToMm(label));

/** A width that can't be read gives way to the paper size chosen in the settings. */
export const normalizePaperWidthChars = (value: unknown, fallbackLabel = '80mm'): PaperChars =>
  readNumber(value) > 0 ? mmToChars(value) : paperSizeLabelToChars(fallbackLabel);

export const paperDotsForChars = (chars: number): 384 | 576 => (chars <= 32 ? 384 : 576);

export const paperDotsForLabel = (label: string | null | undefined): 384 | 576 =>
  paperDotsForChars(paperSizeLabelToChars(label));
