import type { InternalAxiosRequestConfig } from 'axios';
import { msSince } from '@/utils/msSince';

/*
 * A phone sends only five requests at once to a server and holds back all others, and lists can take long. So reads take
 * turns: whatever else is sent always finds a free connection.
 */

const MOST_FRESH = 3;
/** With those that are slow, for they may be lost. */
const MOST = 4;
const SLOW_MS = 5_000;
/** What was asked for last goes first, since somebody has just tapped. But nothing waits for ever. */
const LONG_WAIT_MS = 10_000;

interface Waiting {
  sinceMs: number;
  begin(): void;
}

/** In the order in which they were asked for. */
const waiting: Waiting[] = [];
let onTheWire = 0;
let slow = 0;

const isFree = () => onTheWire < MOST && onTheWire - slow < MOST_FRESH;

/** Sends a read when its turn has come. The turn ends with the request, however that ends. */
export function inTurn<Reply>(
  { cancelToken }: InternalAxiosRequestConfig,
  send: () => Promise<Reply>,
): Promise<Reply> {
  if (isFree()) return takeTurn(send);
  return new Promise((resolve, reject) => {
    const read = { sinceMs: Date.now(), begin: () => resolve(takeTurn(send)) };
    waiting.push(read);
    void cancelToken?.promise.then((reason) => {
      const place = waiting.indexOf(read);
      if (place < 0) return;
      waiting.splice(place, 1);
      reject(reason);
    });
  });
}

async function takeTurn<Reply>(send: () => Promise<Reply>): Promise<Reply> {
  let isSlow = false;
  onTheWire += 1;
  const timer = setTimeout(() => {
    isSlow = true;
    slow += 1;
    callNext();
  }, SLOW_MS);
  try {
    return await send();
  } finally {
    clearTimeout(timer);
    onTheWire -= 1;
    if (isSlow) slow -= 1;
    callNext();
  }
}

function callNext(): void {
  if (!isFree()) return;
  const [first] = waiting;
  const next = first && msSince(first.sinceMs) >= LONG_WAIT_MS ? waiting.shift() : waiting.pop();
  next?.begin();
}
