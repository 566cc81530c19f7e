import { workQueues } from '@/utils/workQueues';

/*
 * The papers of one printer come out one after another, in the order of the calls, those of different printers side by
 * side: a busy kitchen holds up no bill.
 */

const LONGEST_STANDSTILL_MS = 30_000;

const queues = workQueues();
/** By printer: what to call whenever a paper has left it, for those who wait there. */
const waiting = new Map<string, Set<() => void>>();
let running = 0;

export const isPrintJobActive = (): boolean => running > 0;

export function inPrintersTurn<Result>(address: string, print: () => Promise<Result>): Promise<Result> {
  return queues(address, async () => {
    running += 1;
    try {
      return await print();
    } finally {
      running -= 1;
      for (const hearOfMove of waiting.get(address) ?? []) hearOfMove();
    }
  });
}

/**
 * The same for somebody who waits for the paper. Null when nothing has left the printer for 30 s: then this paper isn't
 * printed.
 */
export function inTurnUnlessStuck<Result>(
  address: string,
  print: () => Promise<Result>,
): Promise<Result | null> {
  return new Promise((resolve, reject) => {
    let isGivenUp = false;
    let timer: ReturnType<typeof setTimeout>;
    const waitAnew = () => {
      clearTimeout(timer);
      timer = setTimeout(() => {
        isGivenUp = true;
        stopWaiting();
        resolve(null);
      }, LONGEST_STANDSTILL_MS);
    };
    const others = waiting.get(address) ?? new Set();
    waiting.set(address, others.add(waitAnew));
    const stopWaiting = () => {
      clearTimeout(timer);
      others.delete(waitAnew);
    };
    waitAnew();
    inPrintersTurn<Result | null>(address, async () => {
      stopWaiting();
      return isGivenUp ? null : print();
    }).then(resolve, reject);
  });
}
