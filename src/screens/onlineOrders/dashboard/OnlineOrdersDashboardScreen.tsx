/*
 * Joins the parts of the dashboard and holds little itself. `useOnlineOrders` supplies rows,
 * counts and filter; the selection, the accept-all button and the order sheets are all built from
 * that one result, so they speak of the same orders. Header and list then get what they draw. The
 * bar for several orders appears once at least one is marked, and its `onDone` hands the failed
 * ids back to the selection.
 */
import { useState } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { useEachVisit } from '@/components/useEachVisit';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { useTranslation } from '@/i18n';
import { useOrderSheets } from '@/screens/orders/useOrderSheets';
import { QrOrderSettingsSheet } from '@/screens/tables/QrOrderSettingsSheet';
import { useAuthStore } from '@/server/session/authStore';
import { canManageOnlineOrdering } from '@/server/session/roles';
import { BulkBar } from './BulkBar';
import { DashboardHead } from './DashboardHead';
import { OnlineOrdersList } from './OnlineOrdersList';
import { useAcceptAll } from './useAcceptAll';
import { useDashboardHeader } from './useDashboardHeader';
import { useOnlineOrders } from './useOnlineOrders';
import { useSelection } from './useSelection';

/**
 * From this width on, 600 included, the accept-all button sits in the screen's header. On narrower
 * screens it moves into the list's head.
 */
const WIDE_FROM = 600;

/** The orders that guests have placed themselves in the last 24 hours, each with its next step. */
export function OnlineOrdersDashboardScreen() {
  const { t } = useTranslation();
  const isWide = useWindowDimensions().width >= WIDE_FROM;
  const [showsSettings, setShowsSettings] = useState(false);
  const mayManage = useAuthStore(({ user }) => canManageOnlineOrdering(user));
  const orders = useOnlineOrders();
  // Gets the current rows so that a marked order is changed in its latest form, as long as the
  // list still holds it.
  const selection = useSelection(orders.rows);
  const acceptAll = useAcceptAll(orders);
  const { openOrder, sheets } = useOrderSheets(orders.rows);
  const openSettings = () => setShowsSettings(true);
  // Whoever sees this list has seen all new orders, so the badges elsewhere count only later ones.
  useEachVisit(() => usePosUiStore.getState().acknowledgeOnlineOrders(orders.newCount), orders.newCount);
  // `counts.new` follows the filter, so the title matches the list. The acknowledgement above
  // takes `newCount`, which no filter narrows. `acceptAll` goes to either this header or
  // `DashboardHead`, never to both.
  useDashboardHeader({
    newCount: orders.counts.new,
    isSelecting: selection.isSelecting,
    onSettings: openSettings,
    onSelecting: selection.switchSelecting,
    acceptAll: isWide ? acceptAll : undefined,
  });

  return (
    <View style={{ flex: 1 }}>
      <OnlineOrdersList
        orders={orders}
        selection={selection}
        onOpen={openOrder}
        head={
          orders.isKnown ? (
            <DashboardHead
              isWide={isWide}
              counts={orders.counts}
              today={orders.today}
              filter={orders.filter}
              onFilter={orders.setFilter}
              onSettings={openSettings}
              acceptAll={isWide ? undefined : acceptAll}
            />
          ) : undefined
        }
      />
      {selection.isSelecting && selection.orders.length > 0 && (
        <BulkBar orders={selection.orders} onDone={selection.finish} />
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
