/*
 * Empties a world and fills it again with the sample data. `resetWorld` sets the clock, clears the
 * world, runs the list of seeds one by one and then adds the extra amounts asked for. The seeds
 * share one generator of fixed fractions, so the number of draws in one decides which fractions
 * the later ones get.
 */
import { seedAccounts } from '../accounts/seed';
import { seedUpdatePackage } from '../announcements/updatePackage';
import { seedBusinessDays } from '../businessDay/seed';
import { seedCrew } from '../crew/seed';
import { seedCustomers, seedEarlierCustomers } from '../customers/seed';
import { seedHolds } from '../holds/seed';
import { seedInventory } from '../inventory/seed';
import { seedExtraDishes, seedMenu } from '../menu/seed';
import { seedNotifications } from '../notifications/seed';
import { seedOpenOrders } from '../orders/openOrders';
import { seedEarlierOrders, seedOrders } from '../orders/seed';
import { seedPrintJobs } from '../printJobs/seed';
import { seedEarlierPurchases, seedProcurement } from '../procurement/seed';
import { seedRestaurants } from '../restaurant/seed';
import { seedReviews } from '../reviews/seed';
import { seedMovements } from '../stock/recentMovements';
import { seedExtraMaterials, seedStock } from '../stock/seed';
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
  seedCrew,
  seedStock,
  seedInventory,
  seedProcurement,
  seedMovements,
  seedCustomers,
  seedReviews,
  seedNotifications,
  seedUpdatePackage,
];

interface ResetOptions {
  now?: number;
  /** So many more of each than the sample has, for paging and measurements. */
  extraDishes?: number;
  openOrders?: number;
  /**
   * Goes to three seeds: earlier orders, earlier customers and earlier purchases.
   */
  pastDays?: number;
  extraMaterials?: number;
}

/** Back to the sample restaurants, at the real time unless another is given. */
export function resetWorld(world: World, options: ResetOptions = {}): void {
  const { now = Date.now(), extraDishes = 0, openOrders = 0, pastDays = 0, extraMaterials = 0 } = options;
  world.setClock(now);
  world.clear();
  // Made anew at each reset, it starts from the same state, so the same draws give the same
  // fractions again.
  const random = fixedRandom();
  for (const seed of seeds) seed(world, random);
  seedExtraMaterials(world, extraMaterials);
  seedExtraDishes(world, extraDishes);
  seedOpenOrders(world, openOrders);
  // Draws only after the whole list of seeds, so `pastDays` doesn't change the fractions that the
  // sample itself gets.
  seedEarlierOrders(world, random, pastDays);
  seedEarlierCustomers(world, pastDays);
  seedEarlierPurchases(world, pastDays);
}
