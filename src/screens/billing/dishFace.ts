/*
 * Turns a menu item into the ready-made texts, colours and picture reference that a card shows.
 * `dishFace` looks in a cache for the given language first and has `makeFace` build the face only
 * on a miss. The cache goes by object identity, so a changed dish must arrive as a new object: one
 * changed in place would keep its old face.
 */
import { itemCategoryName } from '@/domain/menu/accessors';
import {
  comboMenuCardTitle,
  menuItemCardSubtitle,
  parseMenuItemComboDisplay,
} from '@/domain/menu/comboNames';
import { displayMenuItemName } from '@/domain/menu/displayNames';
import { menuItemImageRef } from '@/domain/menu/images';
import { shownPrice } from '@/domain/menu/options';
import type { MenuItem } from '@/domain/menu/types';
import { resolveMenuItemVegMarkForDisplay, type VegMark } from '@/domain/menu/vegMark';
import type { AppLanguage } from '@/i18n';
import { Colors } from '@/theme';
import { firstLetters } from '@/utils/firstLetters';
import { formatRupees } from '@/utils/money';
import { toTitleCaseWords } from '@/utils/toTitleCaseWords';

/** What a card shows of a dish, apart from how many are ordered. */
export interface DishFace {
  /**
   * In the chosen language, but without the title case that `title` gets in English.
   */
  name: string;
  title: string;
  /** The dishes in a combo. */
  subtitle: string | null;
  /**
   * A question mark if the name yields no letter.
   */
  initial: string;
  price: string;
  veg: VegMark;
  picture: string;
  plate: Plate;
}

interface Plate {
  background: string;
  letter: string;
}

/**
 * The first match wins, so the order counts: "Sweet Bread" fits the second and the third entry and
 * gets the dessert colours. The patterns match parts of words too, in either case.
 */
const PLATES: [words: RegExp, plate: Plate][] = [
  [
    /beverage|drink|juice|coffee|tea|shake|smoothie|soda/i,
    { background: '#FEF3C7', letter: Colors.badge.warning.text },
  ],
  [/dessert|sweet|ice\s*cream|cake|pastry/i, { background: '#FCE7F3', letter: '#9D174D' }],
  [/food|main|curry|rice|bread|starter|appetizer|snack|combo/i, { background: '#ECFDF5', letter: '#047857' }],
];
const OTHER_PLATE: Plate = { background: '#F3F4F6', letter: '#374151' };

const plateOf = (category: string): Plate =>
  PLATES.find(([words]) => words.test(category))?.[1] ?? OTHER_PLATE;

function makeFace(item: MenuItem, language: AppLanguage): DishFace {
  const name = displayMenuItemName(item, language);
  // Hindi names stay as they are; title case and upper case are applied to the other language
  // only.
  const written = language === 'hi' ? name : toTitleCaseWords(name);
  const combo = parseMenuItemComboDisplay(written);
  const veg = resolveMenuItemVegMarkForDisplay(item);
  // Such a combo has no variant label to tell it apart, so its title becomes the headline with
  // "(Veg)".
  const isPlainVegCombo = combo.hasComboBreakdown && !combo.variantLabel && veg === 'veg';
  const initial = firstLetters(name, 1) || '?';
  return {
    name,
    title: isPlainVegCombo ? `${combo.headline} (Veg)` : comboMenuCardTitle(combo, written),
    subtitle: menuItemCardSubtitle(combo.includes),
    initial: language === 'hi' ? initial : initial.toUpperCase(),
    price: formatRupees(shownPrice(item)),
    veg,
    picture: menuItemImageRef(item),
    plate: plateOf(itemCategoryName(item)),
  };
}

/**
 * Weak keys let a face go together with its record once nothing else holds that record.
 */
const faces: Record<AppLanguage, WeakMap<MenuItem, DishFace>> = { en: new WeakMap(), hi: new WeakMap() };

/** Kept for each record, because scrolling the menu asks for it many times a second. */
export function dishFace(item: MenuItem, language: AppLanguage): DishFace {
  const known = faces[language].get(item);
  if (known) return known;
  const face = makeFace(item, language);
  faces[language].set(item, face);
  return face;
}
