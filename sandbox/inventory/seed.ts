/*
 * Seeds the catalogue, then the main restaurant's default masters, whose ids seedId derives from
 * their numbers.
 */
import { mainRestaurantId, seedId } from '../core/seeding';
import type { World } from '../core/world';
import { seedCatalogue } from './catalogue';
import { addDefaultMasters } from './defaultMasters';

export function seedInventory(world: World): void {
  seedCatalogue(world);
  addDefaultMasters(world, mainRestaurantId, (number) => seedId('masters', number));
}
