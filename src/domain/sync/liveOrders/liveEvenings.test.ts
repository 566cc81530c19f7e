/*
 * Runs one live evening per random source, with a number from 10 to 49 given to `run`.
 */
import { LiveEvening } from '@/testing/evenings/liveEvening';
import { testEvenings } from '@/testing/evenings/testEvenings';

const title = 'evenings on which two tablets hear of everything, more or less';

testEvenings(40, title, 5_000, (bench) => async (random) => {
  await new LiveEvening(bench, random).run(10 + Math.floor(random() * 40));
});
