import {
  type ComponentProps,
  memo,
  type ReactElement,
  type ReactNode,
  type RefObject,
  useEffect,
  useState,
} from 'react';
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
import { ListRoom } from './listRoom';
import { linesOf } from './recordLines';
import { useKeyboardShown } from './useKeyboardShown';
import { usePartInView } from './usePartInView';
import { usePull } from './usePull';
import { isLowWindow } from './useTabletLayout';

const GAP = Space[3];
/**
 * On a phone on its side the floating button stands beside the list. A low window that is narrower than this is an
 * upright phone with its keyboard open: there the button stays over the list.
 */
const SIDEWAYS_FROM = 480;

interface Props<Item>
  extends LoadTexts,
    Omit<ComponentProps<typeof ScrollView>, 'children' | 'onLayout' | 'refreshControl'> {
  load: PagedLoad<unknown>;
  /** The records to show. Keep unchanged ones the same objects: a new object means that its card is drawn again. */
  rows: readonly Item[];
  keyExtractor: (item: Item, place: number) => string;
  /**
   * A card that is scrolled far away is unmounted and loses its state. Cards that somebody has touched are kept, for
   * they may be saving something or hold typed text.
   */
  renderItem: (row: { item: Item }) => ReactNode;
  /** Search field, chips, figures. They scroll with the list, and stay while a search loads or fails. */
  head?: ReactElement;
  /** Stands below the last record. */
  foot?: ReactElement | null;
  /** Shown when the server has answered that there are no records. */
  empty: ReactElement;
  columns?: number;
  /** Loads all pages while the list is open. Needed where the head shows totals of all records. */
  readsOn?: boolean;
  /** Whether a row takes the whole width, as headings between records do. */
  isWide?: (item: Item) => boolean;
  /** Whether a row is a heading that stays in view while what is below it scrolls. */
  isHeading?: (item: Item) => boolean;
  /** A text made of the search and all filters. When it changes, the list shows the new result from its beginning. */
  contentKey?: string;
  /** Room for the button that floats over the end of the list. On a phone on its side the room is at the right. */
  roomBelow?: number;
  /** Gets the scroll position, for a `FloatingButton`. */
  scrollY?: Animated.Value;
  /** For a pull that has to do more than repeat the load. */
  onRefresh?: () => unknown;
}

/** A list of records of any length. Only the cards near the visible part are mounted; they may differ in height. */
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
  onScroll,
  style,
  contentContainerStyle,
  ...scrollView
}: Props<Item>) {
  const { bottom } = useSafeAreaInsets();
  const pull = usePull(onRefresh ?? load.refetch);
  const isLoaded = load.data !== undefined;
  const lines = linesOf(isLoaded ? rows : [], { columns, idOf: keyExtractor, isWide });
  const { scroll, part, room, follow, measure, measureCard, touch } = usePartInView(
    lines,
    contentKey,
    isHeading,
  );
  useNextPage(load, isLoaded && (readsOn || part.below === 0));
  useFailedPageAgain(load, readsOn);
  const hasRows = lines.length > 0;
  const window = useWindowDimensions();
  // Before the head is measured, it seems to leave the whole window free.
  useWordsInView(scroll, isLoaded && !hasRows, room > 0 && room < window.height, contentKey);
  const isBeside = roomBelow > 0 && isLowWindow(window.height) && window.width >= SIDEWAYS_FROM;
  const below = bottom + (isBeside ? 0 : roomBelow);
  /** The words of an empty list would stay covered by the floating button: end above it. */
  const endsAbove = !hasRows && below > bottom;
  const drawn = [...(part.heading ? [part.heading] : []), ...part.lines.flat()];
  // The ScrollView counts its children: the list's head is number 0.
  const firstPlace = part.keptAbove.length + 1;
  const headings =
    isHeading && drawn.flatMap(({ item }, place) => (isHeading(item) ? [firstPlace + place] : []));
  /** No loaded record fits the search, but pages that aren't loaded yet may hold some. */
  const isLooking = isLoaded && !hasRows && load.hasNextPage && !load.isFetchNextPageError;
  // Rounded down: if the widths add up to a hair over 100 %, the last card moves to the next line.
  const width = `${Math.floor(10_000 / columns) / 100}%` as const;
  return (
    <>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode={dismissKeyboardByDrag}
        {...scrollView}
        ref={scroll}
        style={style}
        stickyHeaderIndices={headings}
        scrollEventThrottle={1}
        onScroll={(event) => {
          follow(event);
          // An empty list scrolls to its words by itself: the button stays as it is.
          scrollY?.setValue(endsAbove ? 0 : event.nativeEvent.contentOffset.y);
          onScroll?.(event);
        }}
        onLayout={({ nativeEvent }) => measure('height', nativeEvent.layout.height)}
        // Keeps the visible cards in place when something above them comes, goes or grows, as browsers do anyway.
        maintainVisibleContentPosition={{ minIndexForVisible: 0 }}
        refreshControl={<RefreshControl colors={[Colors.primary]} {...pull} />}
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
          <ListRoom value={room}>
            {!isLoaded || isLooking ? (
              <NotLoaded load={load} loading={loading} failed={failed} scene={scene} />
            ) : (
              <>
                {!hasRows && !load.hasNextPage && empty}
                <MoreRows load={load} />
              </>
            )}
          </ListRoom>
          {isLoaded && hasRows && foot}
        </View>
      </ScrollView>
      {/* Browsers would count a margin of the list twice. */}
      {endsAbove && <View style={{ height: below }} />}
    </>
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

/** Memoised: while the list scrolls, only cards that changed are drawn again. */
const Cell = memo(function Cell<Item>(props: CellProps<Item>) {
  const { id, item, width, isHidden, renderItem, onHeight, onTouch } = props;
  return (
    <View
      onLayout={({ nativeEvent }) => onHeight(id, nativeEvent.layout.height)}
      onStartShouldSetResponderCapture={() => {
        onTouch(id);
        // This only notes the touch: the press still belongs to the card.
        return false;
      }}
      style={[styles.cell, { width }, isHidden && styles.hidden]}
    >
      {renderItem({ item })}
    </View>
  );
}) as <Item>(props: CellProps<Item>) => ReactNode;

/** Loads the next page at the end of the loaded records, also when a search finds none among them. */
function useNextPage(load: PagedLoad<unknown>, isAtEnd: boolean): void {
  const { data, hasNextPage, isFetching, isFetchingNextPage, isFetchNextPageError, fetchNextPage } = load;
  // Asking for the next page cancels a refresh that is running, and its changes would never show.
  const isBusy = isFetching || isFetchingNextPage;
  const isDue = isAtEnd && hasNextPage && !isBusy && !isFetchNextPageError;
  // biome-ignore lint/correctness/useExhaustiveDependencies: `data` is there so that each answer checks again whether a further page is due.
  useEffect(() => {
    if (isDue) void fetchNextPage?.();
  }, [isDue, data]);
}

/**
 * Below a high head the words of an empty list may be cut off, or out of sight. A page that opens with a head higher than the
 * screen shows its top all the same.
 */
function useWordsInView(
  scroll: RefObject<ScrollView | null>,
  isEmpty: boolean,
  hasRoom: boolean,
  contentKey: string,
): void {
  const isTyping = useKeyboardShown();
  const [startKey] = useState(contentKey);
  // While somebody types, his field has to stay in view.
  const isDue = isEmpty && !isTyping && (hasRoom || contentKey !== startKey);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each search or filter that finds nothing shows them again.
  useEffect(() => {
    if (isDue) scroll.current?.scrollToEnd({ animated: false });
  }, [isDue, contentKey]);
}

const AGAIN_AFTER_MS = 30_000;

/** With `readsOn` the head's totals need every page, but nobody scrolls down to press "Retry": so try again here. */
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
