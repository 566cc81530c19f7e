/*
 * Runs random delivery evenings on two seeded purchases, each with a first argument from 30 to 89.
 */
import { seedId } from '@sandbox/core/seeding';
import { DeliveryEvening } from '@/testing/evenings/deliveryEvening';
import { testEvenings } from '@/testing/evenings/testEvenings';

testEvenings(200, 'evenings in which goods arrive', 200, (bench) => {
  const ids = [1, 3].map((number) => seedId('purchases', number));
  // Deep copies, so that changes to one side don't reach the other.
  const orders = structuredClone(bench.world.purchases.everything().filter(({ _id }) => ids.includes(_id)));
  return async (random) => {
    await new DeliveryEvening(bench, random).run(30 + Math.floor(random() * 60), orders);
  };
});
