import { storedList } from '@/platform/storedList';
import { devWarn } from '@/platform/telemetry';
import { type AccountStamp, currentAccountStamp, isSameAccount } from '@/server/session/accountStamp';
import { isRecord, readText } from '@/utils/serverValues';
import type { Board, Change } from './board';

/** A cook's tap that waits for the network. The write itself is in the queue; this is what he saw. */
interface WaitingTap extends Pick<Change, 'status' | 'key'> {
  orderId: string;
  dishes: [key: string, quantity: number][];
  account: AccountStamp | null;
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
  const tap = { orderId, status, key, dishes: [...dishes], account: currentAccountStamp() };
  await update((taps) => [...taps.filter((other) => other.orderId !== orderId), tap].slice(-MOST_TAPS));
}

export const forgetWaitingTaps = (keys: readonly string[]) =>
  update((taps) => taps.filter(({ key }) => !keys.includes(key)));

/** By order. */
export async function readWaitingTaps(): Promise<Board['changes']> {
  const taps = await stored.load().catch((): WaitingTap[] => []);
  const own = taps.filter(({ account }) => isSameAccount(account, currentAccountStamp()));
  return Object.fromEntries(
    own.map(({ orderId, status, key, dishes }) => [
      orderId,
      { status, key, dishes: new Map(dishes), isBehindServer: false },
    ]),
  );
}
