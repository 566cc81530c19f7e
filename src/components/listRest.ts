import { schedule } from '@/platform/schedule';

/** When rows follow each other faster than this, somebody is scrolling fast past them. */
const REST_AFTER_MS = 150;

const waiting = new Set<() => void>();
let timer: ReturnType<typeof setTimeout> | undefined;

/** Lists call it when they have scrolled on by a row or show other records. */
export function disturbLists(): void {
  clearTimeout(timer);
  timer = setTimeout(() => {
    timer = undefined;
    for (const work of waiting) work();
    waiting.clear();
  }, REST_AFTER_MS);
}

/** Runs `work` once no list is being scrolled fast. The returned function cancels it. */
export function whenListsRest(work: () => void): () => void {
  if (timer === undefined) {
    const idle = schedule.afterInteractions(work);
    return () => idle.cancel();
  }
  waiting.add(work);
  return () => void waiting.delete(work);
}
