import { useLayoutEffect } from 'react';
import type { GestureResponderEvent } from 'react-native';
import { create } from 'zustand';

/*
 * People who use the app all day tap on before they have read what appears. So the screen rests, which means that it
 * ignores taps for a moment: at the place of a tap that has brought something new under the finger, since a second tap
 * there belongs to the first, and on the whole screen when something appears that nobody asked for. Everywhere else taps
 * count as soon as the new things stand still. After an ignored tap the whole screen rests until nobody has tapped for a
 * while, and a veil shows it: whoever taps on without looking gets all of an order or nothing.
 */

/** How long taps are ignored after a tap of one's own: longer than a quick hand needs for the next one. */
const REST_MS = 550;

/** An ignored tap makes all others count for nothing, too, until there is a pause of this length. */
const PAUSE_MS = 1000;

/** How long taps are ignored when something appears that nobody asked for. */
const READING_MS = 500;

/** Two taps at the same place within this time are a double tap. */
export const DOUBLE_TAP_MS = 350;

/** After this time, what slides in has almost stopped moving. */
const MOVING_MS = 120;

/** What appears later than this after a touch wasn't caused by it. */
const OWN_MS = 1000;

/** What counts as the same place: so many points to each side of the touch. */
export const REACH = 40;

interface Place {
  x: number;
  y: number;
}

interface Rest {
  isEverywhere: boolean;
  /** A tap was ignored, and the screen shows that others will be. */
  isVeiled: boolean;
  around?: Place;
}

interface Touch extends Place {
  /** When the app heard of it, by its own clock. */
  atMs: number;
  /** When the finger came down. A busy app hears of it later. */
  downMs: number;
}

const NEVER = Number.NEGATIVE_INFINITY;

let lastTouch: Touch = { x: 0, y: 0, atMs: NEVER, downMs: NEVER };
let around = lastTouch;
let ignoredDownMs = NEVER;
const endMs = { moving: 0, reading: 0, ignored: 0, around: 0 };

export const useRest = create<Rest>()(() => ({ isEverywhere: false, isVeiled: false }));
let timer: ReturnType<typeof setTimeout> | undefined;

function update(): void {
  clearTimeout(timer);
  const now = performance.now();
  const next = Math.min(...Object.values(endMs).filter((end) => end > now));
  if (next < Number.POSITIVE_INFINITY) timer = setTimeout(update, next - now);
  const isVeiled = endMs.ignored > now;
  useRest.setState({
    isEverywhere: isVeiled || endMs.reading > now || endMs.moving > now,
    isVeiled,
    around: endMs.around > now ? around : undefined,
  });
}

/** Call it when a tap was ignored. */
export function noteIgnored(): void {
  ignoredDownMs = lastTouch.downMs;
  endMs.ignored = performance.now() + PAUSE_MS;
  update();
}

/** Call it when something appears that nobody has asked for. */
export function noteUnasked(): void {
  endMs.reading = performance.now() + READING_MS;
  update();
}

const isNear = (one: Place, other: Place) =>
  Math.abs(one.x - other.x) <= REACH && Math.abs(one.y - other.y) <= REACH;

/** Is asked about each touch before any button hears of it. True: the touch came too early and must not count. */
export function isEarly({ nativeEvent }: GestureResponderEvent, isLeaving: boolean): boolean {
  const { pageX: x, pageY: y, timestamp: downMs } = nativeEvent;
  lastTouch = { x, y, atMs: performance.now(), downMs };
  const rest = useRest.getState();
  const isSecond =
    isNear(around, lastTouch) && (rest.around !== undefined || downMs - around.downMs < REST_MS);
  const isTooEarly = isLeaving || rest.isEverywhere || isSecond || downMs - ignoredDownMs < PAUSE_MS;
  if (isTooEarly) noteIgnored();
  return isTooEarly;
}

const isOwnDoing = () => performance.now() - lastTouch.atMs < OWN_MS;

/**
 * Call it when something disappears, or appears without moving, as a new line of a list does: something else may lie under
 * the finger now.
 */
export function noteUncovered(): void {
  if (!isOwnDoing()) return;
  around = lastTouch;
  // From the touch on: a slow device must not make the next tap wait longer.
  endMs.around = Math.max(lastTouch.atMs + REST_MS, performance.now() + DOUBLE_TAP_MS);
  update();
}

/** Call it when one window closes and the next is about to open: a tap in between isn't meant for what lies below them. */
export function noteChangeOfWindows(): void {
  endMs.moving = performance.now() + REST_MS;
  update();
}

/** Call it when something new appears on the screen. */
export function noteArrival(): void {
  if (isOwnDoing()) {
    endMs.moving = performance.now() + MOVING_MS;
    noteUncovered();
  } else {
    noteUnasked();
  }
}

/** For something that appears on a screen and disappears again, such as a bar. */
export function useArrival(isThere: boolean): void {
  useLayoutEffect(() => {
    if (!isThere) return;
    noteArrival();
    return noteUncovered;
  }, [isThere]);
}

let lastTap: Touch | undefined;

/** Keys and screen readers press without a touch: then both times are those of the last touch, and the app's clock counts. */
const timeBetween = (one: Touch, next: Touch) =>
  one.downMs === next.downMs ? next.atMs - one.atMs : next.downMs - one.downMs;

/**
 * True for the second tap of a double tap. The first one may have removed its row or page, and then another row's button
 * lies under the finger.
 */
export function isSecondTap(): boolean {
  const tap = { ...lastTouch, atMs: performance.now() };
  const isSecond = lastTap !== undefined && timeBetween(lastTap, tap) < DOUBLE_TAP_MS && isNear(tap, lastTap);
  if (!isSecond) lastTap = tap;
  return isSecond;
}

/** Makes a press ignore the second tap of a double tap, for buttons that disappear or move when they are pressed. */
export const once = (act: () => unknown) => (): void => {
  if (!isSecondTap()) void act();
};
