import { createContext, type ReactNode, useContext, useLayoutEffect, useRef, useState } from 'react';
import { Animated, type NativeScrollEvent, type NativeSyntheticEvent } from 'react-native';

/*
 * For buttons that accept, reject, move on, end or pay an order. Whoever aims at one means what he sees; by the time the
 * finger lands another tablet may have changed the order, or a new one may have pushed it away.
 */

const REST_MS = 500;

const NEVER = Number.NEGATIVE_INFINITY;

const PALE = 0.45;

interface List {
  /** Calls back when the record has come or moved. */
  watch(recordId: string, onMove: () => void): () => void;
  jumpedMs(): number;
}

const Around = createContext<List>({ watch: () => () => {}, jumpedMs: () => NEVER });

interface SteadyTaps {
  (act: () => void): () => void;
  /** For an `Animated.View` around the buttons: pale while they rest. No card is drawn anew for it. */
  look: { opacity: Animated.Value };
}

/**
 * Wraps what the buttons of one record do: they take no tap for half a second after their `meaning` or the record's place
 * in a `SteadyList` has changed, and each tap that came too early begins that time anew. Before the first meaning ('' until
 * then) there is nothing to aim at, unless the buttons themselves `comeUnasked`.
 */
export function useSteadyTaps(meaning: string, recordId = '', comeUnasked = false): SteadyTaps {
  const list = useContext(Around);
  const [rest] = useState(createRest);
  const shown = useRef(comeUnasked ? undefined : meaning);
  useLayoutEffect(() => {
    if (shown.current !== '' && shown.current !== meaning) rest.begin();
    shown.current = meaning;
  }, [meaning, rest]);
  useLayoutEffect(() => list.watch(recordId, rest.begin), [list, recordId, rest]);
  const steady = (act: () => void) => () => {
    if (rest.isOver() && performance.now() - list.jumpedMs() >= REST_MS) act();
    else rest.begin();
  };
  return Object.assign(steady, { look: rest.look });
}

function createRest() {
  const opacity = new Animated.Value(1);
  let sinceMs = NEVER;
  let timer: ReturnType<typeof setTimeout> | undefined;
  return {
    look: { opacity },
    isOver: () => performance.now() - sinceMs >= REST_MS,
    begin() {
      sinceMs = performance.now();
      opacity.setValue(PALE);
      clearTimeout(timer);
      timer = setTimeout(() => opacity.setValue(1), REST_MS);
    },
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
  const [buttons] = useState(() => new Set<{ recordId: string; onMove: () => void }>());
  const shown = useRef(columns);
  useLayoutEffect(() => {
    const before = shown.current;
    shown.current = columns;
    // Nobody can have aimed at anything.
    if (before.every((column) => column.length === 0)) return;
    for (const [place, column] of columns.entries()) {
      const moved = new Set(movedRecords(before[place] ?? [], column, isHeld?.() === true));
      for (const { recordId, onMove } of buttons) if (moved.has(recordId)) onMove();
    }
  });
  const list = {
    watch(recordId: string, onMove: () => void) {
      const button = { recordId, onMove };
      buttons.add(button);
      return () => void buttons.delete(button);
    },
    jumpedMs: () => jumpedMs?.() ?? NEVER,
  };
  return <Around value={list}>{children}</Around>;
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
