import { setImmediate as afterThis } from 'node:timers';

interface Timer {
  atMs: number;
  /** Null when the timer was cancelled. */
  run: (() => void) | null;
  everyMs?: number;
}

/** The time in a test. It stands still while there is work to do, and moves only when the test says so. */
export class Clock {
  nowMs = Date.parse('2026-03-05T12:00:00Z');
  /** Sorted by time, with the next one at the end. */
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

  /** For work that takes no time on this clock, but several turns of the event loop. */
  async atOnce<Result>(work: () => Promise<Result>): Promise<Result> {
    this.workUnderWay += 1;
    try {
      return await work();
    } finally {
      this.workUnderWay -= 1;
    }
  }

  /** Waits until everything is done that needs no time to pass. */
  async settle(): Promise<void> {
    do await new Promise<void>((resolve) => void afterThis(resolve));
    while (this.workUnderWay > 0);
  }

  /** Lets time pass, from one timer to the next. */
  async advance(ms: number): Promise<void> {
    let isOver = false;
    this.after(ms, () => {
      isOver = true;
    });
    await this.settle();
    while (!isOver) {
      const timer = this.timers.pop()!;
      if (!timer.run) continue;
      this.nowMs = Math.max(this.nowMs, timer.atMs);
      this.fire(timer);
      await this.settle();
    }
  }

  /** Runs all timers that are due at `nowMs`, for tests that set it themselves. */
  ring(): void {
    const due: Timer[] = [];
    while ((this.timers.at(-1)?.atMs ?? Number.POSITIVE_INFINITY) <= this.nowMs) due.push(this.timers.pop()!);
    for (const timer of due) this.fire(timer);
  }

  private fire(timer: Timer): void {
    const { run, everyMs } = timer;
    if (everyMs && run) this.add(Object.assign(timer, { atMs: this.nowMs + everyMs }));
    run?.();
  }
}
