interface Timer {
  at: number;
  run(): void;
  everyMs: number | null;
}

/** The phone's time. It stands still until it is moved on. */
export class Clock {
  now = Date.now();
  private readonly timers = new Map<number, Timer>();
  private count = 0;

  set(run: () => void, delayMs: number, repeats = false): number {
    this.count += 1;
    const waitMs = Math.max(1, Number(delayMs) || 0);
    this.timers.set(this.count, { at: this.now + waitMs, run, everyMs: repeats ? waitMs : null });
    return this.count;
  }

  clear(id: number): void {
    this.timers.delete(id);
  }

  clearAll(): void {
    this.timers.clear();
  }

  /** Moves on to the next timer and runs it, or so many milliseconds when none is due by then. */
  step(mostMs: number): void {
    let next: [number, Timer] | null = null;
    for (const entry of this.timers) if (!next || entry[1].at < next[1].at) next = entry;
    if (!next || next[1].at > this.now + mostMs) {
      this.now += mostMs;
      return;
    }
    const [id, timer] = next;
    this.now = Math.max(this.now, timer.at);
    if (timer.everyMs) timer.at += timer.everyMs;
    else this.timers.delete(id);
    timer.run();
  }
}
