/*
 * Checks which lines of a long list are drawn for a given scroll position, and how much space
 * stands in for the rest. The first test sweeps offsets and reaches over 300 records of mixed
 * heights; the second covers an offset beyond the end.
 */
import { type Look, linesOf, partInView } from './recordLines';

/**
 * Repeatable, uneven heights: every seventh record is a heading of 30, the others lie between 60
 * and 299. Record 1, for example, is 113 high.
 */
const heightOf = (n: number) => (n % 7 === 0 ? 30 : 60 + ((n * 53) % 240));

test('wherever the list stands, its view is full and everything has its place', () => {
  const rows = Array.from({ length: 300 }, (_, n) => n);
  const lines = linesOf(rows, { columns: 3, idOf: String, isWide: (n) => n % 7 === 0 });
  const lineHeight = (line: (typeof lines)[number]) => Math.max(...line.map(({ item }) => heightOf(item)));
  const total = lines.reduce((sum, line) => sum + lineHeight(line), 0);
  const heights = new Map(rows.map((n) => [String(n), heightOf(n)]));
  const look: Look = { offset: 0, headEnd: 150, height: 640, reach: 0, lead: 0, heights, touched: new Set() };
  for (let offset = 0; offset < total; offset += 97) {
    for (const reach of [0, 250, 700]) {
      const part = partInView(lines, { ...look, offset, reach });
      const drawn = part.lines.reduce((sum, line) => sum + lineHeight(line), 0);
      expect(part.above + drawn + part.below).toBeCloseTo(total);
      // The head takes the first 150 points of the scrolled content, so at offset 0 the view
      // begins 150 above the first line.
      const top = offset - look.headEnd;
      expect(part.above).toBeLessThanOrEqual(Math.max(0, top));
      expect(part.above + drawn).toBeGreaterThanOrEqual(Math.min(total, top + look.height));
      // The last heading above the visible records is always drawn.
      const headed = partInView(lines, { ...look, offset, reach }, (n) => n % 7 === 0);
      const first = headed.lines[0]![0]!.item;
      // The nearest heading before the first drawn record: for 10 it is 7, for 7 it is 0. Record 0
      // has none before it.
      expect(headed.heading?.item).toBe(first === 0 ? undefined : first - 1 - ((first - 1) % 7));
      // The extra heading takes its 30 points out of the space above, so the records below it do
      // not shift.
      expect(headed.above).toBeCloseTo(part.above - (headed.heading ? 30 : 0));
      if (reach === 700) {
        expect(part.dueAbove).toBeLessThanOrEqual(offset);
        expect(part.dueBelow).toBeGreaterThanOrEqual(offset);
      }
    }
  }
});

test('a list that became shorter than its place shows its end', () => {
  const lines = linesOf(['a', 'b', 'c'], { columns: 1, idOf: String });
  // Far past the end of three records, of which only one has a known height. All lines must still
  // be drawn, with no space around them.
  const place = { offset: 90_000, headEnd: 0, height: 640, reach: 0, lead: 0 };
  const look: Look = { ...place, heights: new Map([['a', 80]]), touched: new Set() };
  expect(partInView(lines, look)).toMatchObject({ lines, above: 0, below: 0 });
});
