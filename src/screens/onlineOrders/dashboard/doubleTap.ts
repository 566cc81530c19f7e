const DOUBLE_TAP_MS = 350;

let lastTapMs = 0;

/**
 * True for the second tap of a double tap. What the first one does can take its card away, and another order's buttons
 * come up under the finger.
 */
export function isSecondTap(): boolean {
  const now = Date.now();
  const isSecond = Math.abs(now - lastTapMs) < DOUBLE_TAP_MS;
  if (!isSecond) lastTapMs = now;
  return isSecond;
}
