/*
 * Draws one table as a tile: a coloured status strip, the name, the orders or their total, a few
 * facts, and a foot with time and place. Everything is derived on each render from the table's
 * row, its display state and its open orders; the tile keeps no data of its own. The order picked
 * for the tile feeds the total, the facts, the sitting time and the ticket button alike. Taps are
 * passed up with the whole row, either to open the table or to print its ticket again. Only the
 * small parts that show elapsed time watch the clock.
 */
import { memo } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { orderMessengerCustomerName } from '@/domain/orders/orderMessenger';
import { isLocalPlaceholderOrderId } from '@/domain/orders/rules/cartLines';
import { wantsToCancel } from '@/domain/orders/rules/changeRequests';
import { isGuestTableQrChannel } from '@/domain/orders/rules/channels';
import type { PosOrder } from '@/domain/orders/types';
import { isOnlyTyped } from '@/domain/tables/dineIn/dineInOverlay';
import {
  openCountOf,
  orderIdOf,
  orderTotalFromCurrentOrder,
  recordOf,
  tableOrderForRunningMeta,
} from '@/domain/tables/tableStatus';
import { buildStatusCfg, tableLabel, tableShapeLabel } from '@/domain/tables/tableTexts';
import type { TableRow } from '@/domain/tables/types';
import { formatMsg, type TranslationTable, useTranslation } from '@/i18n';
import { BorderRadius, Colors, FontWeight, Frame, Layout, Space, Type } from '@/theme';
import { formatWholeRupees } from '@/utils/money';
import { textOf } from '@/utils/serverValues';
import { formatDuration } from '@/utils/timeFormatter';
import type { Tile } from './floor';
import { GuestOrderStack } from './GuestOrderStack';
import { tileLooks } from './tileLooks';
import { LONG_SITTING_MINUTES, useMinutesSince } from './useMinutesSince';

interface Props extends Tile {
  /** For small phones: shows less. */
  compactPhone: boolean;
  onPress: (table: TableRow) => void;
  onReprintKot: (table: TableRow) => void;
}

/** A table's tile. Its state can be seen from across the room. */
export const TableCard = memo(function TableCard(tile: Props) {
  const { table, display, openOrders, selected, reprintBusy, compactPhone, onPress, onReprintKot } = tile;
  const { t } = useTranslation();
  // Being selected overrides the colours and icon of the display state, just as it replaces the
  // status text in the strip. The rest of the tile still follows `display`.
  const look = tileLooks[selected ? 'selected' : display];
  const isInUse = display === 'occupied' || display === 'qr_pending';
  // Null unless the table is in use, so a free or reserved tile shows no total, time or ticket
  // button, even if its row still carries an order.
  const order = isInUse ? recordOf(tableOrderForRunningMeta(table, display)) : null;
  const count = openCountOf(table);
  // The ticket button needs an order id, and one that isn't merely typed in. The name's right
  // margin depends on the same flag, so that both change together.
  const hasTicket = orderIdOf(order) !== '' && !isOnlyTyped(orderIdOf(order));
  // Even a single open order counts as stacked. The stack then shows names and amounts, so the
  // tile's own total and several of the facts are left out to avoid saying them twice.
  const isStacked = openOrders.length > 0;
  const total = orderTotalFromCurrentOrder(order);
  // One order asking to cancel is enough, whether it is the tile's main order or another in the
  // stack. A table in 'qr_pending' keeps its own status text.
  const isLeaving = display === 'occupied' && [order, ...openOrders].some(wantsToCancel);
  // Shown only while the tile isn't selected; the selected badge takes its place in the strip.
  const badge = isLeaving ? t.tableWantsToCancel : buildStatusCfg(t)[display].label;
  return (
    <View style={[styles.tile, look.tile]}>
      <Pressable
        accessibilityRole="button"
        aria-pressed={selected}
        onPress={() => onPress(table)}
        style={styles.press}
      >
        <View style={[styles.strip, { backgroundColor: look.strip }]}>
          <Icon name={look.icon} size={22} color={look.ink} />
          <Text style={[styles.status, { color: look.ink }]}>{selected ? t.tableBadgeSelected : badge}</Text>
          {isInUse && count > 1 && (
            <Text style={[styles.count, { color: look.ink, borderColor: look.ink }]}>{count}</Text>
          )}
        </View>
        <Text style={[styles.name, hasTicket && styles.besideButton]}>{tableLabel(table)}</Text>
        {isStacked && <GuestOrderStack orders={openOrders} room={compactPhone ? 2 : 3} />}
        {!isStacked && total > 0 && <Text style={styles.total}>{formatWholeRupees(total)}</Text>}
        {display === 'occupied' && <LongSitting order={order} />}
        <Text style={styles.facts}>{factsOf(tile, order, t).join('\n')}</Text>
        <View style={[styles.foot, { borderColor: look.tile.borderColor }]}>
          {isInUse ? (
            <SittingSince order={order} />
          ) : (
            <Text numberOfLines={1} style={styles.note}>
              {display === 'reserved'
                ? textOf(table.reservedTime) || '—'
                : textOf(table.assignedStaff?.[0]) || t.tableUnassigned}
            </Text>
          )}
          <Text numberOfLines={1} style={styles.place}>
            {textOf(table.location) || textOf(table.section) || t.tableDefaultSection}
          </Text>
        </View>
      </Pressable>
      {hasTicket && (
        <KotButton table={tableLabel(table)} busy={reprintBusy} onPress={() => onReprintKot(table)} />
      )}
    </View>
  );
});

/** Joined into one text, because dozens of tiles are drawn at once and each further view takes time. */
function factsOf(
  { table, display, openOrders }: Tile,
  order: PosOrder | null,
  t: TranslationTable,
): string[] {
  const isFromGuest = isGuestTableQrChannel(order);
  const isStacked = openOrders.length > 0;
  const count = openCountOf(table);
  // `Number(null)` would be 0 and claim a table without seats. NaN instead fails the finite check
  // below and comes out as '—'.
  const seats = Number(table.capacity ?? Number.NaN);
  // Left empty when the orders are stacked, because the stack already names its guests.
  const guest = order && isFromGuest && !isStacked ? orderMessengerCustomerName(order) : '';
  const orderId = orderIdOf(order);
  // Each entry is a text or `false`, and their order is the order of the lines on the tile. The QR
  // badge stays for a stack of one order, without the guest's name, and goes away from two orders
  // on. The seats line is always there, so the list is never empty.
  const facts = [
    order !== null && isLocalPlaceholderOrderId(orderId) && !isOnlyTyped(orderId) && t.tableSyncingBadge,
    !isStacked && order !== null && count > 1 && formatMsg(t.tableQrOrdersBadge, { n: count }),
    !isStacked && isFromGuest && display === 'qr_pending' && t.tableQrAwaitBadge,
    isFromGuest && openOrders.length < 2 && [t.tableBadgeCustomerQr, guest].filter(Boolean).join(' · '),
    formatMsg(t.tableSeatsLine, {
      count: Number.isFinite(seats) ? seats : '—',
      shape: tableShapeLabel(table, t),
    }),
  ];
  // Tests for strings, since a failed condition leaves `false` behind, which `join` would print as
  // a word.
  return facts.filter((fact) => typeof fact === 'string');
}

function LongSitting({ order }: { order: PosOrder | null }) {
  const { t } = useTranslation();
  // Kept in a component of its own so that the passing minutes redraw this badge and not the whole
  // tile.
  const minutes = useMinutesSince(order?.createdAt);
  // Null means that no sitting time is known, and then no badge is shown. The limit itself counts
  // as long: the badge appears at exactly LONG_SITTING_MINUTES.
  if (minutes === null || minutes < LONG_SITTING_MINUTES) return null;
  return <Text style={styles.long}>{t.tableStaleOccupancyBadge}</Text>;
}

function SittingSince({ order }: { order: PosOrder | null }) {
  // Takes the same start as the long-sitting badge, so the two can't disagree. The minutes are
  // turned into milliseconds for formatting: 90 becomes 5,400,000.
  const minutes = useMinutesSince(order?.createdAt);
  return (
    <Text numberOfLines={1} style={styles.note}>
      {minutes === null ? '—' : formatDuration(minutes * 60_000)}
    </Text>
  );
}

/** Placed beside the tile's button, not inside it: a finger that just misses it mustn't open the table. */
function KotButton({ table, busy, onPress }: { table: string; busy: boolean; onPress: () => void }) {
  // The short text on the button is the same on every tile, so the table's name is given to screen
  // readers as its value.
  const { t } = useTranslation();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t.tablePrintKotButton}
      aria-valuetext={table}
      aria-busy={busy}
      disabled={busy}
      hitSlop={8}
      onPress={onPress}
      style={styles.kot}
    >
      {busy ? (
        <ActivityIndicator size="small" color={Colors.primary} />
      ) : (
        <Text style={styles.kotText}>{t.tableKotShort}</Text>
      )}
    </Pressable>
  );
}

/**
 * Used both for the button's width and for the margin that keeps a long table name from running
 * beneath it.
 */
const KOT_WIDTH = 52;

/**
 * The ticket button is positioned by numbers that follow its neighbours. With the strip at its
 * minimum of 36 and the name's line height of 40, the name spans 36 to 76, and the button, from 41
 * to 73, sits beside it. Change one of these and the others have to follow.
 */
const styles = StyleSheet.create({
  tile: { ...Frame.md, flex: 1, overflow: 'hidden' },
  press: { flexGrow: 1 },
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[1.5],
    minHeight: 36,
    paddingHorizontal: Space[2],
  },
  status: { ...Type.body, flex: 1, fontWeight: FontWeight.bold },
  count: {
    ...Type.label,
    minWidth: 22,
    paddingHorizontal: Space[1],
    borderWidth: 2,
    borderRadius: BorderRadius.full,
    fontWeight: FontWeight.bold,
    textAlign: 'center',
  },
  name: {
    marginHorizontal: Space[2],
    fontSize: 26,
    lineHeight: 40,
    fontWeight: FontWeight.bold,
    color: Colors.textPrimary,
  },
  besideButton: { marginRight: KOT_WIDTH + Space[3] },
  total: { ...Type.h3, marginHorizontal: Space[2], fontWeight: FontWeight.bold, color: Colors.textPrimary },
  long: {
    ...Type.caption,
    alignSelf: 'flex-start',
    marginHorizontal: Space[2],
    paddingHorizontal: Space[1.5],
    borderRadius: BorderRadius.full,
    fontWeight: FontWeight.bold,
    backgroundColor: '#FDE68A',
    color: '#713F12',
  },
  facts: {
    ...Type.caption,
    flexGrow: 1,
    marginHorizontal: Space[2],
    marginVertical: Space[1],
    color: Colors.textMutedStrong,
  },
  foot: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'space-between',
    columnGap: Space[1.5],
    marginHorizontal: Space[2],
    paddingVertical: Space[1.5],
    borderTopWidth: Layout.divider,
  },
  note: { ...Type.caption, flexShrink: 1, fontWeight: FontWeight.medium, color: Colors.textPrimary },
  place: { ...Type.caption, flexShrink: 1, color: Colors.textMutedStrong },
  kot: {
    position: 'absolute',
    top: 41,
    right: 6,
    alignItems: 'center',
    justifyContent: 'center',
    width: KOT_WIDTH,
    height: 32,
    borderWidth: Layout.divider,
    borderColor: Colors.primaryTintBorder,
    borderRadius: BorderRadius.sm,
    backgroundColor: Colors.surface,
  },
  kotText: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.primaryPressed },
});
