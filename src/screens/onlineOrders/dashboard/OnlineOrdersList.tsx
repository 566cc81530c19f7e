/*
 * Lays the order cards out in one to three columns, with the dashboard's head above them and a
 * note about older orders below. Rows, load state and refresh come from `useOnlineOrders`, the
 * marks from `useSelection`. `RecordList` reports scrolling to `useHeldScroll`, whose `isHeld`
 * goes to the `SteadyList` around it together with the ids in their order.
 */
import type { ReactElement } from 'react';
import { Text, useWindowDimensions } from 'react-native';
import { EmptyList } from '@/components/EmptyList';
import { OutOfDate, useAsOf } from '@/components/OutOfDate';
import { RecordList } from '@/components/RecordList';
import { SteadyList, useHeldScroll } from '@/components/SteadyTaps';
import type { PosOrder } from '@/domain/orders/types';
import { formatMsg, useTranslation } from '@/i18n';
import type { OrderSheet } from '@/screens/orders/card/OrderCard';
import { Colors, Type } from '@/theme';
import { entityId } from '@/utils/ids';
import { OnlineOrderCard } from './OnlineOrderCard';
import type { OnlineOrders } from './useOnlineOrders';
import type { Selection } from './useSelection';

/**
 * The width that a column needs: 800 gives two columns and 1200 three. A phone of 390 comes to
 * zero and is raised to one, and 1700 would make four but is held at three.
 */
const CARD_WIDTH = 400;

interface Props {
  orders: OnlineOrders;
  selection: Selection;
  /**
   * While this is undefined, the out-of-date notice is left out with it.
   */
  head: ReactElement | undefined;
  onOpen: (order: PosOrder, sheet: OrderSheet) => void;
}

export function OnlineOrdersList({ orders, selection, head, onOpen }: Props) {
  const { load, rows, total, contentKey, refresh } = orders;
  const asOf = useAsOf(orders.asOfMs);
  // `toggle` reaches the cards only while selecting, and its presence is what makes them draw a
  // checkbox.
  const { isSelecting, isMarked, toggle } = selection;
  const { t } = useTranslation();
  const { width } = useWindowDimensions();
  const { isHeld, onScroll } = useHeldScroll();
  // An order without an id is keyed by its place, such as `row-3`, so that several of them don't
  // share one empty key.
  return (
    <SteadyList columns={[rows.map(entityId)]} isHeld={isHeld}>
      <RecordList
        load={load}
        rows={rows}
        loading="Loading online orders…"
        failed={t.onlineLoadFailed}
        scene="empty-no-orders"
        onRefresh={refresh}
        onScroll={onScroll}
        head={
          head && (
            <>
              {head}
              <OutOfDate reason={asOf} onRetry={() => void refresh()} />
            </>
          )
        }
        empty={
          <EmptyList
            scene="empty-no-orders"
            title="No online orders"
            subtitle="Customer QR, takeaway, and delivery orders appear here in real time."
          />
        }
        columns={Math.max(1, Math.min(3, Math.floor(width / CARD_WIDTH)))}
        contentKey={contentKey}
        foot={rows.length < total ? <OlderOrders count={rows.length} total={total} /> : null}
        keyExtractor={(order, place) => entityId(order) || `row-${place}`}
        renderItem={({ item }) => (
          <OnlineOrderCard
            order={item}
            onOpen={onOpen}
            selected={isMarked(item)}
            onToggleSelect={isSelecting ? toggle : undefined}
          />
        )}
      />
    </SteadyList>
  );
}

/**
 * Appears when the server counts more orders than it has sent, for example 50 loaded of 80.
 */
function OlderOrders(counts: { count: number; total: number }) {
  const { t } = useTranslation();
  return (
    <Text style={[Type.body, { color: Colors.textSecondary, textAlign: 'center' }]}>
      {formatMsg(t.onlineOlderOrders, counts)}
    </Text>
  );
}
