import { createContext, type ReactNode, useContext, useLayoutEffect, useRef, useState } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';

/*
 * For buttons that accept, reject, move on, end or pay an order. Whoever aims at one means what he sees; by the time the
 * finger lands another tablet may have changed the order, or a new one may have pushed it away.
 */

const REST_MS = 500;

const NEVER = Number.NEGATIVE_INFINITY;

/** When a record of the list around a button came or moved last. */
const Moves = createContext<(recordId: string) => number>(() => NEVER);

/**
 * Wraps what the buttons of one record do: they take no tap for half a second after their `meaning` or the record's place
 * in a `SteadyList` has changed, and each tap that came too early begins that time anew. Before the first meaning ('' until
 * then) there is nothing to aim at.
 */
export function useSteadyTaps(meaning: string, recordId = ''): (act: () => void) => () => void {
  const movedMs = useContext(Moves);
  const shown = useRef(meaning);
  const restsSinceMs = useRef(NEVER);
  useLayoutEffect(() => {
    if (shown.current !== '' && shown.current !== meaning) restsSinceMs.current = performance.now();
    shown.current = meaning;
  }, [meaning]);
  return (act) => () => {
    const nowMs = performance.now();
    if (nowMs - Math.max(movedMs(recordId), restsSinceMs.current) < REST_MS) restsSinceMs.current = nowMs;
    else act();
  };
}

interface ListProps {
  /** The ids of the records as they stand below one another, column by column. */
  columns: readonly (readonly string[])[];
  /** From `useHeldScroll`: what comes on top then moves nothing. */
  isHeld?: () => boolean;
  /** When the list was last scrolled by nobody's finger: all of it moved. */
  jumpedMs?: () => number;
  children: ReactNode;
}

/** Tells the buttons inside which records have moved. */
export function SteadyList({ columns, isHeld, jumpedMs, children }: ListProps) {
  const [moves] = useState(() => new Map<string, number>());
  const shown = useRef(columns);
  useLayoutEffect(() => {
    const before = shown.current;
    shown.current = columns;
    // Nobody can have aimed at anything.
    if (before.every((column) => column.length === 0)) return;
    for (const [place, column] of columns.entries()) {
      for (const id of movedRecords(before[place] ?? [], column, isHeld?.() === true)) {
        moves.set(id, performance.now());
      }
    }
  });
  const movedMs = (id: string) => Math.max(moves.get(id) ?? NEVER, jumpedMs?.() ?? NEVER);
  return <Moves value={movedMs}>{children}</Moves>;
}

/** All from the first one that stands elsewhere than before. */
function movedRecords(before: readonly string[], now: readonly string[], isHeld: boolean): readonly string[] {
  const added = now.length - before.length;
  if (isHeld && added > 0 && before.every((id, place) => id === now[place + added])) return [];
  const first = now.findIndex((id, place) => id !== before[place]);
  return first < 0 ? [] : now.slice(first);
}

/**
 * A list that was scrolled keeps in place what is in view, while at its beginning new records come into sight. A page down no
 * list shows its head any more, below which they come.
 */
export function useHeldScroll() {
  const isHeld = useRef(false);
  return {
    isHeld: () => isHeld.current,
    /** For the list. */
    onScroll({
      nativeEvent: { contentOffset, layoutMeasurement },
    }: NativeSyntheticEvent<NativeScrollEvent>): void {
      isHeld.current = contentOffset.y > layoutMeasurement.height;
    },
  };
}
