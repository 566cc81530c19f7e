import { type Bench, emptyBooks } from '@sandbox/testing/bench';
import { type Fate, type Step, Surroundings } from '../devices/surroundings';

/** What all random evenings, days and weeks share: chance, a log of all that happened, and the first fault. */
export abstract class RandomRun {
  protected readonly around: Surroundings;
  protected readonly log: string[] = [];
  /** The share of requests, replies and the like that fail. */
  protected abstract readonly badness: number;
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

  /** Decides whether this step succeeds. */
  protected fateOf({ name }: Step): Fate {
    if (/^load /.test(name) || this.random() >= this.badness) return 'well';
    return /^(save|reply)/.test(name) || this.random() < 0.5 ? 'lost' : 'broken';
  }

  /** Lets one of the waiting steps succeed or fail. */
  protected endStep(): Promise<void> {
    const step = this.pick(this.around.steps);
    const how = this.fateOf(step);
    this.log.push(`${step.device.name} ${step.name}: ${how}`);
    return step.go(how);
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
