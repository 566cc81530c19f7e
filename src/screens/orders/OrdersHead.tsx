import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { ChipRow } from '@/components/ChipRow';
import { Icon } from '@/components/Icon';
import { OutOfDate } from '@/components/OutOfDate';
import { SearchField } from '@/components/SearchField';
import { useIsLowWindow, useTabletLayout } from '@/components/useTabletLayout';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { useOrderChatStore } from '@/domain/orders/orderChatStore';
import { shortTableLabels } from '@/domain/orders/orderMessenger';
import { waitsAtTable } from '@/domain/orders/rules/acceptance';
import type { PosOrder } from '@/domain/orders/types';
import { formatMsg, useTranslation } from '@/i18n';
import { Colors, FontWeight, Frame, IconSize, Layout, Space, Type } from '@/theme';
import {
  countBySource,
  countByStatus,
  type OrderSourceFilter,
  type OrderStatusFilter,
  type OrdersFilter,
} from './ordersFilter';

const HOURS = [3, 6, 12, 24].map((value) => ({ value, label: `${value}h` }));

const STATUSES: readonly [OrderStatusFilter, string][] = [
  ['active', 'Active'],
  ['ready', 'Ready'],
  ['completed', 'Completed'],
  ['all', 'All'],
];

const SOURCES: readonly [Exclude<OrderSourceFilter, 'all'>, string][] = [
  ['dine-in', 'Dine-in'],
  ['counter', 'Counter'],
  ['pre-order', 'Pre-orders'],
  ['qr', 'QR'],
];

const withCount = (label: string, count: number) => (count > 0 ? `${label} ${count}` : label);

interface Props {
  orders: readonly PosOrder[];
  hours: number;
  onHours: (hours: number) => void;
  filter: OrdersFilter;
  onFilter: (filter: OrdersFilter) => void;
  onlineCount: number;
  onOnlineOrders: () => void;
  /** Why the list may be out of date. */
  error: string | null;
  onRetry: () => void;
}

export function OrdersHead(props: Props) {
  const { orders, filter, onFilter } = props;
  const { isTablet } = useTabletLayout();
  const isLow = useIsLowWindow();
  const search = (
    <SearchField
      value={filter.search}
      onChangeText={(text) => onFilter({ ...filter, search: text })}
      placeholder="Search order, table, item..."
    />
  );
  const filters = <Filters {...props} />;
  const outOfDate = <OutOfDate reason={props.error} onRetry={props.onRetry} />;
  // No banners in a low window: the header has a button for the online orders, and the waiting guests are in the
  // list.
  if (isLow) {
    return (
      <>
        <View style={styles.low}>
          <View style={styles.lowSearch}>{search}</View>
          {filters}
        </View>
        {outOfDate}
      </>
    );
  }
  return (
    <>
      {search}
      <View style={[styles.banners, isTablet && styles.sideBySide]}>
        <WaitingGuests orders={orders} />
        <OnlineOrders count={props.onlineCount} onPress={props.onOnlineOrders} />
      </View>
      {filters}
      {outOfDate}
    </>
  );
}

function Filters({ orders, hours, onHours, filter, onFilter }: Props) {
  const { isTablet } = useTabletLayout();
  const isLow = useIsLowWindow();
  const unread = useOrderChatStore(({ unreadFromCustomer }) => unreadFromCustomer);
  const byStatus = countByStatus(orders, filter.source, unread);
  const bySource = countBySource(orders);
  const chooseSource = (source: OrderSourceFilter) => {
    if (source === filter.source) onFilter({ ...filter, source: 'all' });
    // Orders at the counter are mostly paid at once and so completed. With another status chosen, the list would be
    // empty.
    else onFilter({ ...filter, source, status: source === 'counter' ? 'all' : filter.status });
  };
  const byHours = <ChipRow wrap options={HOURS} value={hours} onChange={onHours} />;
  const statuses = (
    <ChipRow
      wrap={isLow}
      options={STATUSES.map(([value, label]) => ({ value, label: withCount(label, byStatus[value]) }))}
      value={filter.status}
      onChange={(status) => onFilter({ ...filter, status, source: 'all' })}
    />
  );
  const sources = (
    <ChipRow<OrderSourceFilter>
      wrap
      options={SOURCES.map(([value, label]) => ({ value, label: withCount(label, bySource[value]) }))}
      value={filter.source}
      onChange={chooseSource}
    />
  );
  if (isTablet) {
    return (
      <View style={styles.wideFilters}>
        {statuses}
        {sources}
        {byHours}
      </View>
    );
  }
  return (
    <View style={isLow && styles.lowFilters}>
      {!isLow && statuses}
      {/* Hours and sources share a line that scrolls sideways, to leave room for the orders. */}
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.secondRow}
      >
        {isLow && statuses}
        {isLow && <View style={styles.rule} />}
        {sources}
        <View style={styles.rule} />
        {byHours}
      </ScrollView>
    </View>
  );
}

/** Orders of guests at tables. A tap leads to the tables, where they are accepted. */
function WaitingGuests({ orders }: { orders: readonly PosOrder[] }) {
  const { t } = useTranslation();
  const openTablePicker = usePosUiStore((ui) => ui.openTablePicker);
  const waiting = orders.filter(waitsAtTable);
  if (waiting.length === 0) return null;
  const tables = shortTableLabels(waiting);
  return (
    <Pressable
      accessibilityRole="button"
      onPress={openTablePicker}
      style={({ pressed }) => [
        styles.banner,
        { backgroundColor: Colors.errorBg, borderColor: Colors.error },
        pressed && styles.pressed,
      ]}
    >
      <Icon name="notifications-outline" color={Colors.error} />
      <View style={styles.texts}>
        <Text numberOfLines={4} style={[Type.label, { color: Colors.badge.error.text }]}>
          {formatMsg(t.ordersGuestQrPendingBanner, { count: waiting.length })}
          {tables.length > 0 && ` · ${tables.join(', ')}`}
        </Text>
        <Text style={[styles.bold, { color: Colors.badge.error.text }]}>{t.ordersGuestQrPendingCta}</Text>
      </View>
      <Icon name="chevron-forward" size={IconSize.xs} color={Colors.error} />
    </Pressable>
  );
}

function OnlineOrders({ count, onPress }: { count: number; onPress: () => void }) {
  const { isTablet } = useTabletLayout();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [
        styles.banner,
        { backgroundColor: Colors.primarySubtle, borderColor: Colors.primaryTintBorder },
        pressed && styles.pressed,
      ]}
    >
      <Icon name="globe-outline" color={Colors.primary} />
      <View style={styles.texts}>
        <Text style={[styles.bold, { color: Colors.textPrimary }]}>
          Online Orders{count > 0 && ` · ${count} pending`}
        </Text>
        {/* Left out on a phone when orders are waiting, to save a line. */}
        {(isTablet || count === 0) && (
          <Text style={[Type.caption, { color: Colors.textMutedStrong }]}>
            Accept, reject & manage table QR, store link, delivery, takeaway & pre-orders
          </Text>
        )}
      </View>
      <Icon name="chevron-forward" size={IconSize.xs} color={Colors.primary} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  banners: { gap: Space[3] },
  sideBySide: { flexDirection: 'row' },
  banner: {
    ...Frame.md,
    flexGrow: 1,
    flexShrink: 1,
    flexBasis: 'auto',
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    minHeight: Layout.minTapTarget,
    paddingVertical: Space[2],
    paddingHorizontal: Space[3],
  },
  pressed: { opacity: 0.8 },
  texts: { flex: 1 },
  bold: { ...Type.label, fontWeight: FontWeight.bold },
  wideFilters: { flexDirection: 'row', flexWrap: 'wrap', columnGap: Space[5] },
  low: { flexDirection: 'row', alignItems: 'center', gap: Space[3] },
  lowSearch: { width: 200 },
  lowFilters: { flex: 1 },
  secondRow: { alignItems: 'center', gap: Space[3] },
  rule: { width: Layout.divider, height: 24, backgroundColor: Colors.borderStrong },
});
