import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  type ScrollView,
  useWindowDimensions,
} from 'react-native';
import { disturbLists } from './listRest';
import { type Line, type Look, partInView, ROOM } from './recordLines';

/** So many more points are drawn at a time. Without the pauses between, a cheap tablet would answer taps late. */
const STEP = 250;
const PAUSE_MS = 16;

const MOST_TOUCHED = 20;

/**
 * Where the list stands after another search or filter: at its top. But if its head is still in view it isn't moved,
 * for somebody may be typing into the search field there.
 */
const startFrom = ({ offset, headEnd }: Pick<Look, 'offset' | 'headEnd'>) => (offset < headEnd ? offset : 0);

/** Decides which lines are drawn: the visible ones at once, those near them a few at a time. */
export function usePartInView<Item>(
  lines: readonly Line<Item>[],
  contentKey: string,
  isHeading?: (item: Item) => boolean,
) {
  const window = useWindowDimensions();
  const scroll = useRef<ScrollView>(null);
  const place = useRef({ offset: 0, headEnd: 0, height: window.height });
  const heights = useRef(new Map<string, number>());
  const touched = useRef(new Set<string>());
  const [look, setLook] = useState<Look>(() => ({
    offset: 0,
    headEnd: 0,
    height: window.height,
    reach: 0,
    lead: 0,
    heights: new Map(),
    touched: new Set(),
  }));
  const [shownKey, setShownKey] = useState(contentKey);
  if (contentKey !== shownKey) {
    setShownKey(contentKey);
    setLook({ ...look, offset: startFrom(look), reach: 0, lead: 0 });
  }
  const part = partInView(lines, look, isHeading);

  const lookAgain = () => {
    const now = { ...place.current, heights: heights.current, touched: touched.current };
    setLook((last) => {
      const moved = now.offset - last.offset;
      // After a leap none of the visible lines is drawn yet. Draw only those first.
      const reach = Math.abs(moved) > last.reach + now.height ? 0 : Math.min(ROOM, last.reach + STEP);
      const lead = Math.abs(moved) > ROOM / 2 ? (Math.sign(moved) * reach) / 2 : 0;
      return { ...now, reach, lead };
    });
  };

  const isFilling = look.reach < ROOM && part.above + part.below > 0;
  // biome-ignore lint/correctness/useExhaustiveDependencies: `lookAgain` is left out: each look starts the next one until all near lines are drawn.
  useEffect(() => {
    if (!isFilling) return;
    const timer = setTimeout(lookAgain, PAUSE_MS);
    return () => clearTimeout(timer);
  }, [isFilling, look]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the effect doesn't read `shownKey`, it runs when that changes.
  useLayoutEffect(() => {
    const { offset } = place.current;
    if (offset === 0) return;
    place.current.offset = startFrom(place.current);
    if (place.current.offset === offset) lookAgain();
    else scroll.current?.scrollTo({ y: 0, animated: false });
  }, [shownKey]);

  // Kept outside of the returned object so that the React Compiler keeps each of them the same function: a new one
  // would draw every card again.
  const measureCard = (id: string, height: number) => {
    if (height === 0) return;
    const isShorter = height < (heights.current.get(id) ?? 0);
    heights.current.set(id, height);
    if (isShorter) lookAgain();
  };
  const touch = (id: string) => {
    touched.current.delete(id);
    touched.current.add(id);
    const [oldest = id] = touched.current;
    if (touched.current.size > MOST_TOUCHED) touched.current.delete(oldest);
  };

  return {
    scroll,
    part,
    /** How much of the visible part lies below the list's head, while the list isn't scrolled. */
    room: look.height - look.headEnd,
    follow({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
      const offset = nativeEvent.contentOffset.y;
      place.current.offset = offset;
      if (offset >= part.dueAbove && offset <= part.dueBelow) return;
      disturbLists();
      lookAgain();
    },
    /** A screen that is hidden reports the size 0. The size from before still holds. */
    measure(what: 'headEnd' | 'height', size: number) {
      if (size === 0 || place.current[what] === size) return;
      place.current[what] = size;
      lookAgain();
    },
    measureCard,
    touch,
  };
}
