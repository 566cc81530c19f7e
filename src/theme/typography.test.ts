import { readFileSync } from 'node:fs';
import { create, type Font } from 'fontkit/core';
import '@/paper/typesetter';
import { Type } from './typography';

const root = 'node_modules/@expo-google-fonts/noto-sans-devanagari';
const font = create(readFileSync(`${root}/700Bold/NotoSansDevanagari_700Bold.ttf`)) as Font;

/** How far the letters reach above and below the baseline, as a part of the font size. */
function reachOf(word: string) {
  const boxes = font.layout(word).glyphs.map(({ bbox }) => bbox);
  const highest = Math.max(...boxes.map(({ maxY }) => (Number.isFinite(maxY) ? maxY : 0)));
  const lowest = Math.min(...boxes.map(({ minY }) => (Number.isFinite(minY) ? minY : 0)));
  return { above: highest / font.unitsPerEm, below: -lowest / font.unitsPerEm };
}

/** Android draws Latin and Hindi letters on the same baseline, and cuts off what is higher or lower than the line. */
function roomIn({ fontSize, lineHeight }: { fontSize: number; lineHeight: number }) {
  const above = 0.927 * fontSize;
  const below = (-font.descent / font.unitsPerEm) * fontSize;
  const spare = (lineHeight - above - below) / 2;
  return { above: above + spare, below: below + spare };
}

const UNSEEN = 0.5;

test.each(['h2', 'h3', 'bodyLg', 'bodyMd', 'body', 'label', 'caption'] as const)(
  '%s shows Hindi letters with all their signs',
  (name) => {
    const room = roomIn(Type[name]);
    for (const word of ['चिट्ठूँ', 'र्कीं', 'ह्रू', 'ट्रैफ़िक', 'हूँ']) {
      const { above, below } = reachOf(word);
      expect(above * Type[name].fontSize).toBeLessThan(room.above + UNSEEN);
      expect(below * Type[name].fontSize).toBeLessThan(room.below + UNSEEN);
    }
  },
);
