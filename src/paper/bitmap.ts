/** A black and white picture, one byte a dot: 1 is printed, 0 stays white. */
export interface Bitmap {
  width: number;
  height: number;
  dots: Uint8Array;
}

export const createBitmap = (width: number, height: number): Bitmap => ({
  width,
  height,
  dots: new Uint8Array(width * height),
});

/** Puts the dots of `source` over those of `target`; what falls outside is left out. */
export function draw(target: Bitmap, source: Bitmap, left: number, top: number): void {
  const from = Math.max(0, -left);
  const to = Math.min(source.width, target.width - left);
  for (let row = Math.max(0, -top); row < Math.min(source.height, target.height - top); row++) {
    const sourceRow = row * source.width;
    const targetRow = (row + top) * target.width + left;
    for (let x = from; x < to; x++) {
      if (source.dots[sourceRow + x]) target.dots[targetRow + x] = 1;
    }
  }
}

/** Eight dots a byte, the leftmost in the highest bit, each row beginning with a new byte. */
export function packRows(bitmap: Bitmap, firstRow = 0, rowCount = bitmap.height - firstRow): Uint8Array {
  const stride = Math.ceil(bitmap.width / 8);
  const packed = new Uint8Array(stride * rowCount);
  for (let row = 0; row < rowCount; row++) {
    const start = (firstRow + row) * bitmap.width;
    const end = start + bitmap.width;
    // Most of a picture is white: the search for the next dot is native and so much faster than a look at each one.
    for (let at = bitmap.dots.indexOf(1, start); at !== -1 && at < end; at = bitmap.dots.indexOf(1, at + 1)) {
      const x = at - start;
      packed[row * stride + (x >> 3)]! |= 0x80 >> (x & 7);
    }
  }
  return packed;
}

/** Pictures one below the other, each in the middle. */
export function stack(pictures: readonly Bitmap[], width: number): Bitmap {
  const sheet = createBitmap(
    width,
    pictures.reduce((height, picture) => height + picture.height, 0),
  );
  let top = 0;
  for (const picture of pictures) {
    draw(sheet, picture, Math.floor((width - picture.width) / 2), top);
    top += picture.height;
  }
  return sheet;
}
