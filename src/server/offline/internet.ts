import { create } from 'zustand';
import { getIsOnlineCached } from './network';
import { useIsOnline } from './useIsOnline';

/*
 * Behind a living Wi-Fi the internet may be down, and the device doesn't notice. Whatever sends something does, and tells it
 * here, so that nobody has to ask.
 */

/** Bad lines lose single requests, and break for a moment. Only what gets lost after that counts. */
const SHORT_GAP_MS = 1_000;

const useGap = create(() => ({ isLong: false }));

/** How often the server was heard. */
let heard = 0;
/** When the first thing got lost after the server was last heard. */
let gapSinceMs: number | undefined;

type Witness = 'line' | 'requests';

/**
 * Whose failures count; null: both. While the live line stands, lost requests say nothing, for it notices a lost internet by
 * itself, after a minute at most. While requests are answered without it, its own failures say nothing.
 */
let witness: Witness | null = null;

/**
 * Whether the server can be reached, as far as this device knows. Only for what tells people, or makes them wait. Whatever
 * sends tries all the same. Where somebody has to know for sure, ask `isServerReached`.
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
  gapSinceMs = undefined;
  if (useGap.getState().isLong) useGap.setState({ isLong: false });
}

function lose(by: Witness): void {
  if (witness !== null && witness !== by) return;
  const nowMs = Date.now();
  gapSinceMs ??= nowMs;
  if (Math.abs(nowMs - gapSinceMs) >= SHORT_GAP_MS) useGap.setState({ isLong: true });
}

/** The server has answered a request, be it with a refusal or an error. */
export function noteAnswer(): void {
  witness ??= 'requests';
  hear();
}

/** `heardBefore` is what `heardSoFar` gave when the request was sent: if others were answered since, only this one is lost. */
export function noteLostRequest(heardBefore: number): void {
  if (heardBefore === heard) lose('requests');
}

/** Staff have waited for the server in vain, for seconds. `heardBefore`: as above, when they began to wait. */
export function noteSilence(heardBefore: number): void {
  if (heardBefore === heard) useGap.setState({ isLong: true });
}

/** The live line has connected, has broken or could not connect, or was ended by one of the two sides. */
export function noteLine(state: 'up' | 'broken' | 'ended'): void {
  if (state === 'up') {
    witness = 'line';
    hear();
    return;
  }
  if (witness === 'line') witness = null;
  if (state === 'broken') lose('line');
}
