export const BILLING_GRID_OUTER_PAD = 12;
export const BILLING_GRID_COL_GAP = 8;

const MIN_CELL_WIDTH = 168;
/** Wide enough for a long name in two lines. */
const GOOD_CELL_WIDTH = 230;
const PHONE_BELOW = 480;

/** Below the picture: two lines of a name, which grow with the letters that the user has set, and price and buttons. */
const NAME_HEIGHT = 48;
const BUTTONS_HEIGHT = 52;
export const MAX_FONT_SCALE = 1.5;

/** Two on every phone, three on a small tablet, and on a wide one as many as its width has room for. */
export function billingGridColumns(contentWidth: number): number {
  if (contentWidth < PHONE_BELOW) return 2;
  const room = contentWidth - 2 * BILLING_GRID_OUTER_PAD + BILLING_GRID_COL_GAP;
  const fitting = Math.floor(room / (MIN_CELL_WIDTH + BILLING_GRID_COL_GAP));
  return Math.min(fitting, Math.max(3, Math.floor(contentWidth / GOOD_CELL_WIDTH)));
}

export const billingGridColumnWidth = (contentWidth: number, columns: number): number =>
  Math.floor((contentWidth - 2 * BILLING_GRID_OUTER_PAD - BILLING_GRID_COL_GAP * (columns - 1)) / columns);

/** Pictures give way where the screen is low: dishes on the screen need no search. */
export function billingImageHeight(contentWidth: number, isCompact: boolean): number {
  if (isCompact) return 56;
  return contentWidth < PHONE_BELOW ? 92 : 112;
}

/** With the gap below. Every row has this height, whatever it shows. */
export function billingMenuGridRowHeight(imageHeight: number, fontScale = 1): number {
  const nameHeight = Math.ceil(NAME_HEIGHT * Math.min(MAX_FONT_SCALE, Math.max(1, fontScale)));
  return imageHeight + nameHeight + BUTTONS_HEIGHT + BILLING_GRID_COL_GAP;
}

export interface GridLayout {
  columns: number;
  cardWidth: number;
  imageHeight: number;
  rowHeight: number;
}

export function billingGridLayout(contentWidth: number, isCompact: boolean, fontScale = 1): GridLayout {
  const columns = billingGridColumns(contentWidth);
  const imageHeight = billingImageHeight(contentWidth, isCompact);
  return {
    columns,
    cardWidth: billingGridColumnWidth(contentWidth, columns),
    imageHeight,
    rowHeight: billingMenuGridRowHeight(imageHeight, fontScale),
  };
}
