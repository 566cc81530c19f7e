import { succeeds } from '@/utils/succeeds';

/** Pauses before the tries to reach a lost printer again; the last one repeats. */
const DELAYS_MS = [5_000, 15_000, 30_000, 60_000];

/** Looks for Bluetooth printers whose link broke, while the app is in front, and tells when one is back. */
export class Reconnector {
  private readonly searches = new Map<string, ReturnType<typeof setTimeout>>();

  constructor(
    private readonly options: {
      reach(address: string): Promise<void>;
      isAppInFront(): boolean;
      onFound(address: string): void;
      delaysMs?: readonly number[];
    },
  ) {}

  lost(address: string): void {
    if (!this.searches.has(address)) this.search(address, 0);
  }

  /** Call it when a job has reached the printer before the search did. */
  found(address: string): void {
    if (this.forget(address)) this.options.onFound(address);
  }

  /** Call it when the user disconnects the printer. */
  forget(address: string): boolean {
    clearTimeout(this.searches.get(address));
    return this.searches.delete(address);
  }

  forgetAll(): void {
    for (const address of [...this.searches.keys()]) this.forget(address);
  }

  private search(address: string, round: number): void {
    const delays = this.options.delaysMs ?? DELAYS_MS;
    const timer = setTimeout(
      async () => {
        const isReached = this.options.isAppInFront() && (await succeeds(this.options.reach(address)));
        // Meanwhile a job may have reached the printer, or the user may have disconnected it.
        if (this.searches.get(address) !== timer) return;
        if (isReached) this.found(address);
        else this.search(address, round + 1);
      },
      delays[Math.min(round, delays.length - 1)],
    );
    this.searches.set(address, timer);
  }
}
