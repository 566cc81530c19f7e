/** A tap that follows another one within this time belongs to it. */
export const DOUBLE_TAP_MS = 350;

let lastTapMs = 0;

/**
 * True for the second tap of a double tap. What the first one does can take its row or page away, and another one's buttons
 * come up under the finger.
 */
export function isSecondTap(): boolean {
  const now = Date.now();
  const isSecond = Math.abs(now - lastTapMs) < DOUBLE_TAP_MS;
  if (!isSecond) lastTapMs = now;
  return isSecond;
}

/** For a press that may take its button away, or bring up another one under the finger. */
export const once = (act: () => unknown) => (): void => {
  if (!isSecondTap()) void act();
};
