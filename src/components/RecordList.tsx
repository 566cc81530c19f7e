import { type ReactElement, useEffect, useState } from 'react';
import {
  ActivityIndicator,
  FlatList,
  type FlatListProps,
  RefreshControl,
  StyleSheet,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/i18n';
import { Layout, Space, useThemeColors } from '@/theme';
import { Button } from './Button';
import { dismissKeyboardByDrag } from './browserControls';
import type { PagedLoad } from './Load';
import { type LoadTexts, NotLoaded } from './Loaded';
import { usePull } from './usePull';

type ListProps<Item> = Omit<
  FlatListProps<Item>,
  'data' | 'ListHeaderComponent' | 'ListEmptyComponent' | 'numColumns' | 'onRefresh'
>;

const GAP = Space[3];

interface Props<Item> extends ListProps<Item>, LoadTexts {
  load: PagedLoad<unknown>;
  /** What is shown of the load: all of it, or what a search found. */
  rows: readonly Item[];
  /** Scrolls with the list and stays while another search loads or fails: search field, chips, figures. */
  head?: ReactElement;
  /** Shown when the server has answered and there is nothing. */
  empty: ReactElement;
  /** Beside each other all records are drawn, also those far below: for some hundreds at most. */
  columns?: number;
  /** For what floats over the list's end. */
  roomBelow?: number;
  /** What a pull does when that is more than to repeat the load. */
  onRefresh?: () => unknown;
}

/** A list of records, however long. */
export function RecordList<Item>({
  load,
  rows,
  loading,
  failed,
  scene,
  head,
  empty,
  columns = 1,
  roomBelow = 0,
  renderItem,
  keyExtractor,
  onRefresh,
  refreshing,
  contentContainerStyle,
  ...list
}: Props<Item>) {
  const colors = useThemeColors();
  const { bottom } = useSafeAreaInsets();
  const pull = usePull(onRefresh ?? load.refetch);
  const isLoaded = load.data !== undefined;
  const loadMore = () => {
    if (isLoaded && load.hasNextPage && !load.isFetchingNextPage && !load.isFetchNextPageError) {
      void load.fetchNextPage?.();
    }
  };
  return (
    <FlatList
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode={dismissKeyboardByDrag}
      onEndReached={loadMore}
      onEndReachedThreshold={1}
      ListFooterComponent={isLoaded ? <MoreRows load={load} /> : null}
      {...list}
      // Columns are one cell of the list. In lines of its own a record on top would move all others to the next place, and a
      // list builds anew what changes its line: buttons would forget that they are busy.
      data={!isLoaded ? [] : columns > 1 ? rows.slice(0, 1) : rows}
      keyExtractor={columns > 1 ? () => 'columns' : keyExtractor}
      renderItem={
        renderItem && columns > 1
          ? ({ separators }) => (
              <Columns
                count={columns}
                rows={rows}
                keyOf={(item, index) => keyExtractor?.(item, index) ?? String(index)}
                draw={(item, index) => renderItem({ item, index, separators })}
              />
            )
          : renderItem
      }
      ListHeaderComponent={head && <View style={styles.head}>{head}</View>}
      ListEmptyComponent={
        isLoaded ? empty : <NotLoaded load={load} loading={loading} failed={failed} scene={scene} />
      }
      refreshControl={
        <RefreshControl
          colors={[colors.primary]}
          refreshing={refreshing ?? pull.refreshing}
          onRefresh={pull.onRefresh}
        />
      }
      contentContainerStyle={[
        styles.content,
        { paddingBottom: Space[4] + bottom + roomBelow },
        contentContainerStyle,
      ]}
    />
  );
}

interface ColumnsProps<Item> {
  count: number;
  rows: readonly Item[];
  keyOf: (item: Item, index: number) => string;
  draw: (item: Item, index: number) => ReactElement | null;
}

function Columns<Item>({ count, rows, keyOf, draw }: ColumnsProps<Item>) {
  // Rounded down: a hair too much, and the last one of each line wouldn't fit.
  const width = `${Math.floor(10_000 / count) / 100}%` as const;
  return (
    <View style={styles.columns}>
      {useSomeMore(rows).map((item, index) => (
        <View key={keyOf(item, index)} style={[styles.cell, { width }]}>
          {draw(item, index)}
        </View>
      ))}
    </View>
  );
}

const AT_ONCE = 12;
const PAUSE_MS = 50;

/** The rows, but for what is new below: some of that at a time, or a cheap tablet takes no tap until all are drawn. */
function useSomeMore<Item>(rows: readonly Item[]): readonly Item[] {
  const [drawn, setDrawn] = useState(0);
  const shown = rows.slice(0, drawn + AT_ONCE);
  useEffect(() => {
    const timer = setTimeout(setDrawn, PAUSE_MS, shown.length);
    return () => clearTimeout(timer);
  }, [shown.length]);
  return shown;
}

function MoreRows({ load }: { load: PagedLoad<unknown> }) {
  const { t } = useTranslation();
  const { primary } = useThemeColors();
  if (load.isFetchingNextPage) return <ActivityIndicator color={primary} style={styles.more} />;
  if (!load.isFetchNextPageError) return null;
  return (
    <View style={styles.more}>
      <Button label={t.tableRetry} variant="secondary" onPress={() => void load.fetchNextPage?.()} />
    </View>
  );
}

const styles = StyleSheet.create({
  content: { flexGrow: 1, gap: GAP, paddingHorizontal: Layout.screenPaddingH, paddingTop: Space[4] },
  head: { gap: GAP },
  columns: { flexDirection: 'row', flexWrap: 'wrap', rowGap: GAP, marginHorizontal: -GAP / 2 },
  cell: { paddingHorizontal: GAP / 2 },
  more: { alignSelf: 'center', paddingVertical: Space[3] },
});
