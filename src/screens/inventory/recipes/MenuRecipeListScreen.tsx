/*
 * Lists the dishes with the state of their recipes and opens the one that is tapped. The query's
 * dishes pass through the text search and then the chosen filter; both live in this screen's
 * state. The health panel gets the unfiltered data, so its input does not change with the search.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { ChipRow } from '@/components/ChipRow';
import { RecordList } from '@/components/RecordList';
import { useTabletLayout } from '@/components/useTabletLayout';
import {
  matchesRecipeFilter,
  medianSellingPrice,
  type RecipeFilter,
} from '@/domain/inventory/recipes/metrics';
import { type DishRecipe, useMenuRecipes } from '@/domain/inventory/recipes/queries';
import { itemCategoryLabel } from '@/domain/menu/accessors';
import { displayMenuItemName, translateCategoryForDisplay } from '@/domain/menu/displayNames';
import { useTranslation } from '@/i18n';
import { InventoryEmptyState } from '../kit/InventoryEmptyState';
import { InventoryScreenShell } from '../kit/InventoryScreenShell';
import { InventorySearchBar } from '../kit/InventorySearchBar';
import { RecipeCard } from './RecipeCard';
import { RecipeHealth } from './RecipeHealth';

export function MenuRecipeListScreen() {
  const { t, language } = useTranslation();
  const navigation = useNavigation();
  const { isTablet } = useTabletLayout();
  const [text, setText] = useState('');
  const [filter, setFilter] = useState<RecipeFilter>('ALL');
  const recipes = useMenuRecipes();
  const dishes = recipes.data ?? [];
  // Taken from all dishes, before search and filter. If it came from the found ones, typing would
  // move the limit and a dish could change its group.
  const medianPrice = medianSellingPrice(dishes.map(({ price }) => price));
  // The order of search and filter does not matter for the result, since each judges a dish by
  // itself and the median is already fixed.
  const found = findRecipes(dishes, text).filter(({ price, metrics }) =>
    matchesRecipeFilter(filter, price, metrics, medianPrice),
  );
  // Also serves the health panel's onFix, so both ways reach the same screen. Name and price
  // travel along in the route; the name is in the language used at the time of the tap.
  const open = ({ id, dish, price }: DishRecipe) =>
    navigation.navigate('MenuItemRecipe', {
      menuItemId: id,
      menuItemName: displayMenuItemName(dish, language),
      menuItemPrice: price,
    });
  // The content key joins filter and text, so it changes with either of them. When nothing is
  // found, any typed text leads to the "no matches" title, even if the filter removed the last
  // dish; without text the title speaks of the filter.
  return (
    <InventoryScreenShell>
      <RecordList<DishRecipe>
        load={recipes}
        rows={found}
        loading={t.loadingMenu}
        scene="empty-inventory"
        columns={isTablet ? 2 : 1}
        contentKey={`${filter} ${text}`}
        head={
          <>
            <RecipeHealth recipes={recipes.data} onFix={open} />
            <InventorySearchBar value={text} onChangeText={setText} placeholder={t.searchPlaceholder} />
            <ChipRow
              accessibilityLabel={t.navMenuRecipes}
              options={[
                { value: 'ALL', label: t.recipeFilterAll },
                { value: 'COMPLETED', label: t.recipeFilterCompleted },
                { value: 'MISSING', label: t.recipeFilterMissing },
                { value: 'HIGH_REVENUE', label: t.recipeFilterHighRevenue },
                { value: 'LOW_MARGIN', label: t.recipeFilterLowMargin },
              ]}
              value={filter}
              onChange={setFilter}
            />
          </>
        }
        empty={
          <InventoryEmptyState
            illustrationScene="empty-inventory"
            title={text.trim() ? t.emptyNoMatches : t.recipeEmptyFiltered}
            subtitle={t.recipeListSub}
          />
        }
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <RecipeCard recipe={item} onOpen={open} />}
      />
    </InventoryScreenShell>
  );
}

/**
 * Searches names and categories in English and Hindi whatever the app's language is, so staff can
 * type either. A part of the name is enough: " Dal " is trimmed to "dal" and fits "Dal Makhani". A
 * blank text returns the list as it is.
 */
function findRecipes(recipes: readonly DishRecipe[], typed: string) {
  const text = typed.trim().toLowerCase();
  if (!text) return recipes;
  const fits = (name: string) => name.toLowerCase().includes(text);
  return recipes.filter(({ dish }) =>
    (['en', 'hi'] as const).some(
      (language) =>
        fits(displayMenuItemName(dish, language)) ||
        fits(translateCategoryForDisplay(itemCategoryLabel(dish), language)),
    ),
  );
}
