import { shareById } from '@/utils/shareById';

/**
 * For a value that is worked out anew each time: parts that equal those of last time stay the very same objects, so that
 * only the tiles whose table has changed are drawn.
 */
export function keepSameParts<T>(): (next: T) => T {
  let last: T | undefined;
  return (next) => {
    last = shareById(last, next);
    return last;
  };
}
