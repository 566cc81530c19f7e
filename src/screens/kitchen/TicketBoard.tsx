import { type ReactNode, useEffect, useRef } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { RetryState } from '@/components/RetryState';
import { useTabletLayout } from '@/components/useTabletLayout';
import { isOnBoard, newestFirst } from '@/domain/kitchen/board';
import { changeKitchenStatus, loadKitchenOrders, useKitchenBoard } from '@/domain/kitchen/boardStore';
import type { CookedStatus, KitchenOrderCard } from '@/domain/kitchen/types';
import { useTranslation } from '@/i18n';
import { screenLight } from '@/platform/screenLight';
import { BorderRadius, Colors, FontWeight, Space, Type } from '@/theme';
import { entityId } from '@/utils/ids';
import { KitchenColors } from './colors';
import { TicketCard } from './TicketCard';

interface Props {
  head: ReactNode;
  /** Told when there is nothing to cook. */
  empty: string;
  size: 'normal' | 'large';
}

const NARROWEST = { normal: 320, large: 400 };
const EMPTY_TYPE = { normal: Type.h3, large: { fontSize: 34, lineHeight: 46 } };

/** The orders to cook, in columns, newest first. */
export function TicketBoard({ head, empty, size }: Props) {
  const { cards, isOutdated, called } = useKitchenBoard();
  const { effectiveContentWidth } = useTabletLayout();
  useEffect(() => screenLight.keepOn(), []);
  const open = cards && newestFirst(cards.filter(isOnBoard), called);
  const onStatus = useSteadyTaps(open ?? []);
  const { scrollView, onScroll } = useReturnToNewest(entityId(open?.[0]));
  const columns = Math.max(1, Math.floor(effectiveContentWidth / NARROWEST[size]));
  return (
    <ScrollView
      ref={scrollView}
      onScroll={onScroll}
      scrollEventThrottle={200}
      contentContainerStyle={styles.board}
    >
      {head}
      {isOutdated && cards && <OutdatedNote />}
      {!open && <NotLoaded hasFailed={isOutdated} />}
      {open?.length === 0 && <Text style={[styles.empty, EMPTY_TYPE[size]]}>{empty}</Text>}
      <View style={styles.columns}>
        {inColumns(open ?? [], columns).map((column, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a column is nothing but its place
          <View key={place} style={styles.column}>
            {column.map((card) => (
              <TicketCard
                key={entityId(card)}
                card={card}
                size={size}
                isNew={called.has(entityId(card))}
                onStatus={onStatus}
              />
            ))}
          </View>
        ))}
      </View>
    </ScrollView>
  );
}

const OFFLINE = { title: 'Kitchen orders offline', subtitle: 'Will retry automatically.' };

const NotLoaded = ({ hasFailed }: { hasFailed: boolean }) =>
  hasFailed ? (
    <View style={styles.panel}>
      <RetryState {...OFFLINE} onRetry={() => void loadKitchenOrders()} />
    </View>
  ) : (
    <ActivityIndicator size="large" color={KitchenColors.text} style={styles.loading} />
  );

/** A board that has stopped looks like a quiet evening. */
function OutdatedNote() {
  const { t } = useTranslation();
  return (
    <View role="alert" style={styles.note}>
      <Text style={styles.noteText}>
        {OFFLINE.title}. {OFFLINE.subtitle}
      </Text>
      <Button label={t.tableRetry} variant="ghost" onPress={() => void loadKitchenOrders()} />
    </View>
  );
}

/** What a card takes beside its lines, in lines. */
const FRAME_LINES = 5;

/** Each card goes where there is most room, so that the newest stay on top. */
function inColumns(cards: readonly KitchenOrderCard[], count: number): KitchenOrderCard[][] {
  const columns = Array.from({ length: count }, () => ({ height: 0, cards: [] as KitchenOrderCard[] }));
  for (const card of cards) {
    const shortest = columns.reduce((least, column) => (column.height < least.height ? column : least));
    shortest.cards.push(card);
    shortest.height += FRAME_LINES + (card.items?.length ?? 0);
  }
  return columns.map((column) => column.cards);
}

const STEADY_MS = 500;

/**
 * When a card comes, goes or changes its button, another button lies under the finger: the second tap of two, or one that
 * was aimed a moment ago, must not tell of a dish that nobody has cooked.
 */
function useSteadyTaps(cards: readonly KitchenOrderCard[]) {
  const order = cards.map(entityId).join();
  const shownOrder = useRef(order);
  const movedAtMs = useRef(0);
  const lastTap = useRef({ orderId: '', atMs: 0 });
  useEffect(() => {
    if (shownOrder.current === order) return;
    shownOrder.current = order;
    movedAtMs.current = performance.now();
  }, [order]);
  return (card: KitchenOrderCard, status: CookedStatus) => {
    const atMs = performance.now();
    const orderId = entityId(card);
    const changedAtMs = lastTap.current.orderId === orderId ? lastTap.current.atMs : 0;
    if (atMs - Math.max(movedAtMs.current, changedAtMs) < STEADY_MS) return;
    lastTap.current = { orderId, atMs };
    void changeKitchenStatus(card, status);
  };
}

const READING_MS = 20_000;

/** A new order shows without anybody touching the wall, unless somebody has just scrolled to read another one. */
function useReturnToNewest(newestId: string) {
  const scrollView = useRef<ScrollView>(null);
  const scrolledAtMs = useRef(Number.NEGATIVE_INFINITY);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the newest order is what calls
  useEffect(() => {
    if (performance.now() - scrolledAtMs.current > READING_MS) scrollView.current?.scrollTo({ y: 0 });
  }, [newestId]);
  const onScroll = () => {
    scrolledAtMs.current = performance.now();
  };
  return { scrollView, onScroll };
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
