import { type Bench, emptyBooks } from '@sandbox/testing/bench';
import { Surroundings } from '../devices/surroundings';

/** What all random evenings, days and weeks share: chance, a log of all that happened, and the first fault. */
export abstract class RandomRun {
  protected readonly around: Surroundings;
  protected readonly log: string[] = [];
  protected failure: Error | null = null;

  constructor(
    protected readonly bench: Bench,
    protected readonly random: () => number,
  ) {
    this.around = new Surroundings(bench, random);
  }

  protected pick<T>(items: readonly T[]): T {
    return items[Math.floor(this.random() * items.length)]!;
  }

  /** Where the app is the caller, it may catch the error. That is why it is kept: the next check throws it again. */
  protected fail(what: string): never {
    this.failure ??= new Error([what, ...this.log].join('\n'));
    throw this.failure;
  }

  /** Nobody has ordered yet. */
  protected emptyBooks(): void {
    const { world } = this.bench;
    emptyBooks(world);
    for (const kind of [world.printJobs, world.printClaims, world.notifications, world.holds])
      kind.replaceAll([]);
    world.log.clear();
  }
}
