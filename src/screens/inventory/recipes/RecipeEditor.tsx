/*
 * Edits how much of each raw material a dish takes, shows the cost and margin that follow from it,
 * and saves the list. The quantities are kept as typed text by useIngredientLines; each render
 * joins them with the newest material records and parses them to numbers. Both the figures in the
 * card and useSave work from those parsed numbers. useSave checks them, sends the whole list
 * through useWrite and then leaves the screen, either back or on to a material that lacks stock.
 */
import { StackActions, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { Page } from '@/components/Page';
import { SectionTitle } from '@/components/SectionTitle';
import { StatTiles } from '@/components/StatTiles';
import { useLeaveQuestion } from '@/components/useLeaveQuestion';
import { useWrite } from '@/components/useWrite';
import { useRawMaterials } from '@/domain/inventory/materials';
import { exactStockAmount } from '@/domain/inventory/quantities';
import type { IngredientMapping } from '@/domain/inventory/recipes/api';
import { buildInitialRecipeLines, lineQuantity, type RecipeLine } from '@/domain/inventory/recipes/lines';
import { computeMarginPct, computeRecipeCost } from '@/domain/inventory/recipes/metrics';
import { recipeSaver } from '@/domain/inventory/recipes/saveRecipe';
import { blocksDish, materialDisplayName } from '@/domain/inventory/stockRules';
import type { RawMaterial } from '@/domain/inventory/types';
import { rawMaterialSettingsFromUser } from '@/domain/restaurant/settings';
import { formatMsg, useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { userConfirms } from '@/platform/userConfirms';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantOf } from '@/server/session/authUser';
import { BorderRadius, Colors, FontWeight, IconSize, Space, Type } from '@/theme';
import { formatRupeesExact } from '@/utils/money';
import { IngredientPicker } from '../kit/IngredientPicker';
import { InventoryHeroCard } from '../kit/InventoryHeroCard';
import { useIngredientLines } from '../kit/useIngredientLines';
import { RecipeLineCard } from './RecipeLineCard';
import { useRecipeHeader } from './useRecipeHeader';

interface Props {
  /**
   * May be empty: the card and the stock question then use the text for an untitled dish.
   */
  menuItemId: string;
  menuItemName: string;
  /** 0 if it isn't set. */
  menuItemPrice: number;
  /** As the server had it when the screen was opened. */
  recipe: readonly IngredientMapping[];
}

/**
 * Tells useIngredientLines what identifies a line and how a picked material becomes one. The
 * quantity is text, not a number, so that half-typed input can stay in the field.
 */
const recipeLine = {
  idOf: ({ rawMaterial }: RecipeLine) => rawMaterial._id,
  lineOf: (rawMaterial: RawMaterial): RecipeLine => ({ rawMaterial, quantity: '1' }),
};

export function RecipeEditor({ menuItemId, menuItemName, menuItemPrice, recipe }: Props) {
  const { t } = useTranslation();
  const typed = useIngredientLines(recipeLine, () => buildInitialRecipeLines(recipe));
  // Names, stocks and prices in the recipe may be old: show those of the list.
  const { data: materials = [] } = useRawMaterials();
  // Until the list has loaded this map is empty, and each line falls back on the record that it
  // came with.
  const newest = new Map(materials.map((material) => [material._id, material]));
  // A material that the list doesn't hold keeps its own record, so its line stays on the screen
  // and can still be removed.
  const lines = typed.lines.map(({ quantity, rawMaterial }) => ({
    quantity,
    rawMaterial: newest.get(rawMaterial._id) ?? rawMaterial,
  }));
  // The quantity turns from text into a number here, or into null where the text can't be read.
  const ingredients = lines.map((line) => ({ ...line, quantity: lineQuantity(line) }));
  const { busy, save } = useSave(menuItemId, menuItemName, recipe, ingredients);
  // save closes over the ingredients of its own render, so the header is handed the current one
  // each time.
  useRecipeHeader(menuItemName, { loading: busy, onPress: save });

  // An unreadable quantity counts as 0 here, so the cost can be shown while the user is still
  // typing; save refuses such a line.
  const cost = computeRecipeCost(
    ingredients.map(({ quantity, rawMaterial }) => ({ rawMaterial, quantity: quantity ?? 0 })),
  );
  // Null means there is no margin to give, which the tile shows as a dash.
  const margin = computeMarginPct(menuItemPrice, cost);

  return (
    <Page>
      <InventoryHeroCard title={menuItemName || t.recipeUntitledItem} meta={t.recipePerServingHint}>
        <View style={styles.figures}>
          <StatTiles
            stats={[
              { label: t.recipeCostLabel, value: formatRupeesExact(cost) },
              { label: t.recipeMarginLabel, value: margin === null ? '—' : `${margin}%` },
            ]}
          />
        </View>
      </InventoryHeroCard>
      <View style={styles.heading}>
        <SectionTitle>{t.recipeIngredientsSection}</SectionTitle>
        {lines.length > 0 && <Text style={styles.count}>{lines.length}</Text>}
      </View>
      {lines.length === 0 && (
        <View style={styles.empty}>
          <Icon name="restaurant-outline" size={IconSize.lg} color={Colors.textHint} />
          <Text style={styles.hint}>{t.recipeEmptyHint}</Text>
        </View>
      )}
      {lines.map((line) => (
        <RecipeLineCard
          key={line.rawMaterial._id}
          line={line}
          isDeleted={typed.isDeleted(line.rawMaterial._id)}
          onChange={typed.change}
          onRemove={typed.remove}
        />
      ))}
      <IngredientPicker chosen={typed.chosen} onAdd={(material) => typed.add([{ material }])} />
    </Page>
  );
}

/**
 * Null is kept apart from 0: save stops at a null, but accepts a 0 as long as another line has a
 * quantity.
 */
type Ingredient = Pick<IngredientMapping, 'rawMaterial'> & { quantity: number | null };

function useSave(
  menuItemId: string,
  menuItemName: string,
  recipe: readonly IngredientMapping[],
  ingredients: readonly Ingredient[],
) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const { busy, write } = useWrite();
  // The initialiser runs once, so one sender serves as long as the editor is mounted. It keeps the
  // recipe from the first render, even if the prop changes later.
  const [send] = useState(() => recipeSaver(menuItemId, recipe));
  // Holds ids and quantities only, so a newer name, price or stock of a material doesn't look like
  // something the user has typed.
  const typed = ingredients.map(({ rawMaterial, quantity }) => [rawMaterial._id, quantity]);
  const leaveSaved = useLeaveQuestion(typed, busy);

  /** A new ingredient has no stock yet, which takes its dishes off sale: offer to add some. */
  const leave = async () => {
    // Read from the store at this moment, because the write may have taken a while since the
    // render that save belongs to.
    const { user } = useAuthStore.getState();
    const { autoBlockItems } = rawMaterialSettingsFromUser(user);
    const isBlocking = autoBlockItems && restaurantOf(user)?.settings?.dhabaMode !== true;
    // Finds the first ingredient that would block the dish; if several do, the question names just
    // this one.
    const lack = ingredients.find(({ rawMaterial, quantity }) => blocksDish(rawMaterial, quantity ?? 0));
    // Nothing to ask if no ingredient is lacking or if the restaurant doesn't block dishes: go
    // straight back.
    if (!lack || !isBlocking) return leaveSaved(navigation.goBack);
    const { _id: materialId, currentStock = 0, unit } = lack.rawMaterial;
    // A stock of 0 or below is shown as a plain '0', so -3 doesn't appear as a negative amount;
    // above 0 it is shown with its unit.
    const text = formatMsg(t.dishLacksStock, {
      ingredient: materialDisplayName(lack.rawMaterial),
      stock: currentStock > 0 ? exactStockAmount(currentStock, unit) : '0',
      dish: menuItemName || t.recipeUntitledItem,
    });
    // The recipe is already saved by now, so the answer decides only where to go next. The OK
    // button is the cancelling one and leads back.
    const isGoing = await userConfirms(t.menuAlertTitle, text, {
      cancel: t.ok,
      confirm: t.inventoryAddStock,
    });
    // Replacing puts the material's screen in the editor's place, so going back from there doesn't
    // return to this editor.
    leaveSaved(() =>
      isGoing
        ? navigation.dispatch(StackActions.replace('RawMaterialDetail', { materialId }))
        : navigation.goBack(),
    );
  };

  // Quantities of [null, 2] are refused with the name of the first material, and [0, 0] with the
  // message that a quantity is required. [0, 2] is sent, and so is an empty list, which leaves the
  // dish without ingredients.
  const save = () => {
    const unreadable = ingredients.find(({ quantity }) => quantity === null);
    const isBlank = ingredients.length > 0 && ingredients.every(({ quantity }) => !quantity);
    // A null is also falsy, so a list of nulls meets both conditions; the message below prefers
    // the unreadable one, as it can name the material.
    if (unreadable || isBlank) {
      const name = materialDisplayName(unreadable?.rawMaterial);
      const fault = unreadable ? formatMsg(t.recipeQtyUnreadable, { name }) : t.recipeQtyRequired;
      void dialogs.alert(t.menuAlertTitle, fault);
      return;
    }
    // Sends every line, not just the changed ones. No null gets this far, so the fallback to 0
    // only satisfies the type.
    void write({
      body: ingredients.map(({ rawMaterial, quantity }) => ({
        rawMaterialId: rawMaterial._id,
        quantity: quantity ?? 0,
      })),
      send,
      title: t.menuAlertTitle,
      failed: t.recipeSaveFailed,
      done: t.recipeSaved,
      onDone: () => void leave(),
    });
  };
  return { busy, save };
}

const styles = StyleSheet.create({
  figures: { paddingTop: Space[1] },
  heading: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  count: {
    ...Type.caption,
    paddingVertical: Space[0.5],
    paddingHorizontal: Space[2],
    borderRadius: BorderRadius.full,
    fontWeight: FontWeight.bold,
    color: Colors.primary,
    backgroundColor: Colors.primarySubtle,
  },
  empty: { alignItems: 'center', gap: Space[2], paddingVertical: Space[4] },
  hint: { ...Type.body, textAlign: 'center', color: Colors.textSecondary },
});
