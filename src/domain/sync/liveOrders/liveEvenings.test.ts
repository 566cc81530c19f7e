import { fixedRandom } from '@sandbox/core/seeding';
import { openBench } from '@sandbox/testing/bench';
import { LiveEvening } from '@/testing/evenings/liveEvening';

const COUNT = Number(process.env.EVENINGS ?? 40);
const FIRST = Number(process.env.FIRST_EVENING ?? 1);

test(
  `${COUNT} evenings on which two tablets hear of everything, more or less`,
  async () => {
    jest.spyOn(console, 'warn').mockImplementation(() => undefined);
    const bench = await openBench();
    for (let seed = FIRST; seed < FIRST + COUNT; seed += 1) {
      const random = fixedRandom(seed);
      try {
        await new LiveEvening(bench, random).run(10 + Math.floor(random() * 40));
      } catch (error) {
        throw new Error(`Evening ${seed}: ${error instanceof Error ? error.stack : error}`);
      }
    }
  },
  60_000 + COUNT * 5_000,
);
