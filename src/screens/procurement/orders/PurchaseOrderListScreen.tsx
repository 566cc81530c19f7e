/*
 * Lists the purchase orders with search, status filter and sorting, and leads from there to the
 * form, the detail screen and the receiving of goods. The loaded orders are counted, then sorted,
 * then filtered, all again on each render, and only the filtered rows reach the list. Status,
 * search text and sort order live here and are handed down to the filter bar, which reports
 * changes through the setters. The raw materials are loaded solely for the insight lines above the
 * list.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { EmptyList } from '@/components/EmptyList';
import { FloatingButton } from '@/components/FloatingButton';
import { HeaderButton } from '@/components/HeaderButton';
import { RecordList } from '@/components/RecordList';
import { useScreenHeader } from '@/components/ScreenHeader';
import { useRefetchOnReturn } from '@/components/useRefetchOnReturn';
import { useRawMaterials } from '@/domain/inventory/materials';
import {
  filterPurchaseOrders,
  type PurchaseOrderFilter,
  type PurchaseOrderSort,
  purchaseOrderStats,
  sortPurchaseOrders,
} from '@/domain/procurement/orderList';
import { usePurchaseOrders } from '@/domain/procurement/queries';
import { buildInsightLines } from '@/domain/procurement/reorderInsights';
import type { PurchaseOrder } from '@/domain/procurement/types';
import { useTranslation } from '@/i18n';
import { InventoryScreenShell } from '@/screens/inventory/kit/InventoryScreenShell';
import { useCardColumns } from '../kit/useCardColumns';
import { useReceiveButton } from '../kit/useReceiveButton';
import { PurchaseOrderAnalyticsRow } from './PurchaseOrderAnalyticsRow';
import { PurchaseOrderFilterBar } from './PurchaseOrderFilterBar';
import { PurchaseOrderInsightsPanel } from './PurchaseOrderInsightsPanel';
import { PurchaseOrderPremiumCard } from './PurchaseOrderPremiumCard';
import { WaitingOrders } from './WaitingOrders';

export function PurchaseOrderListScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const columns = useCardColumns();
  // These three choices also make up the list's contentKey, so a new one that changes the rows
  // belongs in that key too.
  const [status, setStatus] = useState<PurchaseOrderFilter>('ALL');
  const [search, setSearch] = useState('');
  const [sort, setSort] = useState<PurchaseOrderSort>('newest');
  const orders = usePurchaseOrders();
  const materials = useRawMaterials();
  // Both are fetched again because the head of the list depends on both: the insight lines come
  // from the materials, the figures from the orders.
  useRefetchOnReturn(() => Promise.all([orders.refetch(), materials.refetch()]));
  const { stateOf, receive } = useReceiveButton();

  // Empty until the first load is through, so the steps below need no check of their own. The head
  // tests orders.data itself, and thus stays away while nothing has been loaded.
  const all = orders.data ?? [];
  // Counted before search and filter apply, so the figures stay the same while the user types. The
  // numbers by status go to the filter bar; whatever else the statistics hold is spread into the
  // analytics row as props. They cover the loaded orders only, which is why that row also learns
  // whether more pages remain.
  const { byStatus, ...counts } = purchaseOrderStats(all);
  const sorted = sortPurchaseOrders(all, sort);
  // An empty result has two meanings, told apart by the unfiltered list: if that has orders,
  // nothing matches the search; if not, the user is invited to create the first one.
  const found = filterPurchaseOrders(sorted, status, search);

  // Shared by the header button, the floating button and the empty list, so that all of them lead
  // to the same blank form.
  const create = () => navigation.navigate('PurchaseOrderForm');
  // Hands over the id alone, not the order from this list.
  const open = ({ _id }: PurchaseOrder) =>
    navigation.navigate('PurchaseOrderDetail', { purchaseOrderId: _id });
  useScreenHeader({
    title: t.navPurchaseOrders,
    subtitle: t.poListSubtitle,
    right: <HeaderButton icon="add" label={t.poCreateAction} onPress={create} />,
  });
  return (
    <InventoryScreenShell>
      <RecordList
        load={orders}
        rows={found}
        readsOn
        contentKey={`${status} ${sort} ${search}`}
        columns={columns}
        loading={t.poLoading}
        scene="empty-no-purchase-orders"
        roomBelow={all.length > 0 ? 88 : 0}
        head={
          orders.data && (
            <>
              <PurchaseOrderAnalyticsRow {...counts} isComplete={!orders.hasNextPage} />
              <PurchaseOrderInsightsPanel lines={buildInsightLines(materials.data ?? [])} />
              <PurchaseOrderFilterBar
                search={search}
                onSearchChange={setSearch}
                searchPlaceholder={t.poSearchPlaceholder}
                status={status}
                onStatusChange={setStatus}
                counts={byStatus}
                sort={sort}
                onSortChange={setSort}
              />
              <WaitingOrders />
            </>
          )
        }
        empty={
          all.length > 0 ? (
            <EmptyList title={t.emptyNoMatches} subtitle={t.emptyNoMatchesSub} />
          ) : (
            <EmptyList
              scene="empty-no-purchase-orders"
              title={t.poEmptyTitle}
              subtitle={t.poEmptySub}
              actionLabel={t.poCreateFabLabel}
              onAction={create}
            />
          )
        }
        keyExtractor={({ _id }) => _id}
        renderItem={({ item }) => (
          <PurchaseOrderPremiumCard
            order={item}
            receiving={stateOf(item)}
            onOpen={open}
            onReceive={receive}
          />
        )}
      />
      {/* Over an empty list it would cover the hint how to create the first order. */}
      {all.length > 0 && <FloatingButton label={t.poCreateFabLabel} onPress={create} />}
    </InventoryScreenShell>
  );
}
