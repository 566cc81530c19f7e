/*
 * Runs random weeks of changes on a test bench, with query notifications delivered at once instead
 * of in a later tick.
 */
import { notifyManager } from '@tanstack/react-query';
import { ChangeWeek } from '@/testing/evenings/changeWeek';
import { testEvenings } from '@/testing/evenings/testEvenings';

notifyManager.setScheduler((notify) => notify());

const title = 'weeks of typing over each other: no older value comes back, and none gets lost';

testEvenings(20, title, 1_000, (bench) => async (random) => {
  bench.world.options.accessSeconds = 1_000_000;
  bench.world.repeats.clear();
  // From 40 up to 119, drawn anew for each run.
  await new ChangeWeek(bench, random).run(40 + Math.floor(random() * 80));
});
