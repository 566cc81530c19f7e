/**
 * A dish of the menu, or an item typed at the counter (its `_id` begins "custom-"). Records come from the server, from
 * the device's copy of the menu and from parked carts, so every field can be missing.
 */
export interface MenuItem {
  _id?: string;
  id?: string;
  name?: string;
  /** The name in Latin letters, for printers. */
  nameRoman?: string;
  nameHi?: string;
  description?: string;
  price?: number | string;
  category?: string | { _id?: string; name?: string } | null;
  sku?: string;
  sortOrder?: number | string | null;
  priority?: number | string | null;
  displayOrder?: number | string | null;
  isVeg?: boolean | string | null;
  isPureVeg?: boolean;
  pureVeg?: boolean;
  isAvailable?: boolean | string | number;
  /** Minutes. */
  prepTime?: number | string | null;

  image?: unknown;
  imageUrl?: unknown;
  imagePath?: unknown;
  thumbnailUrl?: unknown;
  thumbnail?: unknown;
  photo?: unknown;
  coverImage?: unknown;
  imageUpdatedAt?: string | number;

  popular?: boolean;
  orderCount?: number;
  isBestseller?: boolean;

  /** Sizes and extras come in several shapes: `options.ts` reads them. */
  variants?: unknown;
  sizes?: unknown;
  addons?: unknown;
  modifiers?: unknown;
  modifierGroups?: unknown;
  extras?: unknown;
  hasVariants?: boolean;
  hasAddons?: boolean;
  requiresCustomization?: boolean;

  kitchenStation?: string;
  /** An ingredient ran out; `blockedReason` says which. */
  ingredientBlocked?: boolean;
  blockedReason?: string;
  updatedAt?: string;

  // Items typed at the counter:
  isCustomItem?: boolean;
  customCategory?: string;
  applyTaxes?: boolean;
}

export interface MenuCategory {
  _id?: string;
  name?: string;
  kitchenStation?: string;
}
