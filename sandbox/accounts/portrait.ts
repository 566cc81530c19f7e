import { type Colour, canvas } from '../core/painter';

const walls: Colour[] = [
  [206, 190, 168],
  [150, 170, 176],
];
const clothes: Colour[] = [
  [150, 48, 62],
  [44, 74, 96],
];

/** Stands for the photo of a person. */
export const drawPortrait = (number: number): Promise<Buffer> =>
  canvas(320, walls[number % walls.length]!, ({ disc }) => {
    disc(120, 100, 340, walls[number % walls.length]!, { round: 0.3 });
    disc(160, 344, 132, clothes[number % clothes.length]!, { height: 14, round: 0.4, rough: 0.1 });
    disc(160, 232, 34, [168, 116, 82], { round: 0.3 });
    disc(160, 126, 74, [36, 26, 22], { height: 10, round: 0.3, rough: 0.3 });
    disc(160, 146, 60, [186, 130, 94], { height: 4, round: 0.35, rough: 0.06 });
    for (const x of [138, 182]) disc(x, 142, 6, [40, 28, 24], {});
    for (let step = -4; step <= 4; step += 1)
      disc(160 + step * 4, 176 - step * step * 0.4, 3, [150, 64, 60], {});
  });
