import {
  itemCategoryLabel,
  itemId,
  itemIsAvailable,
  itemIsVegTri,
  itemName,
  itemSortOrder,
  readPrice,
  UNSET_SORT_ORDER,
} from '@/domain/menu/accessors';
import type { MenuItemSaveInput } from '@/domain/menu/saveItem';
import type { MenuItem } from '@/domain/menu/types';

export interface MenuItemForm {
  /** '' for a new one. */
  _id: string;
  name: string;
  price: string;
  category: string;
  prepTime: string;
  /** null if it isn't known. */
  isVeg: boolean | null;
  isAvailable: boolean;
  sortOrder: string;
}

const USUAL_PLACE = 100;
const USUAL_MINUTES = 15;

export const NEW_ITEM: MenuItemForm = {
  _id: '',
  name: '',
  price: '',
  category: '',
  prepTime: String(USUAL_MINUTES),
  isVeg: true,
  isAvailable: true,
  sortOrder: String(USUAL_PLACE),
};

export function formFromItem(item: MenuItem): MenuItemForm {
  const place = itemSortOrder(item);
  return {
    _id: itemId(item),
    name: itemName(item),
    price: String(readPrice(item.price) ?? ''),
    category: itemCategoryLabel(item),
    prepTime: String(item.prepTime ?? USUAL_MINUTES),
    isVeg: itemIsVegTri(item),
    isAvailable: itemIsAvailable(item),
    sortOrder: String(place === UNSET_SORT_ORDER ? USUAL_PLACE : place),
  };
}

/** The members that the dish lacks, so that the form shows the usual value (see `useForm`). */
export const assumedOf = (item: MenuItem): (keyof MenuItemForm)[] => [
  ...(item.prepTime == null ? (['prepTime'] as const) : []),
  ...(itemSortOrder(item) === UNSET_SORT_ORDER ? (['sortOrder'] as const) : []),
];

/** Why the form can't be saved, as the key of the message; null if it can. */
export function faultOf({ name, price, category }: MenuItemForm): 'requiredFields' | 'invalidPrice' | null {
  if (![name, price, category].every((text) => text.trim())) return 'requiredFields';
  const amount = Number(price);
  return Number.isFinite(amount) && amount >= 0 ? null : 'invalidPrice';
}

export function saveInputOf({ _id, name, price, category, prepTime, sortOrder, ...choices }: MenuItemForm) {
  const [minutes, place] = [Number(prepTime), Number(sortOrder)];
  const input: MenuItemSaveInput = {
    name: name.trim(),
    price: Number(price),
    category: category.trim(),
    prepTime: minutes > 0 ? minutes : USUAL_MINUTES,
    sortOrder: place >= 0 ? place : USUAL_PLACE,
    ...choices,
  };
  return input;
}

/** The part of the request that holds what was changed in the form. */
export function changesOf(form: MenuItemForm, changed: Partial<MenuItemForm>): Partial<MenuItemSaveInput> {
  return Object.fromEntries(Object.entries(saveInputOf(form)).filter(([name]) => name in changed));
}

/** The place one step up or down from the typed one; 1 is the top. */
export function stepPlace(text: string, step: 1 | -1): string {
  const place = Number(text);
  return String(Math.max(1, (Number.isNaN(place) ? USUAL_PLACE : place) + step));
}
