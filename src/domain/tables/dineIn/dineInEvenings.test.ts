import { fixedRandom } from '@sandbox/core/seeding';
import { openBench } from '@sandbox/testing/bench';
import { TableEvening } from '@/testing/evenings/tableEvening';

const COUNT = Number(process.env.EVENINGS ?? 2_000);
const FIRST = Number(process.env.FIRST_EVENING ?? 1);

test(
  `${COUNT} evenings with two tablets`,
  async () => {
    const bench = await openBench();
    for (let seed = FIRST; seed < FIRST + COUNT; seed++) {
      const random = fixedRandom(seed);
      const evening = new TableEvening(bench, random);
      try {
        await evening.run(20 + Math.floor(random() * 40));
      } catch (error) {
        throw new Error(`Evening ${seed}: ${error instanceof Error ? error.stack : error}`);
      }
    }
  },
  60_000 + COUNT * 200,
);
