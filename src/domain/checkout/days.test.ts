import { CounterDay } from '@/testing/evenings/counterDay';
import { testEvenings } from '@/testing/evenings/testEvenings';

testEvenings(15, 'days at the counter', 1_000, (bench) => async (random) => {
  await new CounterDay(bench, random).run(100 + Math.floor(random() * 200));
});
