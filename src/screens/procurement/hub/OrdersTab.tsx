/*
 * Shows the purchase orders with their figures, insights and filters above the list. The loaded
 * orders take two paths: the whole set feeds the figures and insight lines, while a filtered and
 * sorted copy feeds the rows. Search text and filter choice live in the parent and come back
 * through its callbacks. Receiving and document sharing are separate flows, each with its own hook
 * whose state is handed to the cards.
 */
import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import type { Animated } from 'react-native';
import { RecordList } from '@/components/RecordList';
import { useOneJob } from '@/components/useOneJob';
import { useRawMaterials } from '@/domain/inventory/materials';
import { buildPurchaseOrderSuggestions } from '@/domain/inventory/stockRules';
import type { usePurchaseOrders } from '@/domain/procurement/queries';
import {
  buildReceivingInsightLines,
  filterReceivingOrders,
  receivingStats,
  sortReceivingOrders,
} from '@/domain/procurement/receivingList';
import { chooseOrderPaper } from '@/domain/procurement/shareDocuments';
import type { PurchaseOrder } from '@/domain/procurement/types';
import { useTranslation } from '@/i18n';
import { InventoryEmptyState } from '@/screens/inventory/kit/InventoryEmptyState';
import { useReceiveButton } from '../kit/useReceiveButton';
import { ProcurementInsightsPanel } from './ProcurementInsightsPanel';
import { ReceivingAnalyticsRow } from './ReceivingAnalyticsRow';
import { type ReceivingChoice, ReceivingFilterBar } from './ReceivingFilterBar';
import { ReceivingOrderCard } from './ReceivingOrderCard';

/**
 * What the parent hands to either tab; `Load` is the result type of that tab's query. `columns`
 * and `scrollY` aren't read in the tabs but reach `RecordList` by the spread of `list`, so
 * renaming one here breaks that link.
 */
export interface TabProps<Load> {
  load: Load;
  search: string;
  onSearchChange: (text: string) => void;
  columns: number;
  scrollY: Animated.Value;
  /** The choice between both tabs. It scrolls away with the list. */
  tabs: ReactNode;
}

interface Props extends TabProps<ReturnType<typeof usePurchaseOrders>> {
  choice: ReceivingChoice;
  /**
   * Takes only the changed fields; the parent merges them into the current choice.
   */
  onChoice: (part: Partial<ReceivingChoice>) => void;
}

export function OrdersTab({ load, search, onSearchChange, choice, onChoice, tabs, ...list }: Props) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const { stateOf, refusalOf, receive } = useReceiveButton();
  const { job, run } = useOneJob();
  const orders = load.data ?? [];
  // Until the materials are loaded, this counts suggestions from an empty list, so the insight
  // lines may change once they arrive.
  const reorders = buildPurchaseOrderSuggestions(useRawMaterials().data ?? []).length;
  // Counts come from all loaded orders, not from `found`: choosing a filter or typing a search
  // leaves the tiles and the chip counts as they are. `filterCounts` is split off because only the
  // filter bar takes it.
  const { filterCounts, ...figures } = receivingStats(orders);
  const found = sortReceivingOrders(
    filterReceivingOrders(orders, choice.filter, search, choice.dates),
    choice.sort,
  );
  const open = ({ _id }: PurchaseOrder) =>
    navigation.navigate('PurchaseOrderDetail', { purchaseOrderId: _id });
  // `contentKey` changes with any part of the choice or the search: with the starting choice and
  // the search "rice" it is "ALL,ALL,ACTION_FIRST rice". The empty state tests `orders.length`,
  // not `found`, to tell "nothing matches" from "no orders yet". A document is shared only if
  // `chooseOrderPaper` gives one; on null or undefined, `?.` ends the job without sharing.
  return (
    <RecordList
      {...list}
      load={load}
      rows={found}
      readsOn
      contentKey={`${Object.values(choice)} ${search}`}
      loading={t.poLoading}
      roomBelow={88}
      head={
        <>
          {tabs}
          {load.data && (
            <>
              <ReceivingAnalyticsRow {...figures} isComplete={!load.hasNextPage} />
              <ProcurementInsightsPanel
                title={t.peReceivingInsights}
                lines={buildReceivingInsightLines(orders, reorders)}
              />
              <ReceivingFilterBar
                search={search}
                onSearchChange={onSearchChange}
                placeholder={t.peSearchOrders}
                choice={choice}
                onChange={onChoice}
                counts={filterCounts}
              />
            </>
          )}
        </>
      }
      empty={
        <InventoryEmptyState
          icon="cube-outline"
          title={orders.length > 0 ? t.emptyNoMatches : t.poEmptyTitle}
          subtitle={orders.length > 0 ? t.emptyNoMatchesSub : t.poEmptySub}
        />
      }
      keyExtractor={({ _id }) => _id}
      renderItem={({ item }) => (
        <ReceivingOrderCard
          order={item}
          receiving={stateOf(item)}
          refusal={refusalOf(item)}
          isBusy={job !== null}
          onOpen={open}
          onReceive={receive}
          onDocument={(order) => void run('document', async () => (await chooseOrderPaper(order))?.share())}
        />
      )}
    />
  );
}
