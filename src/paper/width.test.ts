/*
 * Pins how paper widths given in millimetres, characters or labels are read, and which one counts
 * when a width is unusable.
 */
import {
  mmToChars,
  normalizePaperWidthChars,
  paperDotsForChars,
  paperDotsForLabel,
  paperSizeLabelToChars,
} from './width';

// 36 is the last number taken as narrow paper, and 58 is the exception above it. Zero and
// unreadable texts fall to 42.
test.each<[unknown, number]>([
  [58, 32],
  ['58 MM', 32],
  [32, 32],
  [36, 32],
  [37, 42],
  ['76', 42],
  [80, 42],
  [48, 42],
  [0, 42],
  ['wide', 42],
])('a width of %p gives %p characters', (width, chars) => {
  expect(mmToChars(width)).toBe(chars);
});

test('without a usable width the chosen paper size counts', () => {
  expect([undefined, null, '', -5, 'x'].map((width) => normalizePaperWidthChars(width, '58mm'))).toEqual(
    Array(5).fill(32),
  );
  expect(normalizePaperWidthChars(undefined)).toBe(42);
  expect(normalizePaperWidthChars(48, '58mm')).toBe(42);
  expect([paperSizeLabelToChars('58mm'), paperSizeLabelToChars('80mm'), paperSizeLabelToChars('')]).toEqual([
    32, 42, 42,
  ]);
  expect([paperDotsForChars(32), paperDotsForChars(33), paperDotsForLabel('58mm')]).toEqual([384, 576, 384]);
});
