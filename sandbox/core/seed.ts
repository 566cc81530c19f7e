import { seedAccounts } from '../accounts/seed';
import { seedUpdatePackage } from '../announcements/updatePackage';
import { seedBusinessDays } from '../businessDay/seed';
import { seedCustomers } from '../customers/seed';
import { seedHolds } from '../holds/seed';
import { seedInventory } from '../inventory/seed';
import { seedExtraDishes, seedMenu } from '../menu/seed';
import { seedNotifications } from '../notifications/seed';
import { seedOrders } from '../orders/seed';
import { seedPrintJobs } from '../printJobs/seed';
import { seedProcurement } from '../procurement/seed';
import { seedRestaurants } from '../restaurant/seed';
import { seedReviews } from '../reviews/seed';
import { seedStock } from '../stock/seed';
import { seedTables } from '../tables/seed';
import { fixedRandom } from './seeding';
import type { World } from './world';

/** In this order: later ones read what earlier ones laid down. */
const seeds: ((world: World, random: () => number) => void)[] = [
  seedRestaurants,
  seedAccounts,
  seedMenu,
  seedBusinessDays,
  seedHolds,
  seedTables,
  seedOrders,
  seedPrintJobs,
  seedStock,
  seedInventory,
  seedProcurement,
  seedCustomers,
  seedReviews,
  seedNotifications,
  seedUpdatePackage,
];

/** Back to the sample restaurants, at the real time unless another is given. */
export function resetWorld(world: World, { now = Date.now(), extraDishes = 0 } = {}): void {
  world.setClock(now);
  world.clear();
  const random = fixedRandom();
  for (const seed of seeds) seed(world, random);
  seedExtraDishes(world, extraDishes);
}
