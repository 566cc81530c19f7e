/*
 * Shows one dish with the state of its recipe and hands the whole DishRecipe back on a tap. The
 * badge comes from statusOf, which picks both its words and its colour; the lines below depend on
 * whether the recipe is complete. hasLowMargin decides the badge and the style of the margin line
 * alike, so the two cannot disagree.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { ListCard } from '@/components/ListCard';
import { Pill } from '@/components/Pill';
import { hasLowMargin, type RecipeMetrics } from '@/domain/inventory/recipes/metrics';
import type { DishRecipe } from '@/domain/inventory/recipes/queries';
import { formatCompactInr } from '@/domain/inventory/stockHealth';
import { itemCategoryLabel } from '@/domain/menu/accessors';
import { displayMenuItemName, translateCategoryForDisplay } from '@/domain/menu/displayNames';
import { formatMsg, type TranslationTable, useTranslation } from '@/i18n';
import { Colors, FontWeight, IconSize, Space, Type } from '@/theme';

interface Props {
  recipe: DishRecipe;
  onOpen: (recipe: DishRecipe) => void;
}

export function RecipeCard({ recipe, onOpen }: Props) {
  const { t, language } = useTranslation();
  const { dish, price, metrics } = recipe;
  // Cost and margin are shown only for a complete recipe. Otherwise the card gives the category
  // and the price.
  const { isComplete, marginPct, recipeCost } = metrics;
  const { tone, label } = statusOf(metrics, t);
  const { bg, text: fg } = Colors.badge[tone];
  const category = translateCategoryForDisplay(itemCategoryLabel(dish), language);
  // A complete recipe can still have a null marginPct; the card then says that the margin is
  // unknown and does not print a percentage.
  return (
    <ListCard
      title={displayMenuItemName(dish, language)}
      meta={
        isComplete
          ? `${t.recipeCostShort} ${formatCompactInr(recipeCost)} · ${t.recipeSellingShort} ${formatCompactInr(price)}`
          : `${category} · ${formatCompactInr(price)}`
      }
      badge={
        <View style={styles.status}>
          <View style={styles.label}>
            <Pill label={label} look={{ bg, fg }} />
          </View>
          <Icon name="chevron-forward" size={IconSize.xs} color={Colors.textHint} />
        </View>
      }
      onPress={() => onOpen(recipe)}
    >
      {isComplete && (
        <Text style={hasLowMargin(metrics) ? styles.lowMargin : styles.margin}>
          {marginPct === null ? t.recipeMarginUnknown : formatMsg(t.recipeMarginLine, { pct: marginPct })}
        </Text>
      )}
    </ListCard>
  );
}

/**
 * Completeness is tested first, so a recipe with missing ingredients is never judged by its
 * margin. The const assertions keep each tone a literal type, which lets the caller use it as a
 * key of Colors.badge.
 */
function statusOf(metrics: RecipeMetrics, t: TranslationTable) {
  if (!metrics.isComplete) return { tone: 'error', label: t.recipeStatusMissing } as const;
  if (!hasLowMargin(metrics)) return { tone: 'success', label: t.recipeStatusComplete } as const;
  // The fallback satisfies the type, as marginPct may be null; formatMsg gets a number in any
  // case.
  return { tone: 'warning', label: formatMsg(t.recipeMarginLow, { pct: metrics.marginPct ?? 0 }) } as const;
}

/**
 * Stands outside the style sheet because lowMargin spreads it, and an object cannot refer to its
 * own members while it is being built.
 */
const margin = { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary };

const styles = StyleSheet.create({
  // The arrow has blank space on both sides. Without it "Missing ingredients" fits into one line on a narrow phone.
  status: { flexDirection: 'row', alignItems: 'center', marginRight: -Space[1] },
  label: { flexShrink: 1 },
  margin,
  lowMargin: { ...margin, fontWeight: FontWeight.bold, color: Colors.badge.warning.text },
});
