import { schedule } from '@/platform/schedule';

/** Rows that follow each other faster than this fly past. */
const REST_AFTER_MS = 150;

const waiting = new Set<() => void>();
let timer: ReturnType<typeof setTimeout> | undefined;

/** A long list has moved on by a row, or shows other records. */
export function disturbLists(): void {
  clearTimeout(timer);
  timer = setTimeout(() => {
    timer = undefined;
    for (const work of waiting) work();
    waiting.clear();
  }, REST_AFTER_MS);
}

/** Runs `work` once no list flies past any more. Returns the way to call it off. */
export function whenListsRest(work: () => void): () => void {
  if (timer === undefined) {
    const idle = schedule.afterInteractions(work);
    return () => idle.cancel();
  }
  waiting.add(work);
  return () => void waiting.delete(work);
}
