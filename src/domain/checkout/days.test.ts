import { fixedRandom } from '@sandbox/core/seeding';
import { openBench } from '@sandbox/testing/bench';
import { CounterDay } from '@/testing/evenings/counterDay';

const COUNT = Number(process.env.DAYS ?? 15);
const FIRST = Number(process.env.FIRST_DAY ?? 1);

test(
  `${COUNT} days at the counter`,
  async () => {
    // The app reports every failure that it overcomes.
    jest.spyOn(console, 'warn').mockImplementation(() => undefined);
    const bench = await openBench();
    let sales = 0;
    for (let seed = FIRST; seed < FIRST + COUNT; seed++) {
      const random = fixedRandom(seed);
      try {
        sales += await new CounterDay(bench, random).run(100 + Math.floor(random() * 200));
      } catch (error) {
        throw new Error(`Day ${seed}: ${error instanceof Error ? error.stack : error}`);
      }
    }
    if (process.env.DAYS) console.info(`${sales} sales`);
  },
  60_000 + COUNT * 1_000,
);
