import { minuteMs } from '../core/time';
import type { World } from '../core/world';
import { announceTicket } from './announce';
import { isGuestTicket, ticketsToPrint } from './tickets';

/** How often a ticket of this age should have been announced again: after 30 s, 90 s and then every 3 minutes. */
export function repeatsDue(ageMs: number): number {
  if (ageMs < 30_000) return 0;
  if (ageMs < 90_000) return 1;
  return 2 + Math.floor((ageMs - 90_000) / (3 * minuteMs));
}

/**
 * Announces guests' tickets again that nobody has printed. When a test moves the clock far on, each is announced only once.
 */
export function repeatUnprinted(world: World): void {
  for (const { _id } of world.restaurants.everything()) {
    for (const job of ticketsToPrint(world, _id).filter(isGuestTicket)) {
      const repeatsSent = repeatsDue(world.now() - Date.parse(job.createdAt));
      if (repeatsSent <= job.repeatsSent) continue;
      world.printJobs.patch(job, { repeatsSent });
      announceTicket(world, job, { isRepeat: true });
    }
  }
}
