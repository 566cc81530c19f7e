import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent } from 'react-native';

/** So many come with each further picture. */
const STEP = 4;
const NEXT_PICTURE_MS = 16;

/**
 * How many pieces of a long page are drawn: one in the first picture, so that it comes at once, then what is to be seen, and
 * more whenever the end comes near. All that was drawn stays.
 */
export function useDrawnPieces(total: number) {
  const [drawn, setDrawn] = useState(1);
  const measures = useRef({ offset: 0, view: 0, content: 0 });
  const isWhole = drawn >= total;

  const drawMore = () => {
    const { offset, view, content } = measures.current;
    // Once all are there, one that is added is drawn with the others.
    if (!isWhole && content <= offset + 2 * view) {
      setDrawn(drawn + STEP >= total ? Number.POSITIVE_INFINITY : drawn + STEP);
    }
  };
  const follow = useEffectEvent(drawMore);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each step is followed by the next, until the view is full.
  useEffect(() => {
    const timer = setTimeout(follow, NEXT_PICTURE_MS);
    return () => clearTimeout(timer);
  }, [drawn]);

  const note = (change: Partial<typeof measures.current>) => {
    Object.assign(measures.current, change);
    drawMore();
  };
  return {
    drawn,
    /** For the `ScrollView`. */
    scrolling: {
      scrollEventThrottle: 32,
      onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
        note({ offset: nativeEvent.contentOffset.y }),
      onContentSizeChange: (_width: number, content: number) => note({ content }),
      onLayout: ({ nativeEvent }: LayoutChangeEvent) => note({ view: nativeEvent.layout.height }),
    },
  };
}
