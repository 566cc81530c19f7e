import { memo, type ReactNode, useDeferredValue, useLayoutEffect, useMemo, useRef, useState } from 'react';
import {
  Keyboard,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  StyleSheet,
  useWindowDimensions,
  View,
} from 'react-native';
import { disturbLists } from '@/components/listRest';
import { chunkMenuRows, itemId } from '@/domain/menu/accessors';
import type { MenuItem } from '@/domain/menu/types';
import { type DishActions, ItemCard } from '../ItemCard';
import { BILLING_GRID_COL_GAP, BILLING_GRID_OUTER_PAD, type GridLayout } from './gridLayout';

/** The least height that header, categories and tabs take from the window. */
const FRAME_HEIGHT = 150;
/** Rows that are drawn beyond the visible ones: one above them, the others below. */
const SPARE_ROWS = 4;

type Rows = readonly (readonly MenuItem[])[];
const NO_ROWS: Rows = [];

interface Props {
  items: readonly MenuItem[];
  layout: GridLayout;
  actions: DishActions;
  busyIds: ReadonlySet<string>;
  inventoryEnabled: boolean;
  /** When this changes, the menu starts at its top again. */
  contentKey: string;
  head: ReactNode;
  /** Below the last dish; if there are none, in their place. */
  foot: ReactNode;
}

/**
 * The dishes in rows of equal height. Only as many rows are mounted as fit the screen. A row that scrolls out at one
 * end is used again at the other end for other dishes, because mounting new cards makes a long menu stutter on a
 * cheap tablet.
 */
export function MenuGrid({ items, layout, contentKey, head, foot, ...cards }: Props) {
  const { columns, rowHeight } = layout;
  const { height } = useWindowDimensions();
  const scroll = useRef<ScrollView>(null);
  const offset = useRef(0);
  const headHeight = useRef(0);
  const [first, setFirst] = useState(0);
  const [shownKey, setShownKey] = useState(contentKey);
  if (contentKey !== shownKey) {
    setShownKey(contentKey);
    setFirst(0);
  }
  const rows: Rows = useMemo(() => chunkMenuRows(items, columns), [items, columns]);
  // The rows below the visible ones are drawn later, so that the visible ones show sooner.
  const rowsForLater = useDeferredValue(rows, NO_ROWS);

  const inView = Math.ceil((height - FRAME_HEIGHT) / rowHeight);
  const count = Math.min(rows.length, inView + SPARE_ROWS);
  const start = Math.max(0, Math.min(first, rows.length - count));

  // biome-ignore lint/correctness/useExhaustiveDependencies: the effect doesn't read `shownKey`, it runs when that changes.
  useLayoutEffect(() => {
    disturbLists();
    if (offset.current > 0) scroll.current?.scrollTo({ y: 0, animated: false });
  }, [shownKey]);

  const follow = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    offset.current = nativeEvent.contentOffset.y;
    const next = Math.max(0, Math.floor((offset.current - headHeight.current) / rowHeight) - 1);
    if (next === first) return;
    disturbLists();
    // Not in a transition: React would wait until the scrolling stops, and rows would be missing until then.
    setFirst(next);
  };

  return (
    <ScrollView
      ref={scroll}
      onScroll={follow}
      scrollEventThrottle={16}
      // When a banner appears above the dishes, the dish under the finger must stay where it is.
      maintainVisibleContentPosition={{ minIndexForVisible: 1 }}
      overScrollMode="never"
      keyboardShouldPersistTaps="handled"
      // Not `keyboardDismissMode`: a browser takes each change of the list for a drag, and would close the keyboard
      // while somebody types.
      onScrollBeginDrag={Keyboard.dismiss}
    >
      <View
        onLayout={({ nativeEvent }) => {
          headHeight.current = nativeEvent.layout.height;
        }}
      >
        {head}
      </View>
      <View style={{ height: rows.length * rowHeight, marginTop: BILLING_GRID_COL_GAP }}>
        {Array.from({ length: count }, (_, place) => {
          // Each mounted row shows every `count`-th row of dishes, so that scrolling by one row changes only one of
          // them.
          const row = start + ((((place - start) % count) + count) % count);
          const dishes = (row - start < inView ? rows : rowsForLater)[row];
          if (!dishes) return null;
          // biome-ignore lint/suspicious/noArrayIndexKey: a row is meant to change its dishes.
          return <Row key={place} dishes={dishes} top={row * rowHeight} layout={layout} {...cards} />;
        })}
      </View>
      {foot}
    </ScrollView>
  );
}

interface RowProps extends Pick<Props, 'layout' | 'actions' | 'busyIds' | 'inventoryEnabled'> {
  dishes: readonly MenuItem[];
  top: number;
}

const Row = memo(function Row({ dishes, top, layout, actions, busyIds, inventoryEnabled }: RowProps) {
  const { rowHeight, cardWidth, imageHeight, isFlat } = layout;
  return (
    <View style={[styles.row, { height: rowHeight - BILLING_GRID_COL_GAP, top }]}>
      {dishes.map((item, place) => (
        <ItemCard
          // biome-ignore lint/suspicious/noArrayIndexKey: a card is meant to change its dish.
          key={place}
          item={item}
          width={cardWidth}
          imageHeight={imageHeight}
          isFlat={isFlat}
          actions={actions}
          isBusy={busyIds.has(itemId(item))}
          inventoryEnabled={inventoryEnabled}
        />
      ))}
    </View>
  );
});

const styles = StyleSheet.create({
  row: {
    position: 'absolute',
    left: BILLING_GRID_OUTER_PAD,
    flexDirection: 'row',
    gap: BILLING_GRID_COL_GAP,
  },
});
