import { type ComponentProps, memo, type ReactElement, type ReactNode, useEffect } from 'react';
import {
  ActivityIndicator,
  type Animated,
  RefreshControl,
  ScrollView,
  StyleSheet,
  useWindowDimensions,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/i18n';
import { Colors, Layout, Space } from '@/theme';
import { Button } from './Button';
import { dismissKeyboardByDrag } from './browserControls';
import type { PagedLoad } from './Load';
import { type LoadTexts, NotLoaded } from './Loaded';
import { linesOf } from './recordLines';
import { usePartInView } from './usePartInView';
import { usePull } from './usePull';
import { isLowWindow } from './useTabletLayout';

const GAP = Space[3];
/** A window that is low and narrower has a keyboard below it. */
const SIDEWAYS_FROM = 480;

interface Props<Item>
  extends LoadTexts,
    Omit<ComponentProps<typeof ScrollView>, 'children' | 'onLayout' | 'refreshControl'> {
  load: PagedLoad<unknown>;
  /** What is shown of the load: all of it, or what a search found. Unchanged records stay the same objects. */
  rows: readonly Item[];
  keyExtractor: (item: Item, place: number) => string;
  /** A card far from the view is forgotten, unless somebody has touched it: it may be busy, or hold what was typed. */
  renderItem: (row: { item: Item }) => ReactNode;
  /** Scrolls with the list and stays while another search loads or fails: search field, chips, figures. */
  head?: ReactElement;
  /** Stands below the last record. */
  foot?: ReactElement | null;
  /** Shown when the server has answered and there is nothing. */
  empty: ReactElement;
  columns?: number;
  /** Reads to the last record while the list is open: its head tells figures about all of them. */
  readsOn?: boolean;
  /** Whether a row takes the whole width, as headings between records do. */
  isWide?: (item: Item) => boolean;
  /** Whether a row is a heading that stays in view while what is below it scrolls. */
  isHeading?: (item: Item) => boolean;
  /** Search and filters together: another one is shown from its beginning. */
  contentKey?: string;
  /** For the button that floats over the list's end. On a phone's side it stands beside the list. */
  roomBelow?: number;
  /** Follows the list, for a `FloatingButton`. */
  scrollY?: Animated.Value;
  /** What a pull does when that is more than to repeat the load. */
  onRefresh?: () => unknown;
  /** Shows the spinner of a pull for every load. */
  refreshing?: boolean;
}

/** A list of records, however long. It holds the cards near the view, of whatever height. */
export function RecordList<Item>({
  load,
  rows,
  keyExtractor,
  renderItem,
  loading,
  failed,
  scene,
  head,
  foot,
  empty,
  columns = 1,
  readsOn = false,
  isWide,
  isHeading,
  contentKey = '',
  roomBelow = 0,
  scrollY,
  onRefresh,
  refreshing,
  onScroll,
  style,
  contentContainerStyle,
  ...scrollView
}: Props<Item>) {
  const { bottom } = useSafeAreaInsets();
  const pull = usePull(onRefresh ?? load.refetch);
  const isLoaded = load.data !== undefined;
  const lines = linesOf(isLoaded ? rows : [], { columns, idOf: keyExtractor, isWide });
  const { scroll, part, follow, measure, measureCard, touch } = usePartInView(lines, contentKey, isHeading);
  useNextPage(load, isLoaded && (readsOn || part.below === 0));
  useFailedPageAgain(load, readsOn);
  const hasRows = lines.length > 0;
  const window = useWindowDimensions();
  const isBeside = roomBelow > 0 && isLowWindow(window.height) && window.width >= SIDEWAYS_FROM;
  const below = bottom + (isBeside ? 0 : roomBelow);
  /** Nobody scrolls to the words that stand in place of records: nothing may cover them. */
  const endsAbove = !hasRows && below > bottom;
  const drawn = [...(part.heading ? [part.heading] : []), ...part.lines.flat()];
  // The list's head is the first.
  const firstPlace = part.keptAbove.length + 1;
  const headings =
    isHeading && drawn.flatMap(({ item }, place) => (isHeading(item) ? [firstPlace + place] : []));
  /** The server may still have what the search wants. */
  const isLooking = isLoaded && !hasRows && load.hasNextPage && !load.isFetchNextPageError;
  // Rounded down: a hair too much, and the last one of each line wouldn't fit.
  const width = `${Math.floor(10_000 / columns) / 100}%` as const;
  return (
    <ScrollView
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode={dismissKeyboardByDrag}
      {...scrollView}
      ref={scroll}
      style={[style, endsAbove && { marginBottom: below }]}
      stickyHeaderIndices={headings}
      scrollEventThrottle={1}
      onScroll={(event) => {
        follow(event);
        scrollY?.setValue(event.nativeEvent.contentOffset.y);
        onScroll?.(event);
      }}
      onLayout={({ nativeEvent }) => measure('height', nativeEvent.layout.height)}
      // What comes, goes or grows above the view doesn't move what is in it. A browser does the same by itself.
      maintainVisibleContentPosition={{ minIndexForVisible: 0 }}
      refreshControl={
        <RefreshControl
          colors={[Colors.primary]}
          refreshing={refreshing ?? pull.refreshing}
          onRefresh={pull.onRefresh}
        />
      }
      contentContainerStyle={[
        styles.content,
        hasRows && columns > 1 && styles.columns,
        { paddingBottom: Space[1] + (endsAbove ? 0 : below) },
        isBeside && styles.besideButton,
        contentContainerStyle,
      ]}
    >
      <View
        onLayout={({ nativeEvent: { layout } }) => measure('headEnd', layout.y + layout.height)}
        style={[styles.line, styles.head, head && styles.aboveCards, { marginBottom: part.above }]}
      >
        {head}
      </View>
      {[...part.keptAbove, ...drawn, ...part.keptBelow].map((entry) => (
        <Cell
          key={entry.id}
          id={entry.id}
          item={entry.item}
          width={entry.isWide ? '100%' : width}
          isHidden={!drawn.includes(entry)}
          renderItem={renderItem}
          onHeight={measureCard}
          onTouch={touch}
        />
      ))}
      <View style={[styles.line, !hasRows && styles.rest, { marginTop: part.below }]}>
        {!isLoaded || isLooking ? (
          <NotLoaded load={load} loading={loading} failed={failed} scene={scene} />
        ) : (
          <>
            {!hasRows && !load.hasNextPage && empty}
            <MoreRows load={load} />
          </>
        )}
        {isLoaded && hasRows && foot}
      </View>
    </ScrollView>
  );
}

interface CellProps<Item> {
  id: string;
  item: Item;
  width: `${number}%`;
  isHidden: boolean;
  renderItem: (row: { item: Item }) => ReactNode;
  onHeight: (id: string, height: number) => void;
  onTouch: (id: string) => void;
}

/** Only what changed is drawn again while the list is scrolled. */
const Cell = memo(function Cell<Item>(props: CellProps<Item>) {
  const { id, item, width, isHidden, renderItem, onHeight, onTouch } = props;
  return (
    <View
      onLayout={({ nativeEvent }) => onHeight(id, nativeEvent.layout.height)}
      onStartShouldSetResponderCapture={() => {
        onTouch(id);
        // The card takes the press.
        return false;
      }}
      style={[styles.cell, { width }, isHidden && styles.hidden]}
    >
      {renderItem({ item })}
    </View>
  );
}) as <Item>(props: CellProps<Item>) => ReactNode;

/** Goes on where the loaded records end, also when a search finds none of them. */
function useNextPage(load: PagedLoad<unknown>, isAtEnd: boolean): void {
  const { data, hasNextPage, isFetching, isFetchingNextPage, isFetchNextPageError, fetchNextPage } = load;
  // The next page would break off whatever is being read, and what came meanwhile would never be shown.
  const isBusy = isFetching || isFetchingNextPage;
  const isDue = isAtEnd && hasNextPage && !isBusy && !isFetchNextPageError;
  // biome-ignore lint/correctness/useExhaustiveDependencies: after each answer it may be due once more.
  useEffect(() => {
    if (isDue) void fetchNextPage?.();
  }, [isDue, data]);
}

const AGAIN_AFTER_MS = 30_000;

/** Nobody looks for "Retry" at the end of a list while its head still counts. */
function useFailedPageAgain(load: PagedLoad<unknown>, readsOn: boolean): void {
  const { isFetching, isFetchingNextPage, isFetchNextPageError, fetchNextPage } = load;
  const isStuck = readsOn && isFetchNextPageError && !isFetching && !isFetchingNextPage;
  useEffect(() => {
    if (!isStuck) return;
    const next = setTimeout(() => void fetchNextPage?.(), AGAIN_AFTER_MS);
    return () => clearTimeout(next);
  }, [isStuck, fetchNextPage]);
}

function MoreRows({ load }: { load: PagedLoad<unknown> }) {
  const { t } = useTranslation();
  if (load.isFetchingNextPage) return <ActivityIndicator color={Colors.primary} style={styles.more} />;
  if (!load.isFetchNextPageError) return null;
  return (
    <View style={styles.more}>
      <Button label={t.tableRetry} variant="secondary" onPress={() => void load.fetchNextPage?.()} />
    </View>
  );
}

const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingHorizontal: Layout.screenPaddingH - GAP / 2, paddingTop: Space[4] },
  besideButton: { paddingRight: Layout.screenPaddingH - GAP / 2 + 56 + Space[2] },
  columns: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-start', alignContent: 'flex-start' },
  line: { width: '100%', paddingHorizontal: GAP / 2 },
  head: { gap: GAP },
  aboveCards: { paddingBottom: GAP },
  cell: { paddingHorizontal: GAP / 2, paddingBottom: GAP },
  hidden: { display: 'none' },
  rest: { flexGrow: 1 },
  more: { alignSelf: 'center', paddingVertical: Space[3] },
});
