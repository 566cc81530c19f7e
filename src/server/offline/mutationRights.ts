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
 * Everybody in the restaurant may deliver its orders, tables and payments, with two exceptions: what the signed-in user has
 * no right to, and what the user who made it had no right to. Any other change waits for its own user.
 */
export function isDeliverable(entry: OfflineMutation, present: AccountStamp | null): boolean {
  const { account, refusedTo = [] } = entry;
  if (isSameAccount(account, present)) return true;
  const isRefused = refusedTo.some((userId) => userId === present?.userId || userId === account?.userId);
  return !isRefused && isOfTheRestaurant(entry) && isSameRestaurant(account, present);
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
