import { isNothingSent } from './printerError';

export interface QueueStatus {
  busy: boolean;
  /** Jobs that wait for their turn. */
  outstanding: number;
}

/**
 * Pauses before a job whose printer took nothing is tried again: network printers refuse a second client while they
 * print for the first.
 */
const RETRY_DELAYS_MS = [500, 1_000];
/** A printer that needed this long to refuse is off, not busy. */
const QUICK_REFUSAL_MS = 2_000;

/** Jobs of one printer run one after another, those of different printers side by side. */
export class PrintQueue {
  private readonly tails = new Map<string, Promise<unknown>>();
  private running = 0;
  private waiting = 0;

  constructor(private readonly onChange: (status: QueueStatus) => void) {}

  status(): QueueStatus {
    return { busy: this.running > 0, outstanding: this.waiting };
  }

  /** Runs a print job in its printer's turn and settles as it does. */
  async print(address: string, job: () => Promise<void>): Promise<void> {
    this.count(0, 1);
    await this.inTurn(address, async () => {
      this.count(1, -1);
      try {
        await this.untilTaken(job);
      } finally {
        this.count(-1, 0);
      }
    });
  }

  /** The same for work that prints nothing and so doesn't count. */
  inTurn<Result>(address: string, work: () => Promise<Result>): Promise<Result> {
    const result = (this.tails.get(address) ?? Promise.resolve()).then(work);
    const tail = result.catch(() => {
      // Its caller knows; the next job runs all the same.
    });
    this.tails.set(address, tail);
    void tail.then(() => {
      if (this.tails.get(address) === tail) this.tails.delete(address);
    });
    return result;
  }

  /** Once a single byte has left, a second try could print the ticket twice: that is for the caller to decide. */
  async untilTaken(job: () => Promise<void>): Promise<void> {
    const start = Date.now();
    for (const delayMs of RETRY_DELAYS_MS) {
      try {
        return await job();
      } catch (error) {
        if (!isNothingSent(error) || Date.now() - start > QUICK_REFUSAL_MS) throw error;
        await new Promise((resolve) => setTimeout(resolve, delayMs));
      }
    }
    return job();
  }

  private count(running: number, waiting: number): void {
    this.running += running;
    this.waiting += waiting;
    this.onChange(this.status());
  }
}
