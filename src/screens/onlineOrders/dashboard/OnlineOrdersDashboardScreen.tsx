import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useEffect, useLayoutEffect, useState } from 'react';
import { Text, useWindowDimensions, View } from 'react-native';
import { EmptyState } from '@/components/EmptyState';
import { HeaderButton } from '@/components/HeaderButton';
import { RecordList } from '@/components/RecordList';
import { useSettledText } from '@/components/useSettledText';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { buildOnlineOrdersSummaryFromList, useOnlineOrdersSummary } from '@/domain/onlineOrders/summary';
import { useOnlineOrdersList } from '@/domain/onlineOrders/useOnlineOrdersList';
import { isCustomerQrPendingAccept } from '@/domain/orders/rules/acceptance';
import { statusOf } from '@/domain/orders/rules/fields';
import type { PosOrder } from '@/domain/orders/types';
import { formatMsg, useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { isSecondTap } from '@/platform/secondTap';
import { useOrderSheets } from '@/screens/orders/useOrderSheets';
import { QrOrderSettingsSheet } from '@/screens/tables/QrOrderSettingsSheet';
import { useAuthStore } from '@/server/session/authStore';
import { canManageOnlineOrdering } from '@/server/session/roles';
import { Type, useThemeColors } from '@/theme';
import { entityId } from '@/utils/ids';
import { BulkBar } from './BulkBar';
import { DashboardHead, type OnlineFilter } from './DashboardHead';
import { OnlineOrderCard } from './OnlineOrderCard';
import { useBulkChange } from './useBulkChange';

const WIDE_FROM = 600;
const CARD_WIDTH = 400;
const TYPING_MS = 300;
const NO_ORDERS: PosOrder[] = [];

/** The orders that guests placed themselves today and last night: what waits, and each one's next step. */
export function OnlineOrdersDashboardScreen() {
  const { t } = useTranslation();
  const { width } = useWindowDimensions();
  const isWide = width >= WIDE_FROM;
  const [filter, setFilter] = useState<OnlineFilter>({ channel: 'all', status: 'all', search: '' });
  const [selected, setSelected] = useState<ReadonlySet<string>>(new Set());
  const [isSelecting, setSelecting] = useState(false);
  const [showsSettings, setShowsSettings] = useState(false);
  const mayManage = useAuthStore(({ user }) => canManageOnlineOrdering(user));

  const search = useSettledText(filter.search.trim(), TYPING_MS);
  const status = filter.status === 'all' ? undefined : filter.status;
  const summary = useOnlineOrdersSummary(24);
  const list = useOnlineOrdersList({ channel: filter.channel, status, search: search || undefined });
  const rows = list.data?.rows ?? NO_ORDERS;
  /** The server gives only so many at once. */
  const total = Math.max(rows.length, list.data?.total ?? 0);
  const { openOrder, sheets } = useOrderSheets(rows);

  const isFiltered = filter.channel !== 'all' || !!status || !!search;
  const counts =
    (isFiltered ? undefined : summary.data?.counts) ?? buildOnlineOrdersSummaryFromList(rows).counts;
  useAcknowledged(summary.data?.counts.new ?? 0);

  const acceptance = useBulkChange();
  const acceptAll = () => {
    if (isSecondTap()) return;
    const waiting = rows.filter((order) => statusOf(order) === 'pending' || isCustomerQrPendingAccept(order));
    const orderIds = waiting.map(entityId).filter(Boolean);
    if (orderIds.length === 0) {
      void dialogs.alert('No pending orders', 'There are no pending orders to accept right now.');
      return;
    }
    void acceptance.change({
      orderIds,
      action: 'accept',
      title: 'Accept all failed',
      failed: 'Could not accept pending orders.',
      done: rows.length === total ? 'All pending orders accepted' : 'Bulk update done',
      someFailed: t.onlineAcceptSomeFailed,
    });
  };
  // Without the orders themselves nobody knows which of them wait.
  const mayAcceptAll = counts.new > 0 && !!list.data;
  useHeader({
    newCount: counts.new,
    isSelecting,
    onSettings: () => setShowsSettings(true),
    onSelecting: () => setSelecting(!isSelecting),
    onAcceptAll: isWide && mayAcceptAll ? acceptAll : undefined,
    isAccepting: acceptance.busy,
  });

  const toggle = (orderId: string) =>
    setSelected((before) => {
      const next = new Set(before);
      if (!next.delete(orderId)) next.add(orderId);
      return next;
    });
  const isKnown = isFiltered || filter.search !== '' || !!summary.data || !!list.data;
  return (
    <View style={{ flex: 1 }}>
      <RecordList
        load={list}
        rows={rows}
        loading="Loading online orders…"
        failed={t.onlineLoadFailed}
        scene="empty-no-orders"
        onRefresh={() => Promise.all([summary.refetch(), list.refetch()])}
        head={
          isKnown ? (
            <DashboardHead
              isWide={isWide}
              counts={counts}
              today={summary.data?.today}
              filter={filter}
              onFilter={setFilter}
              onSettings={() => setShowsSettings(true)}
              onAcceptAll={!isWide && mayAcceptAll ? acceptAll : undefined}
              isAccepting={acceptance.busy}
            />
          ) : undefined
        }
        empty={
          <EmptyState
            embedded
            compact
            scene="empty-no-orders"
            title="No online orders"
            subtitle="Customer QR, takeaway, and delivery orders appear here in real time."
          />
        }
        columns={Math.max(1, Math.min(3, Math.floor(width / CARD_WIDTH)))}
        initialNumToRender={8}
        ListFooterComponent={rows.length < total ? <OlderOrders count={rows.length} total={total} /> : null}
        keyExtractor={(order, place) => entityId(order) || `row-${place}`}
        renderItem={({ item }) => (
          <OnlineOrderCard
            order={item}
            onOpen={openOrder}
            selected={selected.has(entityId(item))}
            onToggleSelect={isSelecting ? toggle : undefined}
          />
        )}
      />
      {isSelecting && selected.size > 0 && (
        <BulkBar
          orderIds={[...selected]}
          onDone={(failedIds) => {
            setSelected(new Set(failedIds));
            setSelecting(failedIds.length > 0);
          }}
        />
      )}
      {sheets}
      <QrOrderSettingsSheet
        visible={showsSettings}
        onClose={() => setShowsSettings(false)}
        canManageAutoAccept={mayManage}
        title={t.onlineOrdersQrSettingsTitle}
      />
    </View>
  );
}

function OlderOrders(counts: { count: number; total: number }) {
  const { t } = useTranslation();
  const { textSecondary } = useThemeColors();
  return (
    <Text style={[Type.body, { color: textSecondary, textAlign: 'center' }]}>
      {formatMsg(t.onlineOlderOrders, counts)}
    </Text>
  );
}

/** Whoever sees the list has seen what is new: badges elsewhere begin to count from here. */
function useAcknowledged(newCount: number): void {
  const isFocused = useIsFocused();
  useEffect(() => {
    if (isFocused) usePosUiStore.getState().acknowledgeOnlineOrders(newCount);
  }, [isFocused, newCount]);
}

interface Header {
  newCount: number;
  isSelecting: boolean;
  onSettings: () => void;
  onSelecting: () => void;
  /** Missing where nothing waits, or the list has a button of its own. */
  onAcceptAll?: () => void;
  isAccepting: boolean;
}

function useHeader({
  newCount,
  isSelecting,
  onSettings,
  onSelecting,
  onAcceptAll,
  isAccepting,
}: Header): void {
  const { t } = useTranslation();
  const navigation = useNavigation();
  useLayoutEffect(() => {
    navigation.setOptions({
      title: newCount > 0 ? `Online Orders (${newCount})` : 'Online Orders',
      headerRight: () => (
        <View style={{ flexDirection: 'row' }}>
          {onAcceptAll && <HeaderButton label="Accept all" loading={isAccepting} onPress={onAcceptAll} />}
          <HeaderButton label={t.onlineOrdersQrSettingsTitle} icon="settings-outline" onPress={onSettings} />
          <HeaderButton
            label={t.onlineSelectOrders}
            icon={isSelecting ? 'checkbox' : 'checkbox-outline'}
            onPress={onSelecting}
          />
        </View>
      ),
    });
  }, [navigation, t, newCount, isSelecting, isAccepting, onSettings, onSelecting, onAcceptAll]);
}
