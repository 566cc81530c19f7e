import { useQuery } from '@tanstack/react-query';
import { itemId } from '@/domain/menu/accessors';
import { shownPrice } from '@/domain/menu/options';
import type { MenuItem } from '@/domain/menu/types';
import { useMenuItems } from '@/domain/menu/useMenu';
import { useFreshQuery } from '@/server/cache/useFreshQuery';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantIdOf } from '@/server/session/authUser';
import { shareById } from '@/utils/shareById';
import { useRawMaterials } from '../materials';
import type { RawMaterial } from '../types';
import { type IngredientMapping, ingredientMappingAPI } from './api';
import { buildRecipeMetricsByMenuItem, type RecipeMetrics } from './metrics';

const KEY = ['inventory', 'ingredient-mappings'] as const;

/** A form that begins with an old recipe would delete ingredients that a colleague has added since. */
export const useMenuItemRecipe = (menuItemId: string) =>
  useFreshQuery({
    queryKey: [...KEY, menuItemId],
    queryFn: () => ingredientMappingAPI.getMappingsByMenuItem(menuItemId),
  });

export const useAllIngredientMappings = () =>
  useQuery({
    queryKey: [...KEY, 'all'],
    queryFn: ingredientMappingAPI.getAllMappings,
    structuralSharing: shareById,
    staleTime: 60_000,
  });

export interface DishRecipe {
  id: string;
  dish: MenuItem;
  price: number;
  metrics: RecipeMetrics;
}

/** All dishes in the menu's order, with what they cost and earn; a paged load for `RecordList`. */
export function useMenuRecipes() {
  const menu = useMenuItems(useAuthStore(({ user }) => restaurantIdOf(user)));
  const mappings = useAllIngredientMappings();
  const materials = useRawMaterials();
  const hasMenu = menu.all.length > 0 || menu.isSuccess;
  // With only some of the three, dishes would seem to have no recipe, or to cost nothing.
  const isLoaded = hasMenu && mappings.data && materials.data;
  return {
    data: isLoaded ? recipesOf(menu.all, mappings.data, materials.data) : undefined,
    isError: menu.error !== null || [mappings, materials].some(({ data, isError }) => isError && !data),
    refetch: () => Promise.all([menu.refetch(), mappings.refetch(), materials.refetch()]),
    hasNextPage: menu.hasNextPage,
    isFetchingNextPage: menu.isFetchingNextPage,
    isFetchNextPageError: menu.isCutShort,
    fetchNextPage: menu.fetchNextPage,
  };
}

function recipesOf(
  dishes: readonly MenuItem[],
  mappings: readonly IngredientMapping[],
  materials: readonly RawMaterial[],
): DishRecipe[] {
  const prices = new Map(dishes.map((dish) => [itemId(dish), shownPrice(dish)]));
  const metrics = buildRecipeMetricsByMenuItem(prices, mappings, materials);
  return dishes.map((dish) => {
    const id = itemId(dish);
    return { id, dish, price: shownPrice(dish), metrics: metrics.get(id)! };
  });
}
