/*
 * Stores sample notifications for the main restaurant, dated back from the world's clock. They go
 * straight into the store and not through `notify`, so seeding sends no live events.
 */
import { mainRestaurantId, seedId } from '../core/seeding';
import { dayMs, hourMs, isoTime, minuteMs } from '../core/time';
import type { World } from '../core/world';
import type { Notification } from './types';

interface Sample extends Pick<Notification, 'type' | 'title' | 'message'> {
  /**
   * Age at the time of seeding, in milliseconds.
   */
  agoMs: number;
  /**
   * Read by the owner; nobody else gets a mark.
   */
  isRead?: boolean;
  /**
   * Leaves `userId` null and names a sender; without it the owner is the only one addressed.
   */
  isBroadcast?: boolean;
}

/**
 * The position gives the id, so an entry put in between changes the ids of those after it.
 */
const samples: Sample[] = [
  { type: 'warning', title: 'Low stock', message: 'Tomato is below its minimum.', agoMs: 10 * minuteMs },
  {
    type: 'announcement',
    title: 'Staff meeting',
    message: 'Monday at 10:00 in the Garden.',
    agoMs: 3 * hourMs,
    isBroadcast: true,
  },
  {
    type: 'error',
    title: 'Printer offline',
    message: 'Bar 58 did not answer.',
    agoMs: dayMs,
    isRead: true,
  },
  {
    type: 'success',
    title: 'Stock received',
    message: 'Greenbasket Growers delivered 10 kg of Onion.',
    agoMs: 2 * dayMs,
    isRead: true,
  },
  {
    type: 'info',
    title: 'Welcome',
    message: 'Your restaurant is ready to take orders.',
    agoMs: 3 * dayMs,
    isRead: true,
  },
];

/** All for the owner, one of them for everybody. */
export function seedNotifications(world: World): void {
  const owner = seedId('users', 1);
  // The three helper members are taken out here, so that `texts` holds only what belongs in the
  // record.
  samples.forEach(({ agoMs, isRead, isBroadcast, ...texts }, index) => {
    const at = isoTime(world.now() - agoMs);
    world.notifications.insert({
      ...texts,
      _id: seedId('notifications', index + 1),
      restaurantId: mainRestaurantId,
      createdAt: at,
      updatedAt: at,
      link: null,
      userId: isBroadcast ? null : owner,
      readBy: isRead ? [owner] : [],
      sender: isBroadcast ? { name: 'Meera Salunke' } : null,
    });
  });
}
