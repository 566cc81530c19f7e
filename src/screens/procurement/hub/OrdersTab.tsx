import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import type { Animated } from 'react-native';
import { RecordList } from '@/components/RecordList';
import { useOneJob } from '@/components/useOneJob';
import { useRawMaterials } from '@/domain/inventory/materials';
import { buildPurchaseOrderSuggestions } from '@/domain/inventory/stockRules';
import { hasReceivedItems } from '@/domain/procurement/documents';
import type { usePurchaseOrders } from '@/domain/procurement/queries';
import {
  buildReceivingInsightLines,
  filterReceivingOrders,
  receivingStats,
  sortReceivingOrders,
} from '@/domain/procurement/receivingList';
import { sharePurchaseOrderPdf, shareReceivedItemsPdf } from '@/domain/procurement/shareDocuments';
import type { PurchaseOrder } from '@/domain/procurement/types';
import { useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { InventoryEmptyState } from '@/screens/inventory/kit/InventoryEmptyState';
import { useReceiveButton } from '../kit/useReceiveButton';
import { ProcurementInsightsPanel } from './ProcurementInsightsPanel';
import { ReceivingAnalyticsRow } from './ReceivingAnalyticsRow';
import { type ReceivingChoice, ReceivingFilterBar } from './ReceivingFilterBar';
import { ReceivingOrderCard } from './ReceivingOrderCard';

export interface TabProps<Load> {
  load: Load;
  search: string;
  onSearchChange: (text: string) => void;
  columns: number;
  scrollY: Animated.Value;
  /** Stands above the tab's own head. */
  tabs: ReactNode;
}

interface Props extends TabProps<ReturnType<typeof usePurchaseOrders>> {
  choice: ReceivingChoice;
  onChoice: (part: Partial<ReceivingChoice>) => void;
}

/** The orders whose goods have come or are still to come. */
export function OrdersTab({ load, search, onSearchChange, choice, onChoice, tabs, ...list }: Props) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const { stateOf, refusalOf, receive } = useReceiveButton();
  const { chooseDocument, isBusy } = useOrderDocuments();
  const orders = load.data ?? [];
  const reorders = buildPurchaseOrderSuggestions(useRawMaterials().data ?? []).length;
  const { filterCounts, ...figures } = receivingStats(orders);
  const found = sortReceivingOrders(
    filterReceivingOrders(orders, choice.filter, search, choice.dates),
    choice.sort,
  );
  const open = ({ _id }: PurchaseOrder) =>
    navigation.navigate('PurchaseOrderDetail', { purchaseOrderId: _id });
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
        orders.length > 0 ? (
          <InventoryEmptyState icon="cube-outline" title={t.emptyNoMatches} subtitle={t.emptyNoMatchesSub} />
        ) : (
          <InventoryEmptyState icon="cube-outline" title={t.poEmptyTitle} subtitle={t.poEmptySub} />
        )
      }
      keyExtractor={({ _id }) => _id}
      renderItem={({ item }) => (
        <ReceivingOrderCard
          order={item}
          receiving={stateOf(item)}
          refusal={refusalOf(item)}
          isBusy={isBusy}
          onOpen={open}
          onReceive={receive}
          onDocument={chooseDocument}
        />
      )}
    />
  );
}

function useOrderDocuments() {
  const { t } = useTranslation();
  const { job, run } = useOneJob();
  const chooseDocument = (order: PurchaseOrder) =>
    void run('document', async () => {
      const papers = [
        ...(hasReceivedItems(order) ? [{ text: t.pdfDownloadReceived, share: shareReceivedItemsPdf }] : []),
        { text: t.pdfDownloadPo, share: sharePurchaseOrderPdf },
      ];
      const buttons = [{ text: t.cancel, style: 'cancel' as const }, ...papers.map(({ text }) => ({ text }))];
      const choice = await dialogs.choose(t.poDetailTitle, '', buttons);
      await papers[choice - 1]?.share(order);
    });
  return { chooseDocument, isBusy: job !== null };
}
