import { fixedRandom } from '@sandbox/core/seeding';
import { type Bench, openBench } from '@sandbox/testing/bench';

type Play = (random: () => number) => Promise<unknown>;

const FIRST = Number(process.env.FIRST_EVENING ?? 1);

/** A test that plays so many evenings (or days, or weeks). Each is the same in every run, and a failure names its number. */
export function testEvenings(
  usualCount: number,
  title: string,
  msForEach: number,
  prepare: (bench: Bench) => Play,
): void {
  const count = Number(process.env.EVENINGS ?? usualCount);
  const playAll = async () => {
    // The app reports every failure that it overcomes.
    jest.spyOn(console, 'warn').mockImplementation(() => undefined);
    const play = prepare(await openBench());
    for (let number = FIRST; number < FIRST + count; number++) {
      await play(fixedRandom(number)).catch((error) => {
        throw new Error(`FIRST_EVENING=${number}: ${error instanceof Error ? error.stack : error}`);
      });
    }
  };
  test(`${count} ${title}`, playAll, 60_000 + count * msForEach);
}
