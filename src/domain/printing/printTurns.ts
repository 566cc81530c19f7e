import { dialogs } from '@/platform/dialogs';

const LONGEST_WAIT_MS = 30_000;

let running = 0;
const waiting: (() => void)[] = [];

/** Whether a bill or a ticket is being printed: another bill is refused meanwhile. */
export const isPrintJobActive = (): boolean => running > 0;
export const isBillPrintBlocked = isPrintJobActive;

export async function countAsRunning<Result>(print: () => Promise<Result>): Promise<Result> {
  running += 1;
  try {
    return await print();
  } finally {
    running -= 1;
    // At once, or the next ticket of a busy kitchen would always be faster.
    admitWaiting();
  }
}

function admitWaiting(): void {
  while (running === 0 && waiting.length > 0) waiting.shift()?.();
}

/**
 * Starts a bill or a counter print as soon as nothing else prints, one after another in the order of the calls. When the
 * printers don't come to rest within 30 s it isn't started: the user is told and the result is null.
 */
export function printWhenIdle<Result>(start: () => Promise<Result>): Promise<Result | null> {
  return new Promise((resolve, reject) => {
    const begin = () => {
      clearTimeout(timer);
      start().then(resolve, reject);
    };
    const timer = setTimeout(() => {
      waiting.splice(waiting.indexOf(begin), 1);
      void dialogs.alert(
        'Not printed',
        'Another print is still under way. Check the printers, then print this one again.',
      );
      resolve(null);
    }, LONGEST_WAIT_MS);
    waiting.push(begin);
    admitWaiting();
  });
}
