/*
 * Turns the kitchen store's cards into a scrolling board. The cards are filtered and sorted, then
 * `useColumns` shares them out over as many columns as the width allows, and each becomes a
 * `TicketCard`. The set `called` marks new cards and also starts `useReturnToNewest`, which
 * scrolls to the top. `SteadyList` is told the same layout and the time of the last jump. Until
 * there are cards, `NotLoaded` is shown.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import {
  ActivityIndicator,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  StyleSheet,
  Text,
  View,
} from 'react-native';
import { Button } from '@/components/Button';
import { useAsOf } from '@/components/OutOfDate';
import { RetryState } from '@/components/RetryState';
import { SteadyList } from '@/components/SteadyTaps';
import { useTabletLayout } from '@/components/useTabletLayout';
import { isOnBoard, newestFirst } from '@/domain/kitchen/board';
import { loadKitchenOrders, useKitchenBoard } from '@/domain/kitchen/boardStore';
import type { KitchenOrderCard } from '@/domain/kitchen/types';
import { useTranslation } from '@/i18n';
import { screenLight } from '@/platform/screenLight';
import { BorderRadius, Colors, FontWeight, Space, Type } from '@/theme';
import { entityId } from '@/utils/ids';
import { KitchenColors } from './colors';
import { inColumns, placesIn } from './columns';
import { TicketCard } from './TicketCard';

interface Props {
  head: ReactNode;
  /** Shown when there is nothing to cook. */
  empty: string;
  size: 'normal' | 'large';
}

/**
 * The least width of a column. At a content width of 1000, 'normal' gives floor(1000 / 320) = 3
 * columns and 'large' gives floor(1000 / 400) = 2.
 */
const NARROWEST = { normal: 320, large: 400 };
const EMPTY_TYPE = { normal: Type.h3, large: { fontSize: 34, lineHeight: 46 } };

/** The orders to cook, in columns, newest first. */
export function TicketBoard({ head, empty, size }: Props) {
  const { cards, isOutdated, asOfMs, called } = useKitchenBoard();
  const { effectiveContentWidth } = useTabletLayout();
  useEffect(() => screenLight.keepOn(), []);
  // Without loaded cards this is no list at all, which differs from an empty list: the first shows
  // `NotLoaded`, the second the `empty` text.
  const open = cards && newestFirst(cards.filter(isOnBoard), called);
  const { jumpedMs, ...returning } = useReturnToNewest(called);
  const count = Math.max(1, Math.floor(effectiveContentWidth / NARROWEST[size]));
  // A hook has to run on each render, so missing cards are passed as an empty list.
  const columns = useColumns(open ?? [], count);
  return (
    <ScrollView {...returning} scrollEventThrottle={200} contentContainerStyle={styles.board}>
      {head}
      {isOutdated && cards && <OutdatedNote asOfMs={asOfMs} />}
      {!open && <NotLoaded hasFailed={isOutdated} />}
      {open?.length === 0 && <Text style={[styles.empty, EMPTY_TYPE[size]]}>{empty}</Text>}
      <SteadyList columns={columns.map((column) => column.map(entityId))} jumpedMs={jumpedMs}>
        <View style={styles.columns}>
          {columns.map((column, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a column is nothing but its place
            <View key={place} style={styles.column}>
              {column.map((card) => (
                <TicketCard key={entityId(card)} card={card} size={size} isNew={called.has(entityId(card))} />
              ))}
            </View>
          ))}
        </View>
      </SteadyList>
    </ScrollView>
  );
}

const OFFLINE = { title: 'Kitchen orders offline', subtitle: 'Will retry automatically.' };

const NotLoaded = ({ hasFailed }: { hasFailed: boolean }) =>
  hasFailed ? (
    <View style={styles.panel}>
      <RetryState {...OFFLINE} onRetry={loadKitchenOrders} />
    </View>
  ) : (
    <ActivityIndicator size="large" color={KitchenColors.text} style={styles.loading} />
  );

/** Without this note, a board that gets no new orders would look like a quiet evening. */
function OutdatedNote({ asOfMs }: { asOfMs: number | null }) {
  const { t } = useTranslation();
  const asOf = useAsOf(asOfMs);
  return (
    <View role="alert" style={styles.note}>
      <Text style={styles.noteText}>
        {asOf || OFFLINE.title}. {OFFLINE.subtitle}
      </Text>
      <Button label={t.tableRetry} variant="ghost" onPress={loadKitchenOrders} />
    </View>
  );
}

/** Sorts the cards into columns. Cards that were there before keep their column. */
function useColumns(cards: readonly KitchenOrderCard[], count: number): KitchenOrderCard[][] {
  // The last layout and what it was made from, to tell the next render whether anything has to
  // move.
  const [shown, setShown] = useState({ cards, count, columns: inColumns(cards, count, new Map()) });
  const names = (all: readonly KitchenOrderCard[]) => all.map(entityId).join();
  // Same orders in the same sequence: the layout stays, but the current card objects are put into
  // it, so a changed status or dish still shows.
  if (count === shown.count && names(cards) === names(shown.cards)) {
    const current = new Map(cards.map((card) => [entityId(card), card]));
    return shown.columns.map((column) => column.map((card) => current.get(entityId(card)) ?? card));
  }
  // With another number of columns the old places mean nothing, so all cards are shared out anew.
  const before = count === shown.count ? placesIn(shown.columns) : new Map();
  const columns = inColumns(cards, count, before);
  // Setting state while rendering makes React render again at once. It ends there, because count
  // and ids then match `shown` and the function returns above.
  setShown({ cards, count, columns });
  return columns;
}

const READING_MS = 20_000;

/**
 * Scrolls up to a new order by itself, because nobody may be near the wall. But if the board was touched a moment
 * ago, somebody is reading another order: then it waits.
 */
function useReturnToNewest(called: ReadonlySet<string>) {
  const scrollView = useRef<ScrollView>(null);
  // Minus infinity means never: with 0, the first 20 seconds of the clock would count as just
  // touched.
  const touchedAtMs = useRef(Number.NEGATIVE_INFINITY);
  const jumpedAtMs = useRef(Number.NEGATIVE_INFINITY);
  const top = useRef(0);
  useEffect(() => {
    if (called.size === 0) return undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const showNewest = () => {
      // Touched at 50,000 and now 58,000 leaves 12,000 ms to wait. The timer calls this function
      // again, so a touch in the meantime prolongs the wait.
      const waitMs = touchedAtMs.current + READING_MS - performance.now();
      if (waitMs > 0) timer = setTimeout(showNewest, waitMs);
      else if (top.current > 0) {
        jumpedAtMs.current = performance.now();
        scrollView.current?.scrollTo({ y: 0, animated: false });
      }
    };
    showNewest();
    // A newer `called` replaces the waiting timer, so two of them never run side by side.
    return () => clearTimeout(timer);
  }, [called]);
  const touch = () => {
    touchedAtMs.current = performance.now();
  };
  return {
    ref: scrollView,
    onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
      top.current = nativeEvent.contentOffset.y;
      touch();
    },
    onTouchStart: touch,
    // A function, because a change of a ref draws nothing anew: the reader gets the time as of its
    // call.
    jumpedMs: () => jumpedAtMs.current,
  };
}

const styles = StyleSheet.create({
  board: { flexGrow: 1, gap: Space[4], padding: Space[4] },
  columns: { flexDirection: 'row', gap: Space[4] },
  column: { flex: 1, gap: Space[4] },
  empty: { paddingVertical: Space[12], textAlign: 'center', color: KitchenColors.mutedText },
  loading: { paddingVertical: Space[12] },
  panel: { borderRadius: BorderRadius.lg, backgroundColor: Colors.surface },
  note: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    padding: Space[3],
    borderRadius: BorderRadius.md,
    backgroundColor: Colors.errorBg,
  },
  noteText: { ...Type.h3, flex: 1, fontWeight: FontWeight.bold, color: Colors.badge.error.text },
});
