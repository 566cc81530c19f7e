import { createContext, type ReactNode, useContext, useLayoutEffect, useRef, useState } from 'react';
import { Animated, type NativeScrollEvent, type NativeSyntheticEvent } from 'react-native';

/*
 * For buttons that accept, reject, move on, end or pay an order. Between the moment somebody aims at a button and the
 * moment the finger lands, another tablet may have changed the order, or a new order may have pushed it down. Without
 * this, the tap would do something else, or do it to another order.
 */

const REST_MS = 500;

const NEVER = Number.NEGATIVE_INFINITY;

const PALE = 0.45;

interface List {
  /** Calls `onMove` when the record is new in the list or has moved. */
  watch(recordId: string, onMove: () => void): () => void;
  jumpedMs(): number;
}

const Around = createContext<List>({ watch: () => () => {}, jumpedMs: () => NEVER });

interface SteadyTaps {
  (act: () => void): () => void;
  /** For an `Animated.View` around the buttons: it makes them pale while they take no taps. */
  look: { opacity: Animated.Value };
}

/**
 * Wraps what the buttons of one record do. They take no tap for half a second after `meaning` or the record's place
 * in a `SteadyList` has changed; a tap that comes too early starts the half second anew. `meaning` is '' while there
 * are no buttons to aim at; the first one needs no pause, unless the buttons appear without the user's doing
 * (`comeUnasked`).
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
  /** The ids of the records in the order in which they are shown, for each column. */
  columns: readonly (readonly string[])[];
  /** From `useHeldScroll`: whether the list is scrolled down, so that new records on top move nothing on the screen. */
  isHeld?: () => boolean;
  /** When the list last scrolled by itself (`performance.now()`): then every record has moved. */
  jumpedMs?: () => number;
  children: ReactNode;
}

/** Tells the buttons inside it when their record has moved. */
export function SteadyList({ columns, isHeld, jumpedMs, children }: ListProps) {
  const [buttons] = useState(() => new Set<{ recordId: string; onMove: () => void }>());
  const shown = useRef(columns);
  useLayoutEffect(() => {
    const before = shown.current;
    shown.current = columns;
    // The list was empty: no finger was on its way to a button.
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

/** The first record that has another place than before, and all below it. */
function movedRecords(before: readonly string[], now: readonly string[], isHeld: boolean): readonly string[] {
  const added = now.length - before.length;
  if (isHeld && added > 0 && before.every((id, place) => id === now[place + added])) return [];
  const first = now.findIndex((id, place) => id !== before[place]);
  return first < 0 ? [] : now.slice(first);
}

/**
 * Tells a `SteadyList` whether its records stay in place when new ones are added on top. They do once the list is
 * scrolled down by more than a screen: then its head, below which new records appear, is out of sight.
 */
export function useHeldScroll() {
  const isHeld = useRef(false);
  return {
    isHeld: () => isHeld.current,
    /** Give it to the scrolling list. */
    onScroll({
      nativeEvent: { contentOffset, layoutMeasurement },
    }: NativeSyntheticEvent<NativeScrollEvent>): void {
      isHeld.current = contentOffset.y > layoutMeasurement.height;
    },
  };
}
