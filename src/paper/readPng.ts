import { unzlibSync } from 'fflate';
import { concat } from './concat';

export interface GreyPicture {
  width: number;
  height: number;
  /** 0 black to 1 white, on white paper where the picture is transparent. */
  light: Float32Array;
}

/** By colour type: grey, colour, grey with transparency, colour with transparency. */
const SAMPLES_PER_DOT: Record<number, number> = { 0: 1, 2: 3, 4: 2, 6: 4 };

/** Reads the PNG files that picture libraries write: 8 bits a sample, not interlaced, no palette. */
export function readPng(file: Uint8Array): GreyPicture {
  const view = new DataView(file.buffer, file.byteOffset, file.byteLength);
  const width = view.getUint32(16);
  const height = view.getUint32(20);
  const samples = SAMPLES_PER_DOT[view.getUint8(25)];
  const isInterlaced = view.getUint8(28) !== 0;
  if (view.getUint8(24) !== 8 || !samples || isInterlaced)
    throw new Error('This kind of PNG file is not supported');

  const stride = width * samples;
  const data = removeFilters(unzlibSync(imageData(file, view)), stride, samples, height);
  const light = new Float32Array(width * height);
  for (let dot = 0; dot < light.length; dot++) {
    const at = dot * samples;
    const grey = samples < 3 ? data[at]! : 0.299 * data[at]! + 0.587 * data[at + 1]! + 0.114 * data[at + 2]!;
    const opacity = samples % 2 === 0 ? data[at + samples - 1]! / 255 : 1;
    light[dot] = 1 - opacity * (1 - grey / 255);
  }
  return { width, height, light };
}

function imageData(file: Uint8Array, view: DataView): Uint8Array {
  const parts: Uint8Array[] = [];
  for (let at = 8; at + 8 <= file.length; ) {
    const length = view.getUint32(at);
    if (String.fromCharCode(...file.subarray(at + 4, at + 8)) === 'IDAT') {
      parts.push(file.subarray(at + 8, at + 8 + length));
    }
    at += length + 12;
  }
  return concat(parts);
}

/** Each byte is stored as its difference from a guess made of its neighbours to the left and above. */
function removeFilters(data: Uint8Array, stride: number, samples: number, height: number): Uint8Array {
  const result = new Uint8Array(stride * height);
  for (let row = 0; row < height; row++) {
    const filter = data[row * (stride + 1)]!;
    for (let x = 0; x < stride; x++) {
      const at = row * stride + x;
      const left = x >= samples ? result[at - samples]! : 0;
      const above = row > 0 ? result[at - stride]! : 0;
      let guess = 0;
      if (filter === 1) guess = left;
      else if (filter === 2) guess = above;
      else if (filter === 3) guess = (left + above) >> 1;
      else if (filter === 4)
        guess = nearest(left, above, x >= samples && row > 0 ? result[at - stride - samples]! : 0);
      result[at] = data[row * (stride + 1) + 1 + x]! + guess;
    }
  }
  return result;
}

/** The neighbour that is closest to where the three of them point. */
function nearest(left: number, above: number, corner: number): number {
  const estimate = left + above - corner;
  const fromLeft = Math.abs(estimate - left);
  const fromAbove = Math.abs(estimate - above);
  const fromCorner = Math.abs(estimate - corner);
  if (fromLeft <= fromAbove && fromLeft <= fromCorner) return left;
  return fromAbove <= fromCorner ? above : corner;
}
