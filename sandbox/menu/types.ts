import type { KitchenStation } from '../accounts/types';
import type { StoredRecord } from '../core/store';

export interface Category extends StoredRecord {
  name: string;
  /** Without one of its own, the name tells it. */
  kitchenStation?: KitchenStation;
}

/** A size or an extra of a dish. */
export interface DishOption {
  _id: string;
  name: string;
  price: number;
}

/** A dish as it is stored. `dishView` makes the record that clients see. */
export interface Dish extends StoredRecord {
  name: string;
  nameHi: string;
  description: string;
  price: number;
  /** The category's name, kept also when the category is gone. */
  category: string;
  sku: string;
  sortOrder?: number;
  isVeg: boolean | null;
  isAvailable: boolean;
  prepTime: number;
  /** Path of the picture, "/uploads/menu/…". */
  image?: string;
  imageUpdatedAt?: string;
  popular: boolean;
  isBestseller: boolean;
  variants: DishOption[];
  addons: DishOption[];
  /** Counts while the dish has no category: see `stationOfDish`. */
  kitchenStation: KitchenStation;
  /** Hidden because an ingredient ran out, and to stay so until somebody switches the dish on. */
  hiddenForStock: boolean;
}
