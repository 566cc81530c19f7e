import { fixedRandom } from '@sandbox/core/seeding';
import { openBench } from '@sandbox/testing/bench';
import { openOrders, StockDay } from '@/testing/evenings/stockDay';

const COUNT = Number(process.env.DAYS ?? 20);
const FIRST = Number(process.env.FIRST_DAY ?? 1);

test(
  `${COUNT} days of goods, waste and sales without a network: the stock is what is in the storeroom`,
  async () => {
    const bench = await openBench();
    const orders = openOrders(bench);
    for (let seed = FIRST; seed < FIRST + COUNT; seed++) {
      const random = fixedRandom(seed);
      await new StockDay(bench, random, orders).run(4 + Math.floor(random() * 10)).catch((error) => {
        throw new Error(`Day ${seed}: ${error instanceof Error ? error.stack : error}`);
      });
    }
  },
  60_000 + COUNT * 500,
);
