import type { StoredRecord } from '../core/store';
import type { Dish } from './types';

/** A dish without anything that makes it a particular one. */
export const blankDish: Omit<Dish, keyof StoredRecord> = {
  name: '',
  nameHi: '',
  description: '',
  price: 0,
  category: '',
  sku: '',
  isVeg: null,
  isAvailable: true,
  prepTime: 15,
  popular: false,
  isBestseller: false,
  variants: [],
  addons: [],
  kitchenStation: 'kitchen',
  hiddenForStock: false,
};
