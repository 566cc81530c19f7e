import { type Bitmap, createBitmap } from './bitmap';

export interface PathCommand {
  command: string;
  args: number[];
}

/** A dot is printed when the outline covers this much of it. */
const INK_THRESHOLD = 0.45;
/** Straight pieces of a curve: at the size of a printed letter more of them change no dot. */
const CURVE_STEPS = 4;

/**
 * Fills outlines as a thermal printer would burn them. Edges are collected while the letters of a word are added; each
 * dot's share of ink follows from adding up, along its row, the area to the right of every edge.
 */
export class OutlineFiller {
  private readonly edges: number[] = [];
  private left = Number.POSITIVE_INFINITY;
  private right = Number.NEGATIVE_INFINITY;
  private top = Number.POSITIVE_INFINITY;
  private bottom = Number.NEGATIVE_INFINITY;

  /** Coordinates of the path have y pointing up; `x` and `y` place its origin in dots, y pointing down. */
  add(commands: readonly PathCommand[], scaleX: number, scaleY: number, x: number, y: number): void {
    let [startX, startY, penX, penY] = [0, 0, 0, 0];
    for (const { command, args } of commands) {
      if (command === 'closePath') {
        this.edge(penX, penY, startX, startY);
        continue;
      }
      const endX = x + args[args.length - 2]! * scaleX;
      const endY = y - args[args.length - 1]! * scaleY;
      if (command === 'moveTo') {
        startX = endX;
        startY = endY;
      } else if (command === 'quadraticCurveTo') {
        this.curve(penX, penY, x + args[0]! * scaleX, y - args[1]! * scaleY, endX, endY);
      } else {
        this.edge(penX, penY, endX, endY);
      }
      penX = endX;
      penY = endY;
    }
  }

  private curve(fromX: number, fromY: number, pullX: number, pullY: number, toX: number, toY: number): void {
    let penX = fromX;
    let penY = fromY;
    for (let step = 1; step <= CURVE_STEPS; step++) {
      const t = step / CURVE_STEPS;
      const start = (1 - t) * (1 - t);
      const pull = 2 * t * (1 - t);
      const nextX = start * fromX + pull * pullX + t * t * toX;
      const nextY = start * fromY + pull * pullY + t * t * toY;
      this.edge(penX, penY, nextX, nextY);
      penX = nextX;
      penY = nextY;
    }
  }

  private edge(fromX: number, fromY: number, toX: number, toY: number): void {
    this.edges.push(fromX, fromY, toX, toY);
    this.left = Math.min(this.left, fromX, toX);
    this.right = Math.max(this.right, fromX, toX);
    this.top = Math.min(this.top, fromY, toY);
    this.bottom = Math.max(this.bottom, fromY, toY);
  }

  /** The picture and where its upper left corner lies. */
  fill(): { bitmap: Bitmap; left: number; top: number } {
    if (this.edges.length === 0) return { bitmap: createBitmap(0, 0), left: 0, top: 0 };
    const left = Math.floor(this.left);
    const top = Math.floor(this.top);
    const bitmap = createBitmap(Math.ceil(this.right) - left, Math.ceil(this.bottom) - top);
    // One column more than the picture, for what the last dots pass on to their right.
    const stride = bitmap.width + 1;
    const change = new Float32Array(stride * bitmap.height + 1);
    for (let at = 0; at < this.edges.length; at += 4) {
      addEdge(
        change,
        stride,
        this.edges[at]! - left,
        this.edges[at + 1]! - top,
        this.edges[at + 2]! - left,
        this.edges[at + 3]! - top,
      );
    }
    for (let row = 0; row < bitmap.height; row++) {
      let ink = 0;
      for (let x = 0; x < bitmap.width; x++) {
        ink += change[row * stride + x]!;
        if (Math.abs(ink) > INK_THRESHOLD) bitmap.dots[row * bitmap.width + x] = 1;
      }
    }
    return { bitmap, left, top };
  }
}

/** Notes, for each row that the edge crosses, by how much the ink changes from one dot to the next. */
function addEdge(change: Float32Array, stride: number, x0: number, y0: number, x1: number, y1: number): void {
  if (y0 === y1) return;
  const direction = y0 < y1 ? 1 : -1;
  const topY = Math.min(y0, y1);
  const bottomY = Math.max(y0, y1);
  const slope = (x1 - x0) / (y1 - y0);
  let x = direction === 1 ? x0 : x1;
  for (let row = Math.floor(topY); row < bottomY; row++) {
    const height = Math.min(row + 1, bottomY) - Math.max(row, topY);
    const nextX = x + slope * height;
    addSpan(change, row * stride, Math.min(x, nextX), Math.max(x, nextX), direction * height);
    x = nextX;
  }
}

/** Spreads an edge's change of `amount` over the dots between `from` and `to`. */
function addSpan(change: Float32Array, row: number, from: number, to: number, amount: number): void {
  // The area to the right of the edge, summed up to each dot's right border, is the integral of a ramp.
  const first = Math.floor(from);
  const last = Math.floor(to);
  if (first === last) {
    const share = first + 1 - (from + to) / 2;
    change[row + first]! += amount * share;
    change[row + first + 1]! += amount * (1 - share);
    return;
  }
  let previousArea = 0;
  let previousInk = 0;
  for (let dot = first; dot <= last + 1; dot++) {
    const border = dot + 1;
    const area = border >= to ? border - (from + to) / 2 : (border - from) ** 2 / (2 * (to - from));
    const ink = area - previousArea;
    change[row + dot]! += amount * (ink - previousInk);
    previousArea = area;
    previousInk = ink;
  }
}
