import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useDeferredValue, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { EmptyList } from '@/components/EmptyList';
import { Icon } from '@/components/Icon';
import { useAsOf } from '@/components/OutOfDate';
import { RecordList } from '@/components/RecordList';
import { SteadyList, useHeldScroll } from '@/components/SteadyTaps';
import { TavolPremiumLoader } from '@/components/TavolPremiumLoader';
import { useBusinessDayStore } from '@/domain/businessDay/businessDayStore';
import { DAY_CLOSED } from '@/domain/businessDay/refusals';
import { isDayReady } from '@/domain/businessDay/useBusinessDay';
import { useUnpaidSales, withWaitingSales } from '@/domain/checkout/unpaidSales';
import { useOnlineOrdersSummary } from '@/domain/onlineOrders/summary';
import { orderKeys } from '@/domain/orders/keys';
import { useOrderChatStore } from '@/domain/orders/orderChatStore';
import { isListedFor, isOfLastHours } from '@/domain/orders/rules/listedHours';
import { isInOnlineOrdersList } from '@/domain/orders/rules/onlineOrders';
import type { PosOrder } from '@/domain/orders/types';
import { useOrdersTabBundle } from '@/domain/orders/useOrderLists';
import { useWaitingOrders, withWaitingSteps } from '@/domain/orders/waitingWrites';
import { useTabScreenHeader } from '@/screens/frame/TabScreenHeader';
import { useLastKnownMs } from '@/server/cache/lastKnown';
import { isAuthHttpError, sanitizeUserFacingError } from '@/server/http';
import { Colors, FontWeight, IconSize, Space, Type } from '@/theme';
import { entityId } from '@/utils/ids';
import { formatWholeRupees } from '@/utils/money';
import { formatDecimal } from '@/utils/serverValues';
import { OrderCard } from './card/OrderCard';
import { OrdersHead } from './OrdersHead';
import { filterOrders, type OrdersFilter } from './ordersFilter';
import { lacksEndedOrders, useEarlierOrders, withEarlierOrders } from './useEarlierOrders';
import { useOrderSheets } from './useOrderSheets';
import { useRequestedOrder } from './useRequestedOrder';

const START: OrdersFilter = { status: 'active', source: 'all', search: '' };
const NO_ORDERS: readonly PosOrder[] = [];
const LOAD_FAILED = 'Failed to load orders';
const MOST_HOURS = 24;

export function OrdersScreen() {
  const [hours, setHours] = useState(MOST_HOURS);
  const [filter, setFilter] = useState(START);
  // While another tab is open, live events mustn't draw this list again each time.
  const subscribed = useIsFocused();
  // Always load the longest time: a shorter one is a part of it, and so shows at once, even offline.
  const load = useOrdersTabBundle(MOST_HOURS, { subscribed });
  const sales = useUnpaidSales();
  const earlier = useEarlierOrders(hours, subscribed);
  const loaded = withEarlierOrders(load.data?.orders ?? NO_ORDERS, earlier.data);
  const known = withWaitingSteps(loaded, useWaitingOrders());
  const allOrders = withWaitingSales(known, sales);
  // After a start without a network the device knows nothing but its own sales.
  const data = load.data || sales.length > 0 ? allOrders : undefined;
  const orders = allOrders.filter((order) => isListedFor(order, hours));
  const unread = useOrderChatStore(({ unreadFromCustomer }) => unreadFromCustomer);
  // The chosen filter or typed letter shows at once; the list follows when there is time.
  const shownFilter = useDeferredValue(filter);
  const shown = filterOrders(orders, shownFilter, unread);
  const onlineCount = useWaitingOnlineOrders(allOrders, subscribed);
  const { isHeld, onScroll } = useHeldScroll();
  const { openOrder, sheets } = useOrderSheets(allOrders);
  useRequestedOrder(allOrders, (order) => {
    setFilter({ ...START, source: 'qr' });
    if (order) openOrder(order, 'details');
  });

  const navigation = useNavigation();
  const openOnlineOrders = () => navigation.navigate('OnlineOrdersDashboard');
  const day = useOrdersDay();
  const isCut =
    !!load.data &&
    (!earlier.data || earlier.hasNextPage) &&
    lacksEndedOrders(load.data.bundle, load.data.orders, hours);
  const figures = data ? figuresOf(shown, orders, filter, hours, isCut) : [];
  useTabScreenHeader('Orders', {
    subtitle: day === 'ready' ? [...figures, `Last ${hours}h`].join(' · ') : DAY_TEXTS[day],
    right: <OnlineButton count={onlineCount} onPress={openOnlineOrders} />,
  });

  const asOf = useAsOf(useLastKnownMs(orderKeys.tab(MOST_HOURS)));
  const failure =
    load.isError && !isAuthHttpError(load.error) ? sanitizeUserFacingError(load.error, LOAD_FAILED) : null;
  const goesOn = isCut && ['completed', 'all'].includes(shownFilter.status);
  return (
    <View style={styles.screen}>
      <SteadyList columns={[shown.map(entityId)]} isHeld={isHeld}>
        <RecordList
          load={{
            ...(goesOn && earlier),
            data,
            hasNextPage: goesOn,
            isError: load.isError,
            refetch: load.refetch,
          }}
          onRefresh={() => Promise.all([load.refetch(), earlier.data && earlier.refetch()])}
          onScroll={onScroll}
          rows={shown}
          loading="Loading orders"
          failed={LOAD_FAILED}
          scene="empty-no-orders"
          head={
            <OrdersHead
              orders={orders}
              hours={hours}
              onHours={setHours}
              filter={filter}
              onFilter={setFilter}
              onlineCount={onlineCount}
              onOnlineOrders={openOnlineOrders}
              error={asOf || (data ? failure : null)}
              onRetry={() => void load.refetch()}
            />
          }
          empty={
            orders.length === 0 && day !== 'ready' ? (
              <OnHold isClosed={day === 'closed'} />
            ) : (
              <NothingFound
                orders={orders}
                filter={filter}
                onAllSources={() => setFilter({ ...filter, source: 'all' })}
              />
            )
          }
          contentKey={Object.values(shownFilter).join()}
          keyExtractor={(order, place) => entityId(order) || `order-row-${place}`}
          renderItem={({ item }) => <OrderCard order={item} onOpen={openOrder} />}
        />
      </SteadyList>
      {sheets}
    </View>
  );
}

/** The server's count is up to half a minute old. Newer orders are in the list already, so take the larger number. */
function useWaitingOnlineOrders(orders: readonly PosOrder[], subscribed: boolean): number {
  const { data } = useOnlineOrdersSummary(24, { subscribed });
  const listed = orders.filter((order) => isInOnlineOrdersList(order, { hoursAgo: 24, status: 'new' }));
  return Math.max(data?.counts.new ?? 0, listed.length);
}

const DAY_TEXTS = { loading: 'Loading business day…', closed: 'Open business day to load orders' };

function useOrdersDay(): 'ready' | keyof typeof DAY_TEXTS {
  return useBusinessDayStore((day) => {
    if (isDayReady(day)) return 'ready';
    if (day.currentDayStatus !== 'closed') return 'loading';
    // A restaurant without business days has none to open.
    return day.businessDayEnabled ? 'closed' : 'ready';
  });
}

function figuresOf(
  shown: readonly PosOrder[],
  orders: readonly PosOrder[],
  { status }: OrdersFilter,
  hours: number,
  isCut: boolean,
): string[] {
  const countOf = ({ length }: readonly PosOrder[]) => `${length} ${length === 1 ? 'Order' : 'Orders'}`;
  // Old orders that still wait are listed, but don't belong to the sales of these hours.
  const recent = shown.filter((order) => isOfLastHours(order, hours));
  if (isCut || (status !== 'all' && recent.length !== orders.length)) {
    return [`${countOf(shown)} in view`, `${orders.length} loaded`];
  }
  const total = recent.reduce((sum, { totalAmount }) => sum + formatDecimal(totalAmount), 0);
  return [countOf(recent), formatWholeRupees(total)];
}

function OnlineButton({ count, onPress }: { count: number; onPress: () => void }) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={count > 0 ? `${count} online` : 'Online Orders'}
      onPress={onPress}
      style={({ pressed }) => [styles.online, pressed && styles.pressed]}
    >
      <Icon name="globe-outline" size={IconSize.sm} color={Colors.primary} />
      {count > 0 && <Text style={styles.onlineCount}>{count} online</Text>}
    </Pressable>
  );
}

function OnHold({ isClosed }: { isClosed: boolean }) {
  const scene = 'empty-no-orders';
  if (!isClosed) {
    return (
      <TavolPremiumLoader
        embedded
        compact
        scene={scene}
        title="Orders on hold"
        subtitle="Waiting for business day context…"
      />
    );
  }
  return <EmptyList scene={scene} title="Orders on hold" subtitle={DAY_CLOSED} />;
}

interface NothingProps {
  orders: readonly PosOrder[];
  filter: OrdersFilter;
  onAllSources: () => void;
}

function NothingFound({ orders, filter, onAllSources }: NothingProps) {
  const { status, source, search } = filter;
  const hidden = source === 'all' ? 0 : filterOrders(orders, { status, source: 'all', search: '' }).length;
  const text = search.trim();
  const why = [
    status !== 'all' && status,
    source !== 'all' && source,
    text ? `“${text}”` : 'Adjust filters or search.',
  ];
  return (
    <EmptyList
      scene="empty-no-orders"
      title="No orders yet"
      subtitle={
        hidden > 0
          ? `${hidden} ${status} ${hidden === 1 ? 'order' : 'orders'} hidden by “${source}” filter`
          : why.filter(Boolean).join(' · ')
      }
      secondaryActionLabel={hidden > 0 ? 'Show all sources' : undefined}
      onSecondaryAction={onAllSources}
    />
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  online: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: Space[1],
    minWidth: 44,
    minHeight: 44,
  },
  pressed: { opacity: 0.6 },
  onlineCount: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.primary },
});
