import { storedList } from '@/platform/storedList';
import { devWarn } from '@/platform/telemetry';
import { type AccountStamp, currentAccountStamp, isSameAccount } from '@/server/session/accountStamp';
import { isRecord, readText } from '@/utils/serverValues';
import type { Board, Change } from './board';

/** A cook's tap that the server doesn't have yet, with what he saw. */
interface WaitingTap extends Pick<Change, 'status' | 'key'> {
  orderId: string;
  dishes: [key: string, quantity: number][];
  account: AccountStamp | null;
  /** Its write isn't in the queue yet. Found so after a start, it has to be sent again. */
  isOnItsWay: boolean;
}

const isTap = (entry: unknown): entry is WaitingTap =>
  isRecord(entry) && readText(entry.key) !== '' && Array.isArray(entry.dishes);

const stored = storedList<WaitingTap>({
  key: 'tavolex-kitchen-waiting-taps-v1',
  isEntry: isTap,
});

const update = (change: Parameters<typeof stored.update>[0]) =>
  stored.update(change).catch((error) => devWarn('The taps that wait could not be stored', error));

const MOST_TAPS = 200;

/** Without it an order that was cooked would be back on the board after a restart. */
export async function keepWaitingTap(orderId: string, { status, key, dishes }: Change): Promise<void> {
  const account = currentAccountStamp();
  const tap = { orderId, status, key, dishes: [...dishes], account, isOnItsWay: true };
  await update((taps) => [...taps.filter((other) => other.orderId !== orderId), tap].slice(-MOST_TAPS));
}

export const noteQueuedTap = (queued: string) =>
  update((taps) => taps.map((tap) => (tap.key === queued ? { ...tap, isOnItsWay: false } : tap)));

export const forgetWaitingTaps = (keys: readonly string[]) =>
  update((taps) => taps.filter(({ key }) => !keys.includes(key)));

export async function readWaitingTaps(): Promise<WaitingTap[]> {
  const taps = await stored.load().catch((): WaitingTap[] => []);
  return taps.filter(({ account }) => isSameAccount(account, currentAccountStamp()));
}

/** By order. */
export const changesOf = (taps: readonly WaitingTap[]): Board['changes'] =>
  Object.fromEntries(
    taps.map(({ orderId, status, key, dishes }) => [
      orderId,
      { status, key, dishes: new Map(dishes), isBehindServer: false },
    ]),
  );
