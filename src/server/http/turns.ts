import axios, { AxiosError, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios';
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
  address: string;
  sinceMs: number;
  begin(): void;
  answer: Promise<AxiosResponse>;
}

/** The one that was asked for last stands last. */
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

/**
 * Sends a read when its turn has come. The turn ends with the request, however that ends. Lists are read anew after each event:
 * whoever asks for what still waits here gets the same answer.
 */
export function inTurn(
  config: InternalAxiosRequestConfig,
  send: () => Promise<AxiosResponse>,
): Promise<AxiosResponse> {
  if (isFree()) return takeTurn(send);
  // The time in an address keeps caches from answering. It makes no other list of it.
  const address = axios.getUri({ url: config.url, params: { ...config.params, cacheBust: undefined } });
  const read = leave(({ address: other }) => other === address) ?? queue(address, config, send);
  waiting.push(read);
  return read.answer.then(
    (response) => ({ ...response, config }),
    (error: unknown) => Promise.reject(ownError(error, config)),
  );
}

function queue(
  address: string,
  { cancelToken }: InternalAxiosRequestConfig,
  send: () => Promise<AxiosResponse>,
): Waiting {
  let begin = () => {};
  const answer = new Promise<AxiosResponse>((resolve, reject) => {
    begin = () => resolve(takeTurn(send));
    // Only a sign-out cancels reads, and then all of them.
    void cancelToken?.promise.then((reason) => leave((one) => one === read) && reject(reason));
  });
  const read: Waiting = { address, sinceMs: Date.now(), begin, answer };
  return read;
}

function leave(isMeant: (read: Waiting) => boolean): Waiting | undefined {
  const place = waiting.findIndex(isMeant);
  return place < 0 ? undefined : waiting.splice(place, 1)[0];
}

/** Each request ends with an error that names it. */
function ownError(error: unknown, config: InternalAxiosRequestConfig): unknown {
  if (!axios.isAxiosError(error)) return error;
  const { message, code, request, response } = error;
  return new AxiosError(message, code, config, request, response && { ...response, config });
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
    const oldest = waiting.reduce((one, other) => (other.sinceMs < one.sinceMs ? other : one));
    const isOverdue = msSince(oldest.sinceMs) >= LONG_WAIT_MS;
    if (!isFree() && !(isOverdue && reads < MOST_OVERDUE)) return;
    const next = isOverdue ? leave((read) => read === oldest) : waiting.pop();
    next?.begin();
  }
}
