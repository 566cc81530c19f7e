import { isLowWindow } from '@/components/useTabletLayout';

export const BILLING_GRID_OUTER_PAD = 12;
export const BILLING_GRID_COL_GAP = 8;

const MIN_CELL_WIDTH = 168;
/** At this width a long name fits into two lines. */
const GOOD_CELL_WIDTH = 230;
const PHONE_BELOW = 480;

/** Heights below the picture: the name's two lines, which grow with the device's text size, and price and buttons. */
const NAME_HEIGHT = 48;
const BUTTONS_HEIGHT = 52;
export const MAX_FONT_SCALE = 1.5;

/** The least width of a card with its picture beside the texts: a price and both buttons must fit. */
const MIN_FLAT_CELL_WIDTH = 232;
export const FLAT_PICTURE_WIDTH = 76;

/** In a lower window the pictures are smaller, so that more dishes are in view. */
const SMALL_PHONE_BELOW = 700;

/** Two columns on a phone, three on a small tablet, and more on a wide one as far as the cards stay wide enough. */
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
  /** Height of a row with the gap below it. All rows have the same, whatever they show. */
  rowHeight: number;
  /** The picture is beside the texts, not above them. */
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
