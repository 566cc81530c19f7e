import { TableEvening } from '@/testing/evenings/tableEvening';
import { testEvenings } from '@/testing/evenings/testEvenings';

testEvenings(2_000, 'evenings with two tablets', 200, (bench) => async (random) => {
  await new TableEvening(bench, random).run(20 + Math.floor(random() * 40));
});
