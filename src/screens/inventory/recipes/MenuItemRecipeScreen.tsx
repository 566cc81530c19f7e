/*
 * Opens the recipe editor for the dish in the route once its recipe is loaded. Until then the
 * header already shows the dish's name, with its action disabled. The key on the editor starts it
 * afresh for another dish, so edits cannot carry over.
 */
import { useRoute } from '@react-navigation/native';
import { Loaded } from '@/components/Loaded';
import { useMenuItemRecipe } from '@/domain/inventory/recipes/queries';
import { useTranslation } from '@/i18n';
import type { ScreenRoute } from '@/screens/routes';
import { RecipeEditor } from './RecipeEditor';
import { useRecipeHeader } from './useRecipeHeader';

export function MenuItemRecipeScreen() {
  const { menuItemId, ...dish } = useRoute<ScreenRoute<'MenuItemRecipe'>>().params;
  const recipe = useMenuItemRecipe(menuItemId);
  if (!recipe.data) return <NotYet name={dish.menuItemName} load={recipe} />;
  return <RecipeEditor key={menuItemId} menuItemId={menuItemId} {...dish} recipe={recipe.data} />;
}

/**
 * Gets the name from the route, because there is no recipe to read at this point.
 */
function NotYet({ name, load }: { name: string; load: ReturnType<typeof useMenuItemRecipe> }) {
  const { t } = useTranslation();
  useRecipeHeader(name, { disabled: true });
  return (
    <Loaded load={load} loading={t.recipeLoading}>
      {() => null}
    </Loaded>
  );
}
