/*
 * Shows the pre-orders of the server, merged with the steps and sales that wait on this device,
 * below the drafts stored here. The data takes one path: merge, filter, sort by schedule, group by
 * day, then flatten into rows for the list. The filter and a clock that ticks each minute decide
 * which orders are listed. Cards open their sheets through useOrderSheets, which is drawn beside
 * the list. Drafts reads its own store and is independent of the filter.
 */
import { type ReactNode, useMemo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ChipRow } from '@/components/ChipRow';
import { EmptyList } from '@/components/EmptyList';
import { HeaderButton } from '@/components/HeaderButton';
import { OutOfDate, useAsOf } from '@/components/OutOfDate';
import { RecordList } from '@/components/RecordList';
import { SectionTitle } from '@/components/SectionTitle';
import { SteadyList, useHeldScroll } from '@/components/SteadyTaps';
import { useHeaderRight } from '@/components/useHeaderRight';
import { useNow } from '@/components/useNow';
import { useWaitingPreOrders, withWaitingSales } from '@/domain/checkout/unpaidSales';
import { liveHolds, useHoldOrderStore } from '@/domain/holds/holdOrderStore';
import type { HoldOrder } from '@/domain/holds/types';
import type { PosOrder } from '@/domain/orders/types';
import { useWaitingOrders, withWaitingSteps } from '@/domain/orders/waitingWrites';
import {
  groupPreordersByDay,
  isPreorderToday,
  isPreorderUpcoming,
  preOrdersQuery,
  sortPreordersBySchedule,
  usePreordersList,
} from '@/domain/preorders/placedPreOrders';
import { useTranslation } from '@/i18n';
import { useOrderWrites } from '@/screens/orders/steps/useOrderWrites';
import { useOrderSheets } from '@/screens/orders/useOrderSheets';
import { useLastKnownMs } from '@/server/cache/lastKnown';
import { serverNow } from '@/server/session/serverClock';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { entityId } from '@/utils/ids';
import { parseTimestamp } from '@/utils/timeFormatter';
import { deleteDraft, resumeDraft, startNewPreOrder } from './cartChanges';
import { DraftCard } from './DraftCard';
import { PreorderListCard } from './PreorderListCard';

type Filter = 'upcoming' | 'today' | 'all';

/**
 * Typed by Filter, so a new filter doesn't compile until it has a test here.
 */
const isListed: Record<Filter, (order: PosOrder, now: number) => boolean> = {
  upcoming: isPreorderUpcoming,
  today: isPreorderToday,
  all: () => true,
};

const MINUTE_MS = 60_000;
/**
 * A single array for the time without data. A new one on each render would make the memo below run
 * every time.
 */
const NO_ORDERS: PosOrder[] = [];

/** Pre-orders by day: drafts from this device, and the placed ones, also those that the server doesn't have yet. */
export function PreordersListScreen() {
  const { t } = useTranslation();
  // The day can change and pre-orders can fall due while the screen is open.
  const now = useNow(MINUTE_MS, serverNow);
  const [filter, setFilter] = useState<Filter>('upcoming');
  const list = usePreordersList();
  const asOf = useAsOf(useLastKnownMs(preOrdersQuery.queryKey));
  const waiting = useWaitingOrders();
  const { complete } = useOrderWrites();
  const sales = useWaitingPreOrders();
  // Waiting steps are applied to the server's orders first, and the unsent sales are added after
  // that.
  const orders = useMemo(
    () => withWaitingSales(withWaitingSteps(list.data ?? NO_ORDERS, waiting), sales),
    [list.data, waiting, sales],
  );
  // Gets the orders from before the filter, so an open sheet still follows its order when the
  // filter or the clock takes the card off the list.
  const { openOrder, sheets } = useOrderSheets(orders);
  // The compiler wouldn't keep the rows, and each new one draws its card again.
  const rows = useMemo(() => {
    // Runs again each minute, as the clock is among the dependencies: an order can leave a filter
    // without having changed.
    const listed = orders.filter((order) => isListed[filter](order, now));
    return rowsOf(sortPreordersBySchedule(listed), now);
  }, [orders, filter, now]);
  // The two belong together: the list reports its scrolling to onScroll, and SteadyList gets
  // isHeld.
  const { isHeld, onScroll } = useHeldScroll();
  useNewButton(t.preordersNewAction);

  // SteadyList gets the ids in the order of the rows, as one column. An order without an id falls
  // back to its place for the row key.
  return (
    <View style={styles.screen}>
      <SteadyList columns={[rows.map(({ order }) => entityId(order))]} isHeld={isHeld}>
        <RecordList
          // After a start without a network the device may know nothing but its own sales.
          load={{ ...list, data: list.data ?? (sales.length > 0 ? orders : undefined) }}
          onScroll={onScroll}
          rows={rows}
          loading={t.preordersLoading}
          scene="empty-no-orders"
          head={
            <ListHead filter={filter} onFilter={setFilter}>
              <Drafts />
              <OutOfDate reason={asOf} onRetry={() => void list.refetch()} />
            </ListHead>
          }
          empty={
            <EmptyList
              scene="empty-no-orders"
              title={t.preordersEmptyTitle}
              subtitle={t.preordersEmptySub}
              actionLabel={t.preordersNewAction}
              onAction={() => void startNewPreOrder()}
            />
          }
          contentKey={filter}
          keyExtractor={({ order }, place) => entityId(order) || `preorder-row-${place}`}
          renderItem={({ item: { title, order } }) => (
            <View style={styles.row}>
              {title ? <SectionTitle>{title}</SectionTitle> : null}
              <PreorderListCard
                order={order}
                waiting={waiting.get(entityId(order))}
                onOpen={openOrder}
                onComplete={complete}
              />
            </View>
          )}
        />
      </SteadyList>
      {sheets}
    </View>
  );
}

/**
 * The list is flat, so a day's heading travels with an order instead of being a row of its own.
 */
interface Row {
  /** The day, for its first order; '' for the others. */
  title: string;
  order: PosOrder;
}

/**
 * Needs orders sorted by schedule. If day A has two orders and day B has one, the titles are A, ''
 * and B, so each heading is drawn once.
 */
const rowsOf = (sorted: PosOrder[], now: number): Row[] =>
  groupPreordersByDay(sorted, new Date(now)).flatMap(({ title, orders }) =>
    orders.map((order, place) => ({ title: place === 0 ? title : '', order })),
  );

/**
 * A hook, since it calls one: the screen must call it on every render, before any early return.
 */
function useNewButton(label: string): void {
  useHeaderRight(<HeaderButton label={label} icon="add-circle" onPress={() => void startNewPreOrder()} />);
}

interface HeadProps {
  filter: Filter;
  onFilter: (filter: Filter) => void;
  children: ReactNode;
}

/**
 * The children stand between the filter and the caption of the placed orders, so drafts and the
 * notice about old data come above that caption.
 */
function ListHead({ filter, onFilter, children }: HeadProps) {
  const { t } = useTranslation();
  return (
    <>
      <Text style={[Type.body, { color: Colors.textSecondary }]}>{t.preordersListSub}</Text>
      <ChipRow
        options={[
          { value: 'upcoming', label: t.preordersFilterUpcoming },
          { value: 'today', label: t.preordersFilterToday },
          { value: 'all', label: t.preordersFilterAll },
        ]}
        value={filter}
        onChange={onFilter}
      />
      {children}
      <Caption>{t.preordersPlacedSection}</Caption>
    </>
  );
}

/**
 * A draft without a readable time gets the largest number and so comes after all that have one.
 * Two such drafts differ by 0 and keep their order.
 */
const dueMs = ({ scheduledAtIso }: HoldOrder) =>
  parseTimestamp(scheduledAtIso)?.getTime() ?? Number.MAX_SAFE_INTEGER;

/**
 * Subscribes to the holds by itself, so that the screen above needn't pass them down. Without
 * drafts it draws nothing, not even the caption.
 */
function Drafts() {
  const { t } = useTranslation();
  const holds = useHoldOrderStore(({ holdOrders }) => holdOrders);
  // Holds of other types are left out. The filter makes a new array, so the sort, which works in
  // place, doesn't reorder what the store holds.
  const drafts = liveHolds(holds)
    .filter(({ orderType }) => orderType === 'pre-order')
    .sort((a, b) => dueMs(a) - dueMs(b));
  if (drafts.length === 0) return null;
  return (
    <>
      <Caption>{t.preordersDraftSection}</Caption>
      {drafts.map((draft) => (
        <DraftCard
          key={draft.id}
          draft={draft}
          onResume={() => void resumeDraft(draft.id)}
          onDelete={() => void deleteDraft(draft.id)}
        />
      ))}
    </>
  );
}

/**
 * Takes a plain string and no other children, because it changes the text to capitals itself.
 */
function Caption({ children }: { children: string }) {
  return (
    <Text accessibilityRole="header" style={styles.caption}>
      {children.toUpperCase()}
    </Text>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  row: { gap: Space[3] },
  caption: {
    ...Type.caption,
    marginTop: Space[2],
    fontWeight: FontWeight.bold,
    letterSpacing: 0.4,
    color: Colors.textSecondary,
  },
});
