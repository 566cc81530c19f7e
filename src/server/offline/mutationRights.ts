import {
  type AccountStamp,
  currentAccountStamp,
  isSameAccount,
  isSameRestaurant,
} from '@/server/session/accountStamp';
import { recordOf } from './mutationOrder';
import type { OfflineMutation } from './mutationTypes';

/* Who may send what waits on the device. */

/** What was sold, cooked and paid must reach the books, whoever is at the till then. */
const OF_THE_RESTAURANT = /^\/(?:orders|online-orders|tables|payments|hold-orders)(?=[/?]|$)/;

export const isOfTheRestaurant = ({ url }: Pick<OfflineMutation, 'url'>): boolean =>
  OF_THE_RESTAURANT.test(url);

/**
 * The server counts a cook's "ready" for the dishes of his station, and anybody else's for all: the bar would never see the
 * drinks of that order.
 */
const isOfAnotherStation = (
  account: AccountStamp | null | undefined,
  present: AccountStamp | null,
): boolean => account?.station !== undefined && account.station !== present?.station;

/**
 * Everybody in the restaurant may deliver its orders, tables and payments, with three exceptions: what the signed-in user has
 * no right to, what the user who made it had no right to, and what a cook of another station has done. Any other change
 * waits for its own user.
 */
export function isDeliverable(entry: OfflineMutation, present: AccountStamp | null): boolean {
  const { account, refusedTo = [] } = entry;
  if (isSameAccount(account, present)) return true;
  const isRefused = refusedTo.some((userId) => userId === present?.userId || userId === account?.userId);
  if (isRefused || isOfAnotherStation(account, present)) return false;
  return isOfTheRestaurant(entry) && isSameRestaurant(account, present);
}

export const isSharedWith = (
  account: OfflineMutation['account'],
  other: AccountStamp | null | undefined,
): boolean => isSameAccount(account, other) || isSameRestaurant(account, other);

/** Without what has to wait for another user, and what that user did to the same record afterwards. */
export function deliverableOf(waiting: readonly OfflineMutation[]): readonly OfflineMutation[] {
  const present = currentAccountStamp();
  const left = new Set<string>();
  return waiting.filter((entry) => {
    const record = recordOf(entry);
    const place = `${entry.account?.userId} ${record}`;
    if (isDeliverable(entry, present) && !left.has(place)) return true;
    if (record) left.add(place);
    return false;
  });
}
