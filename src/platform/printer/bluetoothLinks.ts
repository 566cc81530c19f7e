import { INITIALIZE } from '@/paper/escpos';
import { withTimeout } from '@/utils/withTimeout';
import type { Limits } from './limits';
import { PrinterError } from './printerError';
import type { Reconnector } from './reconnector';

/** A radio that opens serial links, as the Bluetooth library offers it. */
export interface BluetoothRadio {
  connect(address: string): Promise<unknown>;
  disconnect(address: string): Promise<unknown>;
  write(address: string, bytes: Uint8Array): Promise<unknown>;
}

/** Receipt printers have small buffers, and the thread that writes serves other parts of the app between two pieces. */
const PIECE_BYTES = 2048;

const messageOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));

/** Links to Bluetooth printers. Opening one takes seconds, so it stays open from job to job. */
export class BluetoothLinks {
  private readonly open = new Set<string>();
  private readonly connecting = new Map<string, Promise<void>>();

  constructor(
    private readonly radio: BluetoothRadio,
    private readonly reconnector: Pick<Reconnector, 'lost' | 'found' | 'forget' | 'forgetAll'>,
    private readonly limits: Limits,
  ) {}

  addresses(): string[] {
    return [...this.open];
  }

  /** Resolves when the printer answers now, whatever was known of the link. */
  async connect(address: string): Promise<void> {
    if (this.open.has(address)) {
      try {
        // Prints nothing, but fails if the link has broken unnoticed.
        await this.write(address, INITIALIZE);
        return;
      } catch {
        this.linkLost(address);
        await this.close(address);
      }
    }
    try {
      await withTimeout(
        this.connectOnce(address),
        this.limits.connectMs,
        () => new Error('The printer does not answer'),
      );
    } catch (error) {
      throw new PrinterError(`${messageOf(error)} (${address})`, true);
    }
  }

  async send(address: string, bytes: Uint8Array): Promise<void> {
    await this.connect(address);
    try {
      await this.write(address, bytes);
    } catch (error) {
      this.linkLost(address);
      // Not awaited: closing may hang, and the caller waits for an answer.
      void this.close(address);
      throw new PrinterError(`${messageOf(error)} (${address})`, false);
    }
  }

  /** Null lets go of all printers. */
  async disconnect(address: string | null): Promise<void> {
    if (address === null) this.reconnector.forgetAll();
    for (const each of address === null ? this.addresses() : [address]) {
      this.reconnector.forget(each);
      if (this.open.delete(each)) await this.radio.disconnect(each);
    }
  }

  /** A link broke. Links that were closed on purpose are reported here too, and don't count. */
  linkLost(address: string): void {
    if (this.open.delete(address)) this.reconnector.lost(address);
  }

  /**
   * One attempt may take longer than its caller waits. The next caller joins it, because the radio refuses a second one.
   */
  private connectOnce(address: string): Promise<void> {
    const known = this.connecting.get(address);
    if (known) return known;
    const attempt = this.radio
      .connect(address)
      .then(() => {
        this.open.add(address);
        this.reconnector.found(address);
      })
      .finally(() => this.connecting.delete(address));
    this.connecting.set(address, attempt);
    return attempt;
  }

  private async write(address: string, bytes: Uint8Array): Promise<void> {
    let isGivenUp = false;
    const writePieces = async () => {
      // Once the time is over, nothing more may be sent: the caller takes the ticket for not printed.
      for (let at = 0; at < bytes.length && !isGivenUp; at += PIECE_BYTES) {
        await this.radio.write(address, bytes.subarray(at, at + PIECE_BYTES));
      }
    };
    try {
      await withTimeout(
        writePieces(),
        this.limits.sendMs(bytes.length),
        () => new Error('The printer takes too long'),
      );
    } finally {
      isGivenUp = true;
    }
  }

  private close(address: string): Promise<unknown> {
    return withTimeout(
      this.radio.disconnect(address),
      this.limits.connectMs,
      () => new Error('The link does not close'),
    ).catch(() => {
      // If this fails, the radio has no such link any more, which is just as good.
    });
  }
}
