import type { InternalAxiosRequestConfig } from 'axios';
import { msSince } from '@/utils/msSince';

/*
 * A phone sends only five requests at once to a server and holds back all others, and lists can take long. So reads take
 * turns, while whatever else is sent goes at once and mostly finds a free connection.
 */

/** A read waits while so many requests of any kind are on the wire, but not for those that are slow: they may be lost. */
const MOST = 3;
const SLOW_MS = 5_000;
/** With the slow ones. */
const MOST_READS = 4;
/** What was asked for last goes first, since somebody has just tapped. But nothing waits for ever. */
const LONG_WAIT_MS = 10_000;
/** So many of those that have waited long go even where writes never pause, as on a cook's device that prints. */
const MOST_OVERDUE = 2;
/** While answers come so soon, reads hold nothing up. None has to wait then, or the app would start later. */
const QUICK_MS = 500;

interface Waiting {
  sinceMs: number;
  begin(): void;
}

/** In the order in which they were asked for. */
const waiting: Waiting[] = [];
/** When they were sent. */
const onTheWire = new Set<{ atMs: number; isSlow: boolean }>();
let reads = 0;
let wasLastQuick = false;

function isFree(): boolean {
  const sent = [...onTheWire];
  if (wasLastQuick && sent.every(({ atMs }) => msSince(atMs) < QUICK_MS)) return true;
  return reads < MOST_READS && sent.filter(({ isSlow }) => !isSlow).length < MOST;
}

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
  reads += 1;
  try {
    return await atOnce(send);
  } finally {
    reads -= 1;
    callNext();
  }
}

/** Sends what waits for no turn. */
export async function atOnce<Reply>(send: () => Promise<Reply>): Promise<Reply> {
  const request = { atMs: Date.now(), isSlow: false };
  onTheWire.add(request);
  const timer = setTimeout(() => {
    request.isSlow = true;
    callNext();
  }, SLOW_MS);
  try {
    const reply = await send();
    wasLastQuick = msSince(request.atMs) < QUICK_MS;
    return reply;
  } finally {
    clearTimeout(timer);
    onTheWire.delete(request);
    callNext();
  }
}

function callNext(): void {
  while (waiting.length > 0) {
    const isOverdue = msSince(waiting[0]!.sinceMs) >= LONG_WAIT_MS;
    if (!isFree() && !(isOverdue && reads < MOST_OVERDUE)) return;
    const next = isOverdue ? waiting.shift() : waiting.pop();
    next?.begin();
  }
}
