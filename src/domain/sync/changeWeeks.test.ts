import { fixedRandom } from '@sandbox/core/seeding';
import { openBench } from '@sandbox/testing/bench';
import { notifyManager } from '@tanstack/react-query';
import { ChangeWeek } from '@/testing/evenings/changeWeek';

notifyManager.setScheduler((notify) => notify());

const COUNT = Number(process.env.WEEKS ?? 20);
const FIRST = Number(process.env.FIRST_WEEK ?? 1);

test(
  `${COUNT} weeks of typing over each other: no older value comes back, and none gets lost`,
  async () => {
    const bench = await openBench();
    bench.world.options.accessSeconds = 1_000_000;
    let typed = 0;
    for (let seed = FIRST; seed < FIRST + COUNT; seed++) {
      bench.world.repeats.clear();
      const random = fixedRandom(seed);
      typed += await new ChangeWeek(bench, random).run(40 + Math.floor(random() * 80)).catch((error) => {
        throw new Error(`Week ${seed}: ${error instanceof Error ? error.stack : error}`);
      });
    }
    if (process.env.WEEKS) console.info(`${typed} values`);
  },
  60_000 + COUNT * 1_000,
);
