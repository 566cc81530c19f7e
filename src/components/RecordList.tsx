import { Fragment, type ReactElement } from 'react';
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
      // The number of columns can't be changed in a list that is there.
      key={columns}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode={dismissKeyboardByDrag}
      onEndReached={loadMore}
      onEndReachedThreshold={1}
      ListFooterComponent={isLoaded ? <MoreRows load={load} /> : null}
      {...list}
      data={isLoaded ? rows : []}
      numColumns={columns}
      columnWrapperStyle={columns > 1 && styles.line}
      renderItem={
        renderItem && columns > 1
          ? (info) => (
              <Fragment>
                <View style={styles.cell}>{renderItem(info)}</View>
                {info.index === rows.length - 1 && <Blank cells={columns - 1 - (info.index % columns)} />}
              </Fragment>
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

/** Keeps the last record of an unfinished line as wide as the others. */
const Blank = ({ cells }: { cells: number }) =>
  cells > 0 && <View style={{ flex: cells, marginLeft: (cells - 1) * GAP }} />;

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
  line: { gap: GAP },
  cell: { flex: 1 },
  more: { alignSelf: 'center', paddingVertical: Space[3] },
});
