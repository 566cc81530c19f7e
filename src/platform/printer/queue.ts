import { pause } from '@/utils/pause';
import { workQueues } from '@/utils/workQueues';
import { isNothingSent } from './printerError';

export interface QueueStatus {
  busy: boolean;
  /** Jobs that wait for their turn. */
  outstanding: number;
}

/** Jobs of one printer run one after another, those of different printers side by side. */
export class PrintQueue {
  /** For work that prints nothing, and isn't counted as a job. */
  readonly inTurn = workQueues();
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
        await job();
      } finally {
        this.count(-1, 0);
      }
    });
  }

  private count(running: number, waiting: number): void {
    this.running += running;
    this.waiting += waiting;
    this.onChange(this.status());
  }
}

/**
 * Pauses before a job whose printer took nothing is tried again: network printers refuse a second client while they
 * print for the first, and another device's bill takes up to three seconds.
 */
const RETRY_DELAYS_MS = [500, 1_000, 2_000];
/** A printer that takes this long to refuse is switched off, not busy. */
const QUICK_REFUSAL_MS = 2_000;

/** Once a single byte has left, a second try could print the ticket twice: that is for the caller to decide. */
export async function untilTaken(send: () => Promise<void>): Promise<void> {
  for (const delayMs of RETRY_DELAYS_MS) {
    const start = Date.now();
    try {
      return await send();
    } catch (error) {
      if (!isNothingSent(error) || Date.now() - start > QUICK_REFUSAL_MS) throw error;
      await pause(delayMs);
    }
  }
  return send();
}
