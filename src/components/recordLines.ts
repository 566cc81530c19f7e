/** A record with what the list needs to place it. */
interface Entry<Item> {
  id: string;
  item: Item;
  isWide: boolean;
}

/** Records side by side, or one that takes the whole width. */
export type Line<Item> = readonly Entry<Item>[];

interface Shape<Item> {
  columns: number;
  idOf: (item: Item, place: number) => string;
  isWide?: (item: Item) => boolean;
}

export function linesOf<Item>(
  rows: readonly Item[],
  { columns, idOf, isWide }: Shape<Item>,
): readonly Line<Item>[] {
  const lines: Entry<Item>[][] = [];
  let open: Entry<Item>[] | undefined;
  rows.forEach((item, place) => {
    const entry = { id: idOf(item, place), item, isWide: columns === 1 || isWide?.(item) === true };
    if (open && !entry.isWide && open.length < columns) {
      open.push(entry);
    } else {
      lines.push([entry]);
      open = entry.isWide ? undefined : lines.at(-1);
    }
  });
  return lines;
}

/** How many points of the list are drawn above and below its visible part. */
export const ROOM = 700;

/** Assumed height of a line while none has been drawn; later the average of those drawn. */
const FIRST_GUESS = 100;

/** What the list knew when it last decided which lines to draw. */
export interface Look {
  /** How far the list was scrolled. */
  offset: number;
  /** Where the head ends and the first line begins. */
  headEnd: number;
  /** Height of the visible part. */
  height: number;
  /** How far beyond the visible part lines are drawn. It grows to `ROOM` step by step. */
  reach: number;
  /** During fast scrolling the drawn part is shifted so far in the direction of the scrolling; negative is up. */
  lead: number;
  /** The height of each record that has been drawn. */
  heights: ReadonlyMap<string, number>;
  /** The records that somebody pressed or typed in. */
  touched: ReadonlySet<string>;
}

interface Part<Item> {
  lines: readonly Line<Item>[];
  /** The last heading above `lines`. It is drawn too, because it stays in view. */
  heading: Entry<Item> | undefined;
  /** Touched records above and below `lines`. They stay mounted, hidden: they may be saving or hold typed text. */
  keptAbove: readonly Entry<Item>[];
  keptBelow: readonly Entry<Item>[];
  /** How high the lines are that aren't drawn, above and below. */
  above: number;
  below: number;
  /** As long as the scroll position lies between these two, the drawn lines are enough. */
  dueAbove: number;
  dueBelow: number;
}

export function partInView<Item>(
  lines: readonly Line<Item>[],
  look: Look,
  isHeading: (item: Item) => boolean = () => false,
): Part<Item> {
  const known = lines.map((line) =>
    line.reduce((most, { id }) => Math.max(most, look.heights.get(id) ?? 0), 0),
  );
  const knownTotal = known.reduce((sum, height) => sum + height, 0);
  const usual = knownTotal > 0 ? knownTotal / known.filter(Boolean).length : FIRST_GUESS;
  const heightOf = (line: number) => known[line] || usual;
  const total = knownTotal + usual * known.filter((height) => height === 0).length;

  // The list may have become shorter since it was scrolled, so that the old position lies beyond its end.
  const top = Math.min(look.offset - look.headEnd, Math.max(0, total - look.height));
  let from = 0;
  let above = 0;
  while (from < lines.length - 1 && above + heightOf(from) <= top - look.reach + look.lead) {
    above += heightOf(from);
    from += 1;
  }
  let to = from;
  let end = above;
  while (to < lines.length && (to === from || end < top + look.height + look.reach + look.lead)) {
    end += heightOf(to);
    to += 1;
  }
  const headingPlace = lines.slice(0, from).findLastIndex(([entry]) => isHeading(entry!.item));
  const heading = lines[headingPlace]?.[0];
  const touchedOf = (others: readonly Line<Item>[]) =>
    look.touched.size > 0
      ? others.flat().filter((entry) => entry !== heading && look.touched.has(entry.id))
      : [];
  return {
    lines: lines.slice(from, to),
    heading,
    keptAbove: touchedOf(lines.slice(0, from)),
    keptBelow: touchedOf(lines.slice(to)),
    above: heading ? Math.max(0, above - heightOf(headingPlace)) : above,
    // Exactly 0 at the end of the list, because that is what asks for the next page. `total - end` would leave a
    // rounding error.
    below: to < lines.length ? Math.max(0, total - end) : 0,
    dueAbove: from > 0 ? look.headEnd + above + ROOM : Number.NEGATIVE_INFINITY,
    dueBelow: to < lines.length ? look.headEnd + end - look.height - ROOM : Number.POSITIVE_INFINITY,
  };
}
