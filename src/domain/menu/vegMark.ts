/*
 * Decides whether a dish is marked veg, nonveg or unknown. What the record's own fields say comes
 * first; the words of its name and category are tried only when no field holds a known value.
 */
import { isRecord } from '@/utils/serverValues';
import { itemCategoryName, itemName } from './accessors';
import type { MenuItem } from './types';

export type VegMark = 'veg' | 'nonveg' | 'unknown';

const VEG_FIELDS = [
  'isVeg',
  'isPureVeg',
  'pureVeg',
  'is_veg',
  'veg',
  'vegType',
  'veg_type',
  'foodType',
  'food_type',
  'type',
];
const VEG_VALUES = ['true', '1', 'veg', 'vegetarian', 'v', 'green'];
const NONVEG_VALUES = ['false', '0', 'nonveg', 'nonvegetarian', 'nv', 'nveg', 'red'];

/** What the record itself says. */
export function resolveMenuItemVegMark(item: unknown): 'veg' | 'nonveg' | 'unset' {
  if (!isRecord(item)) return 'unset';
  // The first field with a known value decides; one with another value is passed over.
  for (const field of VEG_FIELDS) {
    // "Non-Veg" is compared as "nonveg" and the boolean false as "false"; null becomes '', which
    // is in neither list.
    const value = String(item[field] ?? '')
      .toLowerCase()
      .replace(/[\s_-]/g, '');
    if (VEG_VALUES.includes(value)) return 'veg';
    if (NONVEG_VALUES.includes(value)) return 'nonveg';
  }
  return 'unset';
}

/**
 * White space separates the alternatives, so a space within one has to be written as `\\s`.
 */
const words = (list: string) => new RegExp(`\\b(?:${list.trim().replace(/\s+/g, '|')})\\b`, 'i');

const MEAT = words(`
  chickens? muttons? lambs? goats? fish(?:es)? prawns? shrimps? crabs? lobsters? eggs? omelett?es? omelets? salami
  bacon pork beef turkey ducks? seafood meats? meatballs? non[\\s-]*veg`);
const VEGETARIAN = words(`
  veg veggie vegetarian eggless paneer palak dal dosa idli vada uttapam poha upma chai coffee tea lassi paratha roti naan
  poori chapati chana rajma aloo gobi bhindi baingan kulfi rasmalai gulab jalebi mithai ice\\s*cream`);
/** Made of meat, unless something vegetarian is named with them. */
const USUALLY_MEAT = words('tikka seekh keema');

/** What the words of name and category tell; null when they tell nothing. */
export function inferVegFromItemText(item: MenuItem): 'veg' | 'nonveg' | null {
  const text = `${itemName(item)} ${itemCategoryName(item)}`;
  // The order matters: "Chicken Dal" is nonveg despite the dal, "Non Veg Thali" isn't caught by
  // "veg", and "Paneer Tikka" is veg before "tikka" is looked at.
  if (MEAT.test(text)) return 'nonveg';
  if (VEGETARIAN.test(text)) return 'veg';
  return USUALLY_MEAT.test(text) ? 'nonveg' : null;
}

export function resolveMenuItemVegMarkForDisplay(item: MenuItem): VegMark {
  const mark = resolveMenuItemVegMark(item);
  return mark === 'unset' ? (inferVegFromItemText(item) ?? 'unknown') : mark;
}
