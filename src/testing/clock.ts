import { setImmediate as afterThis } from 'node:timers';

interface Timer {
  atMs: number;
  /** Null: cancelled. */
  run: (() => void) | null;
  everyMs?: number;
}

/** The time of a restaurant: it jumps from one timer to the next and stands still while there is work to do. */
export class Clock {
  nowMs = Date.parse('2026-03-05T12:00:00Z');
  /** The next one comes last. */
  private readonly timers: Timer[] = [];
  private workUnderWay = 0;

  readonly after = (delayMs: number, run: () => void): Timer => this.add({ atMs: this.nowMs + delayMs, run });

  readonly every = (everyMs: number, run: () => void): Timer =>
    this.add({ atMs: this.nowMs + everyMs, run, everyMs });

  readonly cancel = (timer: Timer | undefined): void => {
    if (timer) timer.run = null;
  };

  readonly pause = (ms: number) => new Promise<void>((resolve) => void this.after(ms, resolve));

  private add(timer: Timer): Timer {
    let place = this.timers.length;
    while (place > 0 && this.timers[place - 1]!.atMs <= timer.atMs) place -= 1;
    this.timers.splice(place, 0, timer);
    return timer;
  }

  /** Work that takes no time, but several turns of the event loop. */
  async atOnce<Result>(work: () => Promise<Result>): Promise<Result> {
    this.workUnderWay += 1;
    try {
      return await work();
    } finally {
      this.workUnderWay -= 1;
    }
  }

  private async settle(): Promise<void> {
    do await new Promise<void>((resolve) => void afterThis(resolve));
    while (this.workUnderWay > 0);
  }

  async advance(ms: number): Promise<void> {
    let isOver = false;
    this.after(ms, () => {
      isOver = true;
    });
    await this.settle();
    while (!isOver) {
      const timer = this.timers.pop()!;
      if (!timer.run) continue;
      this.nowMs = timer.atMs;
      if (timer.everyMs) this.add(Object.assign(timer, { atMs: timer.atMs + timer.everyMs }));
      timer.run();
      await this.settle();
    }
  }
}
