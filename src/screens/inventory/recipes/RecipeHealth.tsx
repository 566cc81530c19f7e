/*
 * Sums up how much of the menu has a complete recipe, as figures, a bar and a percentage, and
 * offers a shortcut to a dish that still lacks one. It keeps no state: everything is worked out
 * from the recipes on each render. While they are missing the figures are dashes, the bar is empty
 * and a blank space stands where the shortcut may appear.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { RatioBar } from '@/components/RatioBar';
import { StatTiles } from '@/components/StatTiles';
import { computeRecipeCoverage } from '@/domain/inventory/recipes/metrics';
import type { DishRecipe } from '@/domain/inventory/recipes/queries';
import { formatMsg, useTranslation } from '@/i18n';
import { BorderRadius, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';
import { InventoryHeroCard } from '../kit/InventoryHeroCard';

interface Props {
  /** Of the whole menu; missing while they load. */
  recipes: readonly DishRecipe[] | undefined;
  /**
   * Gets the first incomplete dish in the order of the list, although the button's text gives the
   * number of all that are missing.
   */
  onFix: (recipe: DishRecipe) => void;
}

export function RecipeHealth({ recipes, onFix }: Props) {
  const { t } = useTranslation();
  // Stays undefined while the recipes load, which leads to the dashes below. An empty menu is an
  // array and so is computed like any other.
  const coverage = recipes && computeRecipeCoverage(recipes.map(({ metrics }) => metrics));
  // With complete, incomplete, incomplete this is the second dish. Once that one is completed and
  // the recipes are renewed, the third takes its place.
  const next = recipes?.find(({ metrics }) => !metrics.isComplete);
  // The coverage is a percentage but the bar takes a ratio, so 75 becomes 0.75. Below the card
  // there is the button if a dish is incomplete, the blank space while loading, and nothing if all
  // recipes are complete.
  return (
    <>
      <InventoryHeroCard title={t.recipeHealthTitle}>
        <View style={styles.figures}>
          <StatTiles
            stats={[
              { label: t.recipeHealthItems, value: coverage?.total ?? '–' },
              {
                label: t.recipeHealthCompleted,
                value: coverage?.completed ?? '–',
                color: Colors.badge.success.text,
              },
              {
                label: t.recipeHealthMissing,
                value: coverage?.missing ?? '–',
                color: Colors.badge.error.text,
              },
            ]}
          />
          <RatioBar ratio={(coverage?.coveragePct ?? 0) / 100} color={Colors.success} />
          <Text style={styles.coverage}>
            {formatMsg(t.recipeCoveragePct, { pct: coverage?.coveragePct ?? '–' })}
          </Text>
        </View>
      </InventoryHeroCard>
      {next ? (
        <Pressable
          accessibilityRole="button"
          onPress={() => onFix(next)}
          style={({ pressed }) => [styles.fix, pressed && styles.pressed]}
        >
          <Icon name="warning-outline" size={IconSize.sm} color={Colors.badge.warning.text} />
          <Text style={styles.fixLabel}>
            {formatMsg(t.recipeFixMissing, { count: coverage?.missing ?? 0 })}
          </Text>
          <Icon name="chevron-forward" size={IconSize.sm} color={Colors.badge.warning.text} />
        </Pressable>
      ) : (
        // Most menus lack a recipe: what is below should not move under the finger when they have loaded.
        !recipes && <View style={styles.room} />
      )}
    </>
  );
}

/**
 * The blank space is as high as the button's minimum, so the swap shifts nothing unless the label
 * needs more height than that.
 */
const styles = StyleSheet.create({
  figures: { gap: Space[2], paddingTop: Space[1] },
  coverage: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  fix: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[2],
    minHeight: Layout.minTapTarget,
    paddingHorizontal: Layout.cardPadding,
    paddingVertical: Space[2],
    borderRadius: BorderRadius.lg,
    backgroundColor: Colors.badge.warning.bg,
  },
  room: { height: Layout.minTapTarget },
  pressed: { opacity: 0.7 },
  fixLabel: { ...Type.bodyMd, flex: 1, fontWeight: FontWeight.bold, color: Colors.badge.warning.text },
});
