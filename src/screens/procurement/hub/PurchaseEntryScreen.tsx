/*
 * Holds the state of the purchases hub and shows either its orders or its bills. Both queries run
 * whichever tab is open, so both tab labels can carry a count. Search, filter choice and scroll
 * value live here rather than in the tabs, because switching unmounts one tab and mounts the
 * other. The chosen tab also decides the header action, the floating button and which form they
 * open.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Animated, Text } from 'react-native';
import { FloatingButton } from '@/components/FloatingButton';
import { HeaderButton } from '@/components/HeaderButton';
import type { PagedLoad } from '@/components/Load';
import { Page } from '@/components/Page';
import { useScreenHeader } from '@/components/ScreenHeader';
import { useRefetchOnReturn } from '@/components/useRefetchOnReturn';
import { useRawMaterials } from '@/domain/inventory/materials';
import { usePurchaseEntries, usePurchaseOrders } from '@/domain/procurement/queries';
import { useTranslation } from '@/i18n';
import { InventoryScreenShell } from '@/screens/inventory/kit/InventoryScreenShell';
import { soFar } from '@/screens/inventory/kit/soFar';
import { Colors, Type } from '@/theme';
import { ProcurementCardSkeleton } from '../kit/ProcurementCardSkeleton';
import { useCardColumns } from '../kit/useCardColumns';
import { BillsTab } from './BillsTab';
import { OrdersTab } from './OrdersTab';
import { type HubTab, ProcurementAnimatedTabs } from './ProcurementAnimatedTabs';
import type { ReceivingChoice } from './ReceivingFilterBar';

/**
 * Undefined until the first page is loaded, so the tab shows no count. An empty array is truthy,
 * so a loaded but empty list still gives a count of 0. The second argument says whether the count
 * is final, that is, no further page exists.
 */
const countOf = ({ data, hasNextPage }: PagedLoad<unknown[]>) => data && soFar(data.length, !hasNextPage);

/** The hub of purchases: one tab for orders whose goods come, one for vendors' bills. */
export function PurchaseEntryScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const columns = useCardColumns();
  const [tab, setTab] = useState<HubTab>('orders');
  // Shared by both tabs: text typed under orders also filters the bills after a switch.
  const [search, setSearch] = useState('');
  const [choice, setChoice] = useState<ReceivingChoice>({
    filter: 'ALL',
    dates: 'ALL',
    sort: 'ACTION_FIRST',
  });
  // Made once and passed to both the list and the floating button, which have to read the same
  // value.
  const [scrollY] = useState(() => new Animated.Value(0));
  const orders = usePurchaseOrders();
  const bills = usePurchaseEntries();
  const materials = useRawMaterials();
  // Refetches all three queries, not just the open tab's. Materials are included because the
  // orders tab works out its reorder suggestions from them.
  useRefetchOnReturn(() => Promise.all([orders, bills, materials].map(({ refetch }) => refetch())));

  const isOrders = tab === 'orders';
  const create = () => navigation.navigate(isOrders ? 'PurchaseOrderForm' : 'PurchaseEntryForm');
  useScreenHeader({
    title: t.navPurchaseEntry,
    subtitle: t.peHubSubtitle,
    right: <HeaderButton icon="add" label={isOrders ? t.poCreateAction : t.peCreateBill} onPress={create} />,
  });

  // Built once here and used in both places below: above the skeletons while loading, and inside
  // the list's head afterwards.
  const tabs = (
    <>
      <ProcurementAnimatedTabs
        tab={tab}
        onChange={(chosen) => {
          setTab(chosen);
          // The other tab mounts a new list that begins at its top; without this reset the
          // floating button would keep the offset of the list that has gone.
          scrollY.setValue(0);
        }}
        ordersLabel={t.peTabOrders}
        billsLabel={t.peTabBills}
        ordersCount={countOf(orders)}
        billsCount={countOf(bills)}
      />
      <Text style={[Type.label, { color: Colors.textSecondary }]}>
        {isOrders ? t.peOrdersSub : t.peBillsSub}
      </Text>
    </>
  );
  // Only the open tab's query decides between skeletons and list, so slow bills don't hold back
  // orders.
  const { data, isError } = isOrders ? orders : bills;
  const list = { search, onSearchChange: setSearch, columns, scrollY, tabs };
  // Skeletons show only while there is neither data nor an error. After a failed first load the
  // tab is mounted anyway and gets the failed `load`; data already loaded stays on view if a later
  // refetch fails. `onChoice` merges through an updater function, so changing the sort keeps the
  // status and date filters.
  return (
    <InventoryScreenShell>
      {!data && !isError ? (
        <Page width={1280}>
          {tabs}
          <ProcurementCardSkeleton />
          <ProcurementCardSkeleton />
          <ProcurementCardSkeleton />
        </Page>
      ) : isOrders ? (
        <OrdersTab
          key="orders"
          {...list}
          load={orders}
          choice={choice}
          onChoice={(part) => setChoice((before) => ({ ...before, ...part }))}
        />
      ) : (
        <BillsTab key="bills" {...list} load={bills} />
      )}
      <FloatingButton
        label={isOrders ? t.poCreateFabLabel : t.peCreateFabLabel}
        scrollY={scrollY}
        onPress={create}
      />
    </InventoryScreenShell>
  );
}
