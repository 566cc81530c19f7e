import { useLayoutEffect } from 'react';
import type { GestureResponderEvent } from 'react-native';

/*
 * Whoever works with the app all day taps on before he has read what comes. Where his own tap has brought something else
 * under the finger, that place rests: a second tap there belongs to the first. All other places take taps as soon as they
 * stand still. What comes unasked rests everywhere. A tap that comes too early lets everything rest anew: who chooses and
 * confirms without looking gets both or neither.
 */

/** Longer than a quick hand needs from one tap to the next, with the time that the finger is down. */
const REST_MS = 600;

/** Of what comes unasked. */
const READING_MS = 500;

/** A tap that follows another one at the same place within this time belongs to it. */
export const DOUBLE_TAP_MS = 350;

/** What comes nearly stands still by then. */
const MOVING_MS = 120;

/** What comes later than this after a touch has another cause. */
const OWN_MS = 1000;

/** To each side of a touch. */
export const REACH = 40;

interface Place {
  x: number;
  y: number;
}

interface Rest {
  isEverywhere: boolean;
  /** Long enough to be told. */
  isShown: boolean;
  around?: Place;
}

interface Touch extends Place {
  /** When the app heard of it. */
  atMs: number;
  /** When it was, by the clock of touches: a busy app hears of it late. */
  downMs: number;
}

const NEVER = Number.NEGATIVE_INFINITY;

let lastTouch: Touch = { x: 0, y: 0, atMs: NEVER, downMs: NEVER };
let around = lastTouch;
let ignoredDownMs = NEVER;
const endMs = { moving: 0, everywhere: 0, around: 0 };

let rest: Rest = { isEverywhere: false, isShown: false };
let timer: ReturnType<typeof setTimeout> | undefined;
const watchers = new Set<() => void>();

function update(): void {
  clearTimeout(timer);
  const now = performance.now();
  const isShown = endMs.everywhere > now;
  rest = {
    isEverywhere: isShown || endMs.moving > now,
    isShown,
    around: endMs.around > now ? around : undefined,
  };
  const next = Math.min(...Object.values(endMs).filter((end) => end > now));
  if (next < Number.POSITIVE_INFINITY) timer = setTimeout(update, next - now);
  for (const watcher of watchers) watcher();
}

function restEverywhere(ms: number): void {
  endMs.everywhere = performance.now() + ms;
  update();
}

/** A tap has met nothing that takes it. */
export const noteIgnored = (): void => restEverywhere(REST_MS);

/** Something has come that nobody has asked for. */
export const noteUnasked = (): void => restEverywhere(READING_MS);

const isNear = (one: Place, other: Place) =>
  Math.abs(one.x - other.x) <= REACH && Math.abs(one.y - other.y) <= REACH;

/** Hears of each touch before any button does. True for one that comes too early. */
export function isEarly({ nativeEvent }: GestureResponderEvent, isLeaving: boolean): boolean {
  const { pageX: x, pageY: y, timestamp: downMs } = nativeEvent;
  lastTouch = { x, y, atMs: performance.now(), downMs };
  const isSecond =
    isNear(around, lastTouch) && (rest.around !== undefined || downMs - around.downMs < REST_MS);
  const isTooEarly = isLeaving || rest.isEverywhere || isSecond || downMs - ignoredDownMs < REST_MS;
  if (isTooEarly) {
    ignoredDownMs = downMs;
    noteIgnored();
  }
  return isTooEarly;
}

const isOwnDoing = () => performance.now() - lastTouch.atMs < OWN_MS;

/** Something has gone, or come without moving, as the next line of a list does: it may be under the finger now. */
export function noteUncovered(): void {
  if (!isOwnDoing()) return;
  around = lastTouch;
  endMs.around = performance.now() + REST_MS;
  update();
}

/** One window goes and another one is on its way: what lies between them isn't meant. */
export function noteChangeOfWindows(): void {
  endMs.moving = performance.now() + REST_MS;
  update();
}

/** Something else lies on the screen. */
export function noteArrival(): void {
  if (isOwnDoing()) {
    endMs.moving = performance.now() + MOVING_MS;
    noteUncovered();
  } else {
    noteUnasked();
  }
}

/** For what comes up on a screen that stays. */
export function useArrival(isThere: boolean): void {
  useLayoutEffect(() => {
    if (!isThere) return;
    noteArrival();
    return noteUncovered;
  }, [isThere]);
}

export const watchRest = (watcher: () => void) => {
  watchers.add(watcher);
  return () => void watchers.delete(watcher);
};

export const currentRest = (): Rest => rest;

let lastTap: Touch | undefined;

/** Keys and screen readers press without a touch. */
const timeBetween = (one: Touch, next: Touch) =>
  one.downMs === next.downMs ? next.atMs - one.atMs : next.downMs - one.downMs;

/**
 * True for the second tap of a double tap. What the first one does can take its row or page away, and another one's buttons
 * come up under the finger.
 */
export function isSecondTap(): boolean {
  const tap = { ...lastTouch, atMs: performance.now() };
  const isSecond = lastTap !== undefined && timeBetween(lastTap, tap) < DOUBLE_TAP_MS && isNear(tap, lastTap);
  if (!isSecond) lastTap = tap;
  return isSecond;
}

/** For a press that may take its button away, or bring up another one under the finger. */
export const once = (act: () => unknown) => (): void => {
  if (!isSecondTap()) void act();
};
