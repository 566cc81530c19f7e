/*
 * Shows the inventory masters as one page of cards that lead to other screens. One dashboard query
 * supplies the counts and the stock figures, and `Loaded` hands them to the page. From there they
 * go to the stock card and to two groups of rows, one written out here and one built from the
 * configured kinds of master. The card that offers the default records comes last and takes
 * nothing from the dashboard.
 */
import { useNavigation } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';
import type { IconName } from '@/components/Icon';
import { Loaded } from '@/components/Loaded';
import { Page } from '@/components/Page';
import { StatTiles } from '@/components/StatTiles';
import { useRefetchOnReturn } from '@/components/useRefetchOnReturn';
import { INVENTORY_MASTER_CONFIGS } from '@/domain/inventory/masters/kinds';
import { useMastersDashboard } from '@/domain/inventory/masters/queries';
import { formatCompactInr, type HubStats } from '@/domain/inventory/stockHealth';
import { useTranslation } from '@/i18n';
import { Colors, Space, Type } from '@/theme';
import { InventoryHeroCard } from '../../kit/InventoryHeroCard';
import { InventoryListCard } from '../../kit/InventoryListCard';
import { InventoryScreenShell } from '../../kit/InventoryScreenShell';
import { InventorySectionLabel } from '../../kit/InventorySectionLabel';
import { Chevron } from '../Chevron';
import { CountBadge } from './CountBadge';
import { SeedCard } from './SeedCard';

/** Leads to the lists of choices for ingredients: categories, units, taxes, storage places … */
export function InventoryMastersHubScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  // The one source of the figures on this page. Pulling down and coming back to the screen both
  // read it again.
  const dashboard = useMastersDashboard();
  // The rows lead to screens where records can change, so the counts shown before may be out of
  // date on return.
  useRefetchOnReturn(dashboard.refetch);
  return (
    <InventoryScreenShell>
      <Loaded load={dashboard} loading={t.mastersLoading} scene="empty-inventory">
        {({ masterCounts, supplierCount, stock }) => (
          <Page onRefresh={dashboard.refetch}>
            <Text style={styles.intro}>{t.mastersHubSub}</Text>
            <InventoryListCard
              icon="library-outline"
              title={t.masterLibraryTitle}
              meta={t.masterLibrarySub}
              rightAccessory={<Chevron />}
              onPress={() => navigation.navigate('MasterLibrary')}
            />
            <StockValue stock={stock} />
            <Section
              title={t.mastersSectionCore}
              rows={[
                {
                  title: t.mastersIngredientTitle,
                  meta: t.mastersIngredientSub,
                  icon: 'nutrition-outline',
                  count: stock.totalItems,
                  // This count comes from the stock figures, the one for suppliers from a field of
                  // its own, and those of the configured kinds from `masterCounts`.
                  open: () => navigation.navigate('InventoryHub'),
                },
                {
                  title: t.mastersSupplierTitle,
                  meta: t.mastersSupplierSub,
                  icon: 'business-outline',
                  count: supplierCount,
                  open: () => navigation.navigate('VendorList'),
                },
                {
                  title: t.mastersRecipeTitle,
                  meta: t.mastersRecipeSub,
                  icon: 'restaurant-outline',
                  // This row and the next have no count, so they show no badge instead of a zero.
                  open: () => navigation.navigate('MenuRecipeList'),
                },
                {
                  title: t.mastersHsnTitle,
                  meta: t.mastersHsnSub,
                  icon: 'document-text-outline',
                  open: () => navigation.navigate('InventoryMasterHsn'),
                },
              ]}
            />
            <Section
              title={t.mastersSectionConfig}
              rows={INVENTORY_MASTER_CONFIGS.map(({ type, titleKey, subtitleKey, icon }) => ({
                title: t[titleKey],
                meta: t[subtitleKey],
                icon,
                count: masterCounts[type],
                // The configured kinds share one screen, which tells them apart by `masterType`.
                // The same `type` picks the count above, so a new entry in the configuration gets
                // its row here, provided its texts exist.
                open: () => navigation.navigate('InventoryMasterList', { masterType: type }),
              }))}
            />
            <SeedCard />
          </Page>
        )}
      </Loaded>
    </InventoryScreenShell>
  );
}

/**
 * Puts the value of the stock in short form at the top, and below it the number of ingredients and
 * of those that are low or critical. The critical count stands under the label for "out".
 */
function StockValue({ stock }: { stock: HubStats }) {
  const { t } = useTranslation();
  return (
    <InventoryHeroCard title={t.mastersDashboardTitle} amount={formatCompactInr(stock.totalValue)}>
      <View style={styles.figures}>
        <StatTiles
          stats={[
            { label: t.mastersStatIngredients, value: stock.totalItems, color: Colors.primary },
            { label: t.mastersStatLow, value: stock.lowStockCount, color: Colors.badge.warning.text },
            { label: t.mastersStatOut, value: stock.criticalCount, color: Colors.badge.error.text },
          ]}
        />
      </View>
    </InventoryHeroCard>
  );
}

/**
 * What one row needs. The texts and the icon go to the card as they are, while `count` and `open`
 * become its badge and its press handler.
 */
interface Destination {
  title: string;
  meta: string;
  icon: IconName;
  /**
   * Left out for a row without a number. A 0 is a number and gets its badge.
   */
  count?: number;
  open: () => void;
}

/**
 * Draws a titled group of rows. The title of a row is also its React key, so no two rows of one
 * group may have the same title.
 */
function Section({ title, rows }: { title: string; rows: readonly Destination[] }) {
  // The count is compared with `undefined` because a plain truth test would drop a 0: with 0 the
  // badge reads "0", without a count it is `false`.
  return (
    <View style={styles.section}>
      <InventorySectionLabel label={title} />
      {rows.map(({ count, open, ...row }) => (
        <InventoryListCard
          key={row.title}
          {...row}
          badge={count !== undefined && <CountBadge count={count} />}
          onPress={open}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  intro: { ...Type.body, color: Colors.textSecondary },
  figures: { marginTop: Space[2] },
  section: { gap: Space[2] },
});
