/*
 * Paints a dish from above on a square canvas of 480: the table first, then a plate unless it is a
 * drink, then the helping for its kind. `drawPlate` makes one random source and shares it with
 * `spread` and the helpings. The order of the calls to it is therefore part of the picture: one
 * more call in the middle shifts everything that is drawn after it.
 */
import { type Colour, canvas, type Painter } from '../core/painter';
import { fixedRandom } from '../core/seeding';

/** The way a dish lies on its plate, and the colour of its food. */
export type PlateLook = [
  kind: 'tikka' | 'curry' | 'rice' | 'bread' | 'sweets' | 'drink' | 'thali',
  colour: number,
];

/**
 * Many radii and some positions below are plain numbers chosen for 480, such as the plate's radius
 * of 206 around 240, so changing the size alone would not scale the picture.
 */
const size = 480;
const middle = size / 2;

const china: Colour = [238, 234, 226];
const steel: Colour = [176, 180, 184];
const coriander: Colour = [66, 120, 40];
const chilli: Colour = [180, 32, 24];
const cream: Colour = [250, 240, 218];
const onion: Colour = [196, 120, 150];
const char: Colour = [70, 38, 20];
const tables: Colour[] = [
  [96, 66, 44],
  [58, 62, 68],
  [148, 118, 88],
  [44, 74, 78],
];

/** Spreads things over a round place; `put` gets the position of each. */
type Spread = (
  x: number,
  y: number,
  radius: number,
  count: number,
  put: (x: number, y: number) => void,
) => void;

/**
 * Some helpings take `disc` out of the painter, so it has to work without `this`.
 */
type Helping = (painter: Painter, food: Colour, random: () => number, spread: Spread) => void;

/**
 * The food covers 86% of the radius and leaves the rest as rim: a bowl of 168 gets food up to
 * about 144.
 */
const bowl = (painter: Painter, x: number, y: number, radius: number, food: Colour, rim: Colour) => {
  painter.disc(x, y, radius, rim, { height: 12 });
  painter.disc(x, y, radius * 0.86, food, { rough: 0.22 });
};

const helpings: Record<PlateLook[0], Helping> = {
  tikka({ disc }, food, random, spread) {
    spread(middle, middle, 120, 11, (x, y) => {
      disc(x, y, 27 + random() * 9, food, { height: 16, round: 0.55, rough: 0.3 });
      // The burnt spot moves by at most 7 each way, so it stays on its piece, whose radius is at
      // least 27.
      disc(x + random() * 14 - 7, y + random() * 14 - 7, 6, char, { rough: 0.4 });
    });
    spread(middle, middle, 140, 12, (x, y) => disc(x, y, 8, onion, { height: 3, rough: 0.15 }));
    spread(middle, middle, 130, 26, (x, y) => disc(x, y, 4 + random() * 3, coriander, { height: 2 }));
  },
  curry(painter, food, random, spread) {
    bowl(painter, middle, middle, 168, food, china);
    // Lumps lie within 110 and are smaller than 25, so they stay inside the food at 144. Nothing
    // here clamps the lighter colour: a red of 224 becomes 246, but one above 233 would pass 255.
    spread(middle, middle, 110, 12, (x, y) =>
      painter.disc(x, y, 17 + random() * 8, [food[0] + 22, food[1] + 26, food[2] + 18], {
        height: 6,
        round: 0.4,
        rough: 0.2,
      }),
    );
    // A spiral of cream: 70 dots run from 14 to 83 away from the middle in about one and a quarter
    // turns.
    for (let turn = 0; turn < 70; turn += 1) {
      const [angle, far] = [turn / 9, 14 + turn];
      painter.disc(middle + Math.cos(angle) * far, middle + Math.sin(angle) * far, 4, cream, {});
    }
    spread(middle, middle, 100, 22, (x, y) => painter.disc(x, y, 3 + random() * 4, coriander, { height: 2 }));
  },
  rice({ disc }, food, random, spread) {
    // A darker bed under the grains, so that gaps between them don't show the plate.
    disc(middle, middle, 140, [food[0] - 40, food[1] - 40, food[2] - 20], { height: 6, rough: 0.3 });
    spread(middle, middle, 138, 950, (x, y) => {
      const light = random() * 50 - 18;
      // About three grains in ten are pale whatever the food; the others vary from 18 darker to 32
      // lighter.
      const grain: Colour =
        random() < 0.3 ? [246, 236, 206] : [food[0] + light, food[1] + light, food[2] + light];
      const [leanX, leanY] = [random() * 4 - 2, random() * 4 - 2];
      // Three discs in a row along a random lean make one longish grain.
      for (const step of [-1, 0, 1])
        disc(x + leanX * step, y + leanY * step, 4, grain, { height: 2, round: 0.4 });
    });
    spread(middle, middle, 90, 6, (x, y) =>
      disc(x, y, 20 + random() * 8, [food[0] - 50, food[1] - 60, food[2] - 14], {
        height: 12,
        round: 0.5,
        rough: 0.3,
      }),
    );
    spread(middle, middle, 125, 30, (x, y) => disc(x, y, 3 + random() * 4, coriander, { height: 2 }));
  },
  bread(painter, food, random, spread) {
    for (const [x, y, radius] of [
      [210, 220, 104],
      [262, 236, 100],
      [226, 274, 98],
    ] as const) {
      painter.disc(x, y, radius, food, { height: 10, round: 0.25, rough: 0.16 });
      // Spots keep to 85% of the radius: on the bread of 104 they reach 88 plus at most 11, so
      // none hangs over the edge.
      spread(x, y, radius * 0.85, 26, (spotX, spotY) =>
        painter.disc(spotX, spotY, 3 + random() * 8, [food[0] - 70, food[1] - 70, food[2] - 60], {
          rough: 0.5,
        }),
      );
    }
    bowl(painter, 338, 168, 46, [178, 84, 30], steel);
    spread(230, 260, 90, 18, (x, y) => painter.disc(x, y, 3 + random() * 3, coriander, { height: 2 }));
  },
  sweets({ disc }, food, random, spread) {
    for (let piece = 0; piece < 5; piece += 1) {
      // Five pieces stand 72 degrees apart, their middles about 87 from each other, so with a
      // radius of 44 they just touch.
      const angle = (piece / 5) * 2 * Math.PI + 0.3;
      const [x, y] = [middle + Math.cos(angle) * 74, middle + Math.sin(angle) * 74];
      disc(x, y, 44, food, { height: 18, round: 0.6, rough: 0.12 });
      spread(x, y, 22, 6, (nutX, nutY) => disc(nutX, nutY, 3 + random() * 2, [132, 160, 70], { height: 2 }));
    }
    // Fills the hole in the ring exactly: 74 - 44 = 30.
    disc(middle, middle, 30, cream, { height: 10, round: 0.5 });
  },
  drink({ disc }, food, random, spread) {
    disc(middle, middle, 112, [214, 224, 228], { height: 30, round: 0.2 });
    disc(middle, middle, 98, food, { round: 0.2, rough: 0.06 });
    spread(middle, middle, 78, 60, (x, y) =>
      disc(x, y, 2 + random() * 7, [food[0] + 26, food[1] + 26, food[2] + 26], { round: 0.4 }),
    );
    spread(middle - 20, middle - 20, 26, 6, (x, y) =>
      disc(x, y, 12, coriander, { height: 4, round: 0.3, rough: 0.25 }),
    );
  },
  thali(painter, food, random, spread) {
    const fillings: Colour[] = [food, [176, 54, 24], cream, [92, 116, 44], [110, 62, 30]];
    fillings.forEach((filling, index) => {
      // The circle is divided by seven but only five bowls are set, which leaves a gap for the two
      // discs drawn last. 122 + 46 = 168 keeps the bowls within the plate's inner disc of 172.
      const angle = (index / 7) * 2 * Math.PI - 2.9;
      bowl(painter, middle + Math.cos(angle) * 122, middle + Math.sin(angle) * 122, 46, filling, steel);
    });
    spread(middle + 10, middle + 30, 56, 330, (x, y) =>
      painter.disc(x, y, 4, [244 - random() * 14, 238 - random() * 16, 220], { height: 2, round: 0.3 }),
    );
    painter.disc(middle - 70, middle + 116, 42, [214, 164, 96], { height: 8, round: 0.3, rough: 0.2 });
    painter.disc(middle + 60, middle + 130, 26, chilli, { height: 8, round: 0.4, rough: 0.25 });
  },
};

/** Stands for the photo of a dish: it lies on a table, seen from above. The same number gives the same picture. */
export function drawPlate([kind, colour]: PlateLook, number: number): Promise<Buffer> {
  const random = fixedRandom(number);
  const spread: Spread = (x, y, radius, count, put) => {
    for (let index = 0; index < count; index += 1) {
      // The square root spreads things evenly over the area; without it they would crowd in the
      // middle. A random 0.25 gives half the radius, which encloses a quarter of the area.
      const [angle, far] = [random() * 2 * Math.PI, Math.sqrt(random()) * radius];
      put(x + Math.cos(angle) * far, y + Math.sin(angle) * far);
    }
  };
  // Takes red, green and blue out of one number: 0xc8641e becomes 200, 100, 30. Anything above
  // 0xffffff would give a red beyond 255.
  const food: Colour = [colour >> 16, (colour >> 8) & 255, colour & 255];
  // Numbers four apart get the same table. The number must be whole and not negative, or there is
  // no table at that index.
  return canvas(size, tables[number % tables.length]!, (painter) => {
    if (kind !== 'drink') {
      const plate = kind === 'thali' ? steel : china;
      painter.disc(middle, middle, 206, plate, { height: 16 });
      painter.disc(middle, middle, 172, plate.map((part) => part - 9) as Colour, {});
    }
    helpings[kind](painter, food, random, spread);
  });
}
