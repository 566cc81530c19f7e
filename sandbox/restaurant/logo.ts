/*
 * Paints the logo from back to front around the centre at 160: later discs cover earlier ones, so
 * the order of calls makes the rings.
 */
import { type Colour, canvas } from '../core/painter';

const white: Colour = [250, 246, 238];
const red: Colour = [138, 34, 44];
const gold: Colour = [232, 186, 92];

/** A flower of eight petals on a plate. */
export const drawLogo = (): Promise<Buffer> =>
  canvas(320, white, ({ disc }) => {
    disc(160, 160, 230, white, {});
    disc(160, 160, 146, red, {});
    disc(160, 160, 132, white, {});
    disc(160, 160, 124, red, {});
    for (let petal = 0; petal < 8; petal += 1) {
      // Petals stand 45 degrees apart; petal 2 has its outermost disc at (160, 244).
      const angle = (petal / 8) * 2 * Math.PI;
      for (const [far, radius] of [
        [84, 15],
        [62, 22],
        [44, 16],
      ] as const) {
        disc(160 + Math.cos(angle) * far, 160 + Math.sin(angle) * far, radius, gold, {});
      }
    }
    disc(160, 160, 26, red, {});
    disc(160, 160, 15, gold, {});
  });
