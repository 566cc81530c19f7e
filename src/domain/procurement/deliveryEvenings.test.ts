import { fixedRandom, seedId } from '@sandbox/core/seeding';
import { openBench } from '@sandbox/testing/bench';
import { DeliveryEvening } from '@/testing/evenings/deliveryEvening';

const COUNT = Number(process.env.EVENINGS ?? 200);
const FIRST = Number(process.env.FIRST_EVENING ?? 1);

test(
  `${COUNT} evenings in which goods arrive`,
  async () => {
    jest.spyOn(console, 'warn').mockImplementation(() => undefined);
    const bench = await openBench();
    const orders = structuredClone(
      bench.world.purchases
        .everything()
        .filter(({ _id }) => [1, 3].some((number) => _id === seedId('purchases', number))),
    );
    let deliveries = 0;
    for (let seed = FIRST; seed < FIRST + COUNT; seed++) {
      const random = fixedRandom(seed);
      try {
        deliveries += await new DeliveryEvening(bench, random).run(30 + Math.floor(random() * 60), orders);
      } catch (error) {
        throw new Error(`Evening ${seed}: ${error instanceof Error ? error.stack : error}`);
      }
    }
    if (process.env.EVENINGS) console.info(`${deliveries} deliveries`);
  },
  60_000 + COUNT * 200,
);
