/*
 * Plays a day for one device that is offline during every step, and then compares the server's
 * stock with a count kept by hand. The constructor gives both counts the same start, happen()
 * draws what comes in or goes out, and run() reconnects the device and waits before it compares.
 * Each event goes through move() before the app hears of it, so the expected count depends on
 * nothing the app does. The storeroom must therefore be prepared before run() is called, and an
 * instance is good for one run, as orders are used up.
 */
import { mainRestaurantId, seedId } from '@sandbox/core/seeding';
import type { Purchase } from '@sandbox/procurement/types';
import type { Bench } from '@sandbox/testing/bench';
import { Device } from '../devices/device';
import type { Load } from '../devices/freshModules';
import { deliveryOf, emptyStoreroom } from '../devices/storeroom';
import { RandomRun } from './randomRun';

/**
 * All exports end up in one object, so where two modules export the same name, the later one in
 * this list wins.
 */
const open = (load: Load) => ({
  ...load<typeof import('@/domain/inventory/changes')>('@/domain/inventory/changes'),
  ...load<typeof import('@/domain/procurement/deliveries')>('@/domain/procurement/deliveries'),
  ...load<typeof import('@/domain/checkout/offlineStore')>('@/domain/checkout/offlineStore'),
  ...load<typeof import('@/domain/sync/connectivityRecovery')>('@/domain/sync/connectivityRecovery'),
  ...load<typeof import('@/server/offline/offlineMutationQueue')>('@/server/offline/offlineMutationQueue'),
});

/** The one device of a small restaurant. */
export class OnlyDevice extends Device<ReturnType<typeof open>> {
  protected readonly open = open;

  protected override install(): void {
    this.app.sendDeliveriesOfWhoeverComes();
    this.app.setGoesFirst(this.app.sendDeliveriesFirst);
  }
}

/** What one portion takes. */
const PORTION = 0.25;

/**
 * A day without a network on which goods come, are thrown away and are cooked. Nobody takes more than lies in the
 * storeroom, but the server doesn't know yet what has come.
 */
export class StockDay extends RandomRun {
  protected readonly badness = 0;
  private readonly device = new OnlyDevice('A', this.around);
  private readonly orders: Purchase[];
  private readonly materialId: string;
  /**
   * What the server's stock must be at the end. It starts at the same 2 that the constructor
   * writes into the books; if one is changed, so must the other be.
   */
  private inStoreroom = 2;

  constructor(bench: Bench, random: () => number, orders: readonly Purchase[]) {
    super(bench, random);
    const { world } = bench;
    this.orders = emptyStoreroom(bench, orders);
    // The material of the first line of the first order is the one that is counted, so there must
    // be at least one order with one line.
    this.materialId = this.orders[0]!.items[0]!.ingredient._id;
    world.orders.replaceAll([]);
    world.materials.patch(world.materials.get(mainRestaurantId, this.materialId), { currentStock: 2 });
    const [dish] = world.dishes.all(mainRestaurantId);
    const mapping = { restaurantId: mainRestaurantId, menuItemId: dish!._id, rawMaterialId: this.materialId };
    // With a single mapping left, a sale can touch the stock in one way only: 4 portions take 4 ×
    // 0.25 = 1.
    world.mappings.replaceAll([]);
    world.mappings.insert({ ...mapping, quantity: PORTION });
  }

  async run(steps: number): Promise<void> {
    const { device, around } = this;
    await device.startWork();
    device.setOnline(false);
    for (let step = 0; step < steps; step++) {
      await this.happen();
      await around.calm();
      await around.advance(this.pick([1_000, 60_000, 3_600_000]));
    }
    device.setOnline(true);
    // When the network is back, either the recovery sends everything, or each store sends its part when its own timer
    // rings.
    if (this.random() < 0.5) void device.app.runOnlineRecovery();
    else device.app.syncSalesSoon();
    const isRecovered = async () => {
      await around.calm();
      await around.advance(200);
      await around.calm();
    };
    // Ten rounds of 200 ms give timers that a reply has started the chance to ring, and their
    // requests to end, before the books are read.
    for (let round = 0; round < 10; round++) await isRecovered();
    device.end();
    const { currentStock } = this.bench.world.materials.get(mainRestaurantId, this.materialId);
    // Stock is a sum of fractions, so a tiny rounding difference is no fault.
    if (Math.abs(currentStock - this.inStoreroom) > 1e-6)
      this.fail(`${this.inStoreroom} are in the storeroom, ${currentStock} in the books`);
  }

  /**
   * Goods come in 30 % of the cases, waste and cooking have 35 % each. An event that isn't
   * possible is skipped without a log line or a change of the count.
   */
  private async happen(): Promise<void> {
    const { app } = this.device;
    const chance = this.random();
    if (chance < 0.3) {
      // Each order is delivered once at most. When none is left, this kind of event does nothing.
      const order = this.orders.pop();
      if (!order) return;
      const quantity = this.pick([5, 10]);
      this.move(quantity, 'come');
      void app.saveDelivery(deliveryOf(order, quantity, null), order._id).catch(() => undefined);
    } else if (chance < 0.65) {
      const quantity = this.pick([1, 3, 5]);
      // Keeps the count from going below zero: with 2 in the storeroom, 1 may be thrown away, but
      // 3 may not.
      if (quantity > this.inStoreroom) return;
      this.move(-quantity, 'are thrown away');
      const body = { quantity, type: 'reduce', reason: 'Expired' } as const;
      // move() has just added a log line, so the length differs for each waste and no two share a
      // key.
      void app.adjustStock(this.materialId, body, `waste ${this.log.length}`).catch(() => undefined);
    } else {
      const portions = this.pick([1, 4, 12]);
      // With 2 in the storeroom, 4 portions need 1 and are cooked, while 12 need 3 and are not.
      if (portions * PORTION > this.inStoreroom) return;
      this.move(-portions * PORTION, 'are cooked');
      const [dish] = this.bench.world.dishes.all(mainRestaurantId);
      const line = {
        menuItem: dish!._id,
        name: dish!.name,
        price: dish!.price,
        quantity: portions,
        notes: '',
      };
      await app.useOfflineStore.getState().addOrder({
        orderType: 'counter',
        items: [line],
        paymentMethod: 'cash',
        paymentStatus: 'paid',
        skipStockDeduction: false,
      });
    }
  }

  /**
   * Takes a positive quantity for what comes and a negative one for what goes. The log shows it
   * without the sign.
   */
  private move(quantity: number, how: string): void {
    this.inStoreroom += quantity;
    this.log.push(`${Math.abs(quantity)} ${how}`);
  }
}

/** Two orders of the same goods, of which nothing has come yet. */
export function openOrders({ world }: Bench): Purchase[] {
  const order = world.purchases.everything().find(({ _id }) => _id === seedId('purchases', 1))!;
  // The copies share no nested lines and have the ids of 901, 902 and 903, so each can be
  // delivered on its own.
  return [1, 2, 3].map((number) => ({ ...structuredClone(order), _id: seedId('purchases', 900 + number) }));
}
