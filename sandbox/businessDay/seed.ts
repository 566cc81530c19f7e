import { personRef } from '../accounts/people';
import { mainRestaurantId, partId, seedId } from '../core/seeding';
import { addDays, isoTime, localDate, localMoment } from '../core/time';
import type { World } from '../core/world';
import type { Shift } from './types';

/** So many days before today were traded. */
const historyDays = 20;

/** The closed days before today, oldest first, and the one that is open. */
export function seedBusinessDays(world: World): void {
  const now = world.now();
  const today = localDate(now);
  const owner = world.users.get(mainRestaurantId, seedId('users', 1));
  const common = {
    restaurantId: mainRestaurantId,
    openedBy: personRef(owner),
    notes: '',
  };
  const shift = (day: number, place: number, startedAt: string, endedAt: string | null): Shift => ({
    _id: partId('businessDays', day, place),
    label: `Shift ${place}`,
    startedAt,
    endedAt,
  });
  for (let number = 1; number <= historyDays; number += 1) {
    const businessDate = addDays(today, number - historyDays - 1);
    const at = (time: string) => isoTime(localMoment(businessDate, time));
    const [openedAt, closedAt] = [at('09:00'), at('23:30')];
    world.businessDays.insert({
      ...common,
      _id: seedId('businessDays', number),
      businessDate,
      status: 'closed',
      openedAt,
      closedAt,
      // What is sold in between belongs to neither.
      shifts: [shift(number, 1, openedAt, at('16:00')), shift(number, 2, at('17:00'), closedAt)],
    });
  }
  // Before the first sale of today, whatever the hour: the sample restaurant may have sold since midnight.
  const openedAt = isoTime(localMoment(today));
  world.businessDays.insert({
    ...common,
    _id: seedId('businessDays', historyDays + 1),
    businessDate: today,
    status: 'open',
    openedAt,
    closedAt: null,
    shifts: [shift(historyDays + 1, 1, openedAt, null)],
  });
}
