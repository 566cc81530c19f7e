import { useNavigation } from '@react-navigation/native';
import { useDeferredValue } from 'react';
import { ChipRow } from '@/components/ChipRow';
import { FloatingButton } from '@/components/FloatingButton';
import { ListAndRecord } from '@/components/ListAndRecord';
import type { Load } from '@/components/Load';
import { RecordList } from '@/components/RecordList';
import { useSettledText } from '@/components/useSettledText';
import { useTabletLayout } from '@/components/useTabletLayout';
import { computeHubStats } from '@/domain/inventory/stockHealth';
import type { RawMaterial } from '@/domain/inventory/types';
import { useWeeklyUsage } from '@/domain/inventory/useUsage';
import { useTranslation } from '@/i18n';
import { RawMaterialDetailPane } from '../detail/RawMaterialDetailPane';
import { InventoryEmptyState } from '../kit/InventoryEmptyState';
import { IngredientPremiumCard } from './IngredientPremiumCard';
import { InventoryHealthCard } from './InventoryHealthCard';
import { InventoryPremiumSearchBar } from './InventoryPremiumSearchBar';
import { categories, type HubFilter } from './materialFilter';
import { RawMaterialListRow } from './RawMaterialListRow';
import { useShownMaterial } from './useShownMaterial';
import { WaitingMaterials } from './WaitingMaterials';

interface Props {
  load: Load<readonly RawMaterial[]>;
  /** The ingredients that pass search and category. */
  found: readonly RawMaterial[];
  filter: HubFilter;
  onFilter: (filter: HubFilter) => void;
}

export function MaterialsTab({ load, found, filter, onFilter }: Props) {
  const { t } = useTranslation();
  const { isTablet } = useTabletLayout();
  const navigation = useNavigation();
  const usage = useWeeklyUsage();
  const { search, category } = filter;
  // The pane beside the list waits for a pause in typing: each ingredient that it shows sends a request.
  const settledSearch = useSettledText(search.trim(), 400);
  const { shown, show } = useShownMaterial(load.data ?? [], found, `${category} ${settledSearch}`);
  // Deferred, so that drawing the pane doesn't delay typing.
  const besideList = useDeferredValue(shown);
  const stats = load.data && computeHubStats(load.data);
  const { totalUsed = 0, totalWastage = 0, usedById } = usage.data ?? {};

  const open = ({ _id }: RawMaterial) => navigation.navigate('RawMaterialDetail', { materialId: _id });
  const order = () => navigation.navigate('PurchaseOrderForm');
  /** Over an empty list it would cover the hint how to add the first ingredient. */
  const hasAddButton = !isTablet && load.data?.length !== 0;
  const isFiltered = search.trim() !== '' || category !== 'ALL';
  const list = (
    <RecordList
      load={load}
      rows={found}
      contentKey={`${category} ${search}`}
      loading={t.inventoryLoading}
      scene="empty-inventory"
      roomBelow={hasAddButton ? 88 : 0}
      onRefresh={() => Promise.all([load.refetch(), usage.refetch()])}
      head={
        <>
          {!isTablet && (
            <InventoryHealthCard
              stats={stats}
              consumptionTrend={totalUsed > 0 ? `Usage ${Math.round(totalUsed)} units (7d)` : undefined}
              wasteTrend={totalWastage > 0 ? `Waste ↓ ${Math.round(totalWastage)} units (7d)` : undefined}
            />
          )}
          <InventoryPremiumSearchBar
            value={search}
            onChangeText={(text) => onFilter({ ...filter, search: text })}
            placeholder={t.inventorySearchPremium}
          />
          <ChipRow
            options={categories.map((one) => ({ ...one, count: stats?.categoryCounts[one.value] }))}
            value={category}
            onChange={(value) => onFilter({ ...filter, category: value })}
          />
          <WaitingMaterials />
        </>
      }
      empty={
        <InventoryEmptyState
          illustrationScene="empty-inventory"
          title={isFiltered ? t.emptyNoMatches : t.inventoryEmptyMaterials}
          subtitle={isFiltered ? t.inventoryEmptyFiltered : undefined}
        />
      }
      keyExtractor={({ _id }) => _id}
      renderItem={({ item: material }) =>
        isTablet ? (
          <RawMaterialListRow material={material} selected={material._id === shown?._id} onOpen={show} />
        ) : (
          <IngredientPremiumCard
            material={material}
            weeklyUsed={usedById?.[material._id]}
            onOpen={open}
            onOrder={order}
          />
        )
      }
    />
  );
  if (!isTablet) {
    return (
      <>
        {list}
        {hasAddButton && (
          <FloatingButton
            label={t.inventoryAddIngredient}
            onPress={() => navigation.navigate('RawMaterialForm')}
          />
        )}
      </>
    );
  }
  return (
    <ListAndRecord
      list={list}
      record={
        <>
          {besideList && <RawMaterialDetailPane material={besideList} />}
          {!besideList && load.data && (
            <InventoryEmptyState icon="cube-outline" title={t.inventorySelectIngredient} />
          )}
        </>
      }
    />
  );
}
