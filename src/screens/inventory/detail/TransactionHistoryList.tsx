/*
 * Lists stock movements under day headings, below the caller's head and the totals of today. The
 * loaded movements are grouped by day, flattened into one array of headings and rows, and given to
 * RecordList, which shows them and reads on when told to. Grouping and totals use the same moment,
 * so they agree on what today is.
 */
import type { ReactElement } from 'react';
import { StyleSheet, Text } from 'react-native';
import type { PagedLoad } from '@/components/Load';
import { RecordList } from '@/components/RecordList';
import { useNow } from '@/components/useNow';
import { computeTodayTimeline, groupTransactionsByDay } from '@/domain/inventory/movementDays';
import type { StockTransaction } from '@/domain/inventory/readMovement';
import { useTranslation } from '@/i18n';
import { serverNow } from '@/server/session/serverClock';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { InventoryEmptyState } from '../kit/InventoryEmptyState';
import { InventoryHistorySummary } from './InventoryHistorySummary';
import { MovementRow } from './MovementRow';

interface Props {
  load: PagedLoad<StockTransaction[]>;
  /** When it changes, the list scrolls to the top. */
  contentKey: string;
  head: ReactElement;
  fallbackName?: string;
  /**
   * Loads all of today's movements, for the totals of today. Meant for one ingredient: a whole restaurant has thousands a
   * day, in units that don't add up.
   */
  readsToday?: boolean;
}

export function TransactionHistoryList({ load, contentKey, head, fallbackName, readsToday }: Props) {
  const { t } = useTranslation();
  // Refreshed each minute from the server's clock, so headings and totals move on at midnight even
  // if the list stays open.
  const now = useNow(60_000, serverNow);
  const movements = load.data ?? [];
  const days = groupTransactionsByDay(movements, now);
  // Today may continue on the next page while there is one and everything loaded is from today.
  // This relies on the newest movements coming first: a single older day shows that today is
  // complete. With nothing loaded the test on days holds as well, but the summary is hidden then.
  const isTodayCut = load.hasNextPage === true && days.every(({ label }) => label === 'Today');
  // Headings are strings and movements are objects, and typeof tells them apart from here on. A
  // heading serves as its own key, so no label may occur twice.
  const rows = days.flatMap(({ label, items }) => [label, ...items]);
  return (
    <RecordList<string | StockTransaction>
      load={load}
      rows={rows}
      contentKey={contentKey}
      readsOn={readsToday && isTodayCut}
      isHeading={isDay}
      loading={t.inventoryLoading}
      head={
        <>
          {head}
          {movements.length > 0 && (
            <InventoryHistorySummary stats={computeTodayTimeline(movements, now)} isComplete={!isTodayCut} />
          )}
        </>
      }
      empty={
        <InventoryEmptyState
          icon="time-outline"
          title={t.inventoryEmptyHistory}
          subtitle={t.inventoryEmptyHistorySub}
        />
      }
      keyExtractor={(row) => (typeof row === 'string' ? row : row._id)}
      renderItem={({ item: row }) =>
        typeof row === 'string' ? (
          <Text accessibilityRole="header" style={styles.day}>
            {row}
          </Text>
        ) : (
          <MovementRow movement={row} fallbackName={fallbackName} />
        )
      }
    />
  );
}

const isDay = (row: string | StockTransaction) => typeof row === 'string';

const styles = StyleSheet.create({
  day: {
    paddingVertical: Space[1],
    backgroundColor: Colors.background,
    ...Type.caption,
    fontWeight: FontWeight.bold,
    textTransform: 'uppercase',
    color: Colors.textSecondary,
  },
});
