import { schedule } from '@/platform/schedule';

/** Rows that follow each other faster than this fly past. */
const REST_AFTER_MS = 150;

const waiting = new Set<() => void>();
let timer: ReturnType<typeof setTimeout> | undefined;

/** The menu has moved on by a row, or shows other dishes. */
export function disturbMenu(): void {
  clearTimeout(timer);
  timer = setTimeout(() => {
    timer = undefined;
    for (const work of waiting) work();
    waiting.clear();
  }, REST_AFTER_MS);
}

/** Runs `work` once the menu has come to rest. Returns the way to call it off. */
export function whenMenuRests(work: () => void): () => void {
  if (timer === undefined) {
    const idle = schedule.afterInteractions(work);
    return () => idle.cancel();
  }
  waiting.add(work);
  return () => void waiting.delete(work);
}
