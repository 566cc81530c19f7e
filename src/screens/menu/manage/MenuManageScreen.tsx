/*
 * Shows a restaurant's menu as one list with headings, cards, filters and figures. The dishes come
 * from the menu query, are sorted by priority, then filtered, then grouped into rows together with
 * the running jobs from `useDishActions`. The filters are state of the screen: a change goes from
 * the filter bar through `changeFilters` and back into the rows. The header count, the figures and
 * the category chips use all loaded dishes, so filtering doesn't alter them.
 */
import { useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { EmptyList } from '@/components/EmptyList';
import { FloatingButton } from '@/components/FloatingButton';
import { HeaderButton } from '@/components/HeaderButton';
import { Pill } from '@/components/Pill';
import { RecordList } from '@/components/RecordList';
import { SectionTitle } from '@/components/SectionTitle';
import { useHeaderRight } from '@/components/useHeaderRight';
import { sortMenuItemsByPriority } from '@/domain/menu/accessors';
import { refreshMenuQueries } from '@/domain/menu/cachedMenu';
import { translateCategoryForDisplay } from '@/domain/menu/displayNames';
import { useMenuItems } from '@/domain/menu/useMenu';
import { isRawMaterialManagementEnabled } from '@/domain/restaurant/settings';
import { useTranslation } from '@/i18n';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { useAuthStore } from '@/server/session/authStore';
import { Colors, Layout, Space } from '@/theme';
import { formatWholeRupees } from '@/utils/money';
import { ForRestaurant } from '../ForRestaurant';
import { MenuFilterBar } from './MenuFilterBar';
import { MenuItemCard } from './MenuItemCard';
import {
  categoryLabels,
  filterDishes,
  type MenuFilters,
  type MenuRow,
  menuFigures,
  menuRows,
  NO_FILTERS,
} from './menuRows';
import { StatsStrip } from './StatsStrip';
import { useDishActions } from './useDishActions';
import { WaitingDishes } from './WaitingDishes';

/** From this width on there are two dishes in a row. */
const WIDE = 768;

/** The restaurant's dishes, with their prices, their order and whether they are on sale. */
export const MenuManageScreen = () => (
  <ForRestaurant>{(restaurantId) => <MenuManage restaurantId={restaurantId} />}</ForRestaurant>
);

function MenuManage({ restaurantId }: { restaurantId: string }) {
  const { t, language } = useTranslation();
  const navigation = useNavigation();
  // Read at each drawing, so turning the device can change the columns: 767 gives one, 768 gives
  // two. The list's own `isWide` below is another matter and lets a heading take the full row.
  const isWide = useWindowDimensions().width >= WIDE;
  // Decides on the recipe buttons and also on how `menuFigures` counts active dishes.
  const hasRecipes = useAuthStore(({ user }) => isRawMaterialManagementEnabled(user));
  const menu = useMenuItems(restaurantId);
  const { busy, actions } = useDishActions(restaurantId);
  const [filters, setFilters] = useState(NO_FILTERS);
  // Merges into the latest state and not into `filters` of this drawing, so the function needs no
  // dependencies and two changes in a row are both kept: a search for 'tea' followed by 'veg' ends
  // with both set.
  const changeFilters = useCallback(
    (part: Partial<MenuFilters>) => setFilters((before) => ({ ...before, ...part })),
    [],
  );
  const dishes = menu.all;
  useHeader(dishes.length);
  // The server sends no event when another device changes a dish, so load them at each visit.
  useEffect(() => void refreshMenuQueries(restaurantId), [restaurantId]);

  // The order has to be set first, because `filterDishes` and `menuRows` keep it and the ranks and
  // neighbours are counted from it.
  const sorted = sortMenuItemsByPriority(dishes);
  const rows = menuRows(filterDishes(sorted, filters, language), busy);
  const { active, paused, average } = menuFigures(dishes, hasRecipes);
  // Tells an empty menu from a search without a match, which offer different ways out: adding a
  // dish or clearing the filters. It also lets dishes be shown before the query has succeeded,
  // while an empty list counts as loaded only after that.
  const hasDishes = dishes.length > 0;

  // No params go along, which makes the form start a new dish.
  const add = () => {
    void triggerHaptic('medium');
    navigation.navigate('EditItem');
  };
  const clear = () => {
    void triggerHaptic('light');
    setFilters(NO_FILTERS);
  };
  // `contentKey` changes with each filter, as it joins the three values; `roomBelow` leaves space
  // under the last row for the floating button, which is there only if there are dishes.
  return (
    <>
      <RecordList<MenuRow>
        load={{
          data: hasDishes || menu.isSuccess ? dishes : undefined,
          isError: menu.error !== null,
          refetch: menu.refetch,
          hasNextPage: menu.hasNextPage,
          isFetchingNextPage: menu.isFetchingNextPage,
          isFetchNextPageError: menu.isCutShort,
          fetchNextPage: menu.fetchNextPage,
        }}
        rows={rows}
        loading={t.loadingMenu}
        columns={isWide ? 2 : 1}
        isWide={(row) => 'section' in row}
        contentKey={Object.values(filters).join('\n')}
        roomBelow={hasDishes ? 88 : 0}
        contentContainerStyle={styles.list}
        head={
          <>
            <MenuFilterBar filters={filters} categories={categoryLabels(dishes)} onChange={changeFilters} />
            <WaitingDishes />
            {hasDishes && (
              <StatsStrip
                activeCount={active}
                pausedCount={paused}
                avgPriceLabel={formatWholeRupees(average)}
              />
            )}
          </>
        }
        empty={
          hasDishes ? (
            <EmptyList
              title={t.emptyNoMatches}
              subtitle={t.emptyNoMatchesSub}
              actionLabel={t.clearFilters}
              onAction={clear}
            />
          ) : (
            <EmptyList
              title={t.emptyNoItems}
              subtitle={t.emptyNoItemsSub}
              actionLabel={t.addFirstItem}
              onAction={add}
            />
          )
        }
        keyExtractor={({ id }) => id}
        renderItem={({ item: row }) =>
          'section' in row ? (
            <View style={!row.isFirst && styles.nextSection}>
              <SectionTitle>{translateCategoryForDisplay(row.section, language)}</SectionTitle>
            </View>
          ) : (
            <MenuItemCard row={row} actions={actions} hasRecipes={hasRecipes} />
          )
        }
      />
      {hasDishes && <FloatingButton label={t.addItem} onPress={add} />}
    </>
  );
}

/**
 * Puts the category button and the number of dishes in the header. Just 1 takes the singular, so
 * an empty menu reads as 0 with the plural word.
 */
function useHeader(count: number): void {
  const { t } = useTranslation();
  const navigation = useNavigation();
  useHeaderRight(
    <View style={styles.header}>
      <HeaderButton
        icon="folder-open-outline"
        label={t.category}
        onPress={() => navigation.navigate('CategoryManage')}
      />
      <View>
        <Pill
          label={`${count} ${count === 1 ? t.item : t.items}`}
          look={{ bg: Colors.primarySubtle, fg: Colors.primary }}
        />
      </View>
    </View>,
  );
}

const styles = StyleSheet.create({
  list: { width: '100%', maxWidth: 960, alignSelf: 'center' },
  nextSection: { paddingTop: Space[4], borderTopWidth: Layout.divider, borderColor: Colors.borderStrong },
  header: { flexDirection: 'row', alignItems: 'center', gap: Space[1], paddingRight: Space[2] },
});
