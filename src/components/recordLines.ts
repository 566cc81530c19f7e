/** A record as the list draws it. */
export interface Entry<Item> {
  id: string;
  item: Item;
  isWide: boolean;
}

/** Records beside each other, or a wide one by itself. */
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

/** How much of the list is drawn above and below what is to be seen. */
export const ROOM = 700;

/** Of a line that was never drawn, until others were. */
const FIRST_GUESS = 100;

/** What the list knew when it last looked at its place. */
export interface Look {
  /** How far the list was scrolled. */
  offset: number;
  /** Where the first line begins, below the head. */
  headEnd: number;
  /** Of the view. */
  height: number;
  /** How much beyond the view may be drawn: less than `ROOM` while that is still being filled. */
  reach: number;
  /** So much of that is not behind but ahead of a finger that moves fast; negative upwards. */
  lead: number;
  /** Of the records drawn so far. */
  heights: ReadonlyMap<string, number>;
  /** The records that somebody pressed or typed in. */
  touched: ReadonlySet<string>;
}

interface Part<Item> {
  lines: readonly Line<Item>[];
  /** The last heading above these. */
  heading: Entry<Item> | undefined;
  /** Touched records before and after these. Out of sight their cards stay, with all that they are busy with. */
  keptAbove: readonly Entry<Item>[];
  keptBelow: readonly Entry<Item>[];
  /** The heights of what is left out. */
  above: number;
  below: number;
  /** While the list is scrolled to somewhere between these, no other line is due. */
  dueAbove: number;
  dueBelow: number;
}

/** The lines near the view. */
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

  // The list may have become shorter than the place where it was.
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
    // Sums of fractions never end at the same point.
    below: to < lines.length ? Math.max(0, total - end) : 0,
    dueAbove: from > 0 ? look.headEnd + above + ROOM : Number.NEGATIVE_INFINITY,
    dueBelow: to < lines.length ? look.headEnd + end - look.height - ROOM : Number.POSITIVE_INFINITY,
  };
}
