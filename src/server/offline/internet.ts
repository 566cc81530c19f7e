import { create } from 'zustand';
import type { NetworkState } from '@/platform/types';
import { getIsOnlineCached } from './network';
import { useIsOnline } from './useIsOnline';

/*
 * Behind a living Wi-Fi the internet may be down, and the device doesn't notice. Whatever sends something does, and tells it
 * here, so that nobody has to ask.
 */

/** Bad lines lose single requests, and break for a moment. Only what gets lost after that counts. */
const SHORT_GAP_MS = 1_000;
/** A device that was asleep for longer knows nothing any more. */
const KNOWN_FOR_MS = 60_000;

const useGap = create(() => ({ isLong: false }));

/** How often the server was heard. */
let heard = 0;
let lastNewsMs = 0;
/** When the first thing got lost after the server was last heard. */
let gapSinceMs: number | undefined;
let isLineUp = false;
/** Requests are answered all the same: until the live line stands again, its failures say nothing. */
let isOnlyLineDown = false;

/**
 * Whether the server can be reached, as far as this device knows. Only for what tells people. Whatever sends tries all the
 * same. Where somebody has to know for sure, ask `isServerReached`.
 */
export const hasInternet = (): boolean => getIsOnlineCached() && !useGap.getState().isLong;

export function useHasInternet(): boolean {
  const isOnline = useIsOnline();
  const isGapLong = useGap(({ isLong }) => isLong);
  return isOnline && !isGapLong;
}

/** Changes with everything that comes from the server. */
export const heardSoFar = (): number => heard;

function hear(): void {
  heard += 1;
  lastNewsMs = Date.now();
  gapSinceMs = undefined;
  if (useGap.getState().isLong) useGap.setState({ isLong: false });
}

function lose(): void {
  // It notices a lost internet by itself, after a minute at most.
  if (isLineUp) return;
  lastNewsMs = Date.now();
  gapSinceMs ??= lastNewsMs;
  if (Math.abs(lastNewsMs - gapSinceMs) >= SHORT_GAP_MS) useGap.setState({ isLong: true });
}

/** The server has answered a request, be it with a refusal or an error. */
export function noteAnswer(): void {
  isOnlyLineDown = !isLineUp;
  hear();
}

/** `heardBefore` is what `heardSoFar` gave when the request was sent: if others were answered since, only this one is lost. */
export function noteLostRequest(heardBefore: number): void {
  if (heardBefore === heard) lose();
}

/** The live line has connected, has broken or could not connect, or was ended by one of the two sides. */
export function noteLine(state: 'up' | 'broken' | 'ended'): void {
  isLineUp = state === 'up';
  if (isLineUp) {
    isOnlyLineDown = false;
    hear();
  }
  if (state === 'broken' && !isOnlyLineDown) lose();
}

let network = '';

/** What got lost in one network says nothing about the next one. */
export function noteNetwork({ isConnected, type }: NetworkState): void {
  const next = `${isConnected} ${type}`;
  if (next !== network) forget();
  network = next;
}

/** The app is in front again. */
export function noteReturn(): void {
  if (Math.abs(Date.now() - lastNewsMs) > KNOWN_FOR_MS) forget();
}

function forget(): void {
  isOnlyLineDown = false;
  hear();
}
