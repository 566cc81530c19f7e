import { isLowWindow } from '@/components/useTabletLayout';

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

/** A card with its picture beside the texts, with room for a price and both buttons. */
const MIN_FLAT_CELL_WIDTH = 232;
export const FLAT_PICTURE_WIDTH = 76;

/** Pictures give way to dishes that would else be out of sight. */
const SMALL_PHONE_BELOW = 700;

/** Two on every phone, three on a small tablet, and on a wide one as many as its width has room for. */
function billingGridColumns(contentWidth: number, isFlat: boolean): number {
  const room = contentWidth - 2 * BILLING_GRID_OUTER_PAD + BILLING_GRID_COL_GAP;
  if (isFlat) return Math.max(1, Math.floor(room / (MIN_FLAT_CELL_WIDTH + BILLING_GRID_COL_GAP)));
  if (contentWidth < PHONE_BELOW) return 2;
  const fitting = Math.floor(room / (MIN_CELL_WIDTH + BILLING_GRID_COL_GAP));
  return Math.min(fitting, Math.max(3, Math.floor(contentWidth / GOOD_CELL_WIDTH)));
}

const billingGridColumnWidth = (contentWidth: number, columns: number): number =>
  Math.floor((contentWidth - 2 * BILLING_GRID_OUTER_PAD - BILLING_GRID_COL_GAP * (columns - 1)) / columns);

function billingImageHeight(contentWidth: number, windowHeight: number): number {
  if (contentWidth >= PHONE_BELOW) return 112;
  return windowHeight < SMALL_PHONE_BELOW ? 72 : 92;
}

/** Name, price and buttons. */
function textsHeight(fontScale: number): number {
  return Math.ceil(NAME_HEIGHT * Math.min(MAX_FONT_SCALE, Math.max(1, fontScale))) + BUTTONS_HEIGHT;
}

export interface GridLayout {
  columns: number;
  cardWidth: number;
  imageHeight: number;
  /** With the gap below. Every row has this height, whatever it shows. */
  rowHeight: number;
  /** The picture stands beside the texts. */
  isFlat: boolean;
}

export function billingGridLayout(contentWidth: number, windowHeight: number, fontScale = 1): GridLayout {
  const isFlat = isLowWindow(windowHeight);
  const columns = billingGridColumns(contentWidth, isFlat);
  const texts = textsHeight(fontScale);
  const imageHeight = isFlat ? texts : billingImageHeight(contentWidth, windowHeight);
  return {
    columns,
    cardWidth: billingGridColumnWidth(contentWidth, columns),
    imageHeight,
    rowHeight: (isFlat ? 0 : imageHeight) + texts + BILLING_GRID_COL_GAP,
    isFlat,
  };
}
