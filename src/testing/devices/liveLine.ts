import type { Surroundings } from './surroundings';

type Handler = (payload?: unknown) => void;

/** When the server lets a new connection into the restaurant's room, in milliseconds; null for never. */
export type Entry = () => number | null;

/** After this time without a sign from the other end, both ends know that the connection is broken. */
const UNNOTICED_MS = 45_000;
const AGAIN_MS = 1_500;

/** A device's realtime connection, with the server's end of it. */
export class LiveLine {
  connected = false;
  isInRoom = false;
  private readonly handlers = new Map<string, Handler[]>();
  /** Counts the connections: what was planned for an earlier one no longer happens. */
  private connection = 0;

  constructor(
    private readonly around: Surroundings,
    private readonly isOnline: () => boolean,
    private readonly entry: Entry,
  ) {}

  readonly on = (event: string, handler: Handler) => {
    this.handlers.set(event, [...(this.handlers.get(event) ?? []), handler]);
    return this;
  };

  readonly off = (event: string, handler: Handler) => {
    const others = this.handlers.get(event)?.filter((one) => one !== handler);
    this.handlers.set(event, others ?? []);
    return this;
  };

  readonly connect = () => {
    this.after(200, () => {
      if (this.connected) return;
      if (!this.isOnline()) {
        this.after(AGAIN_MS, this.connect);
        return;
      }
      this.connected = true;
      this.tell('connect');
    });
    return this;
  };

  readonly disconnect = () => {
    this.end('io client disconnect');
    return this;
  };

  /** The app has ended. */
  hangUp(): void {
    this.handlers.clear();
    this.disconnect();
  }

  readonly emit = (event: string) => {
    const ms = event === 'joinRestaurant' ? this.entry() : null;
    if (ms !== null)
      this.after(ms, () => {
        this.isInRoom = true;
      });
    return this;
  };

  /** Breaks the line: nothing comes any more, but the device only notices later. */
  break(noticedAfterMs = UNNOTICED_MS): void {
    if (!this.connected) return;
    this.isInRoom = false;
    this.connection += 1;
    this.after(noticedAfterMs, () => {
      this.end('ping timeout');
      this.after(AGAIN_MS, this.connect);
    });
  }

  /** The server sends an event to the restaurant's room. */
  hear(event: string, payload: unknown, latencyMs: number): void {
    if (this.isInRoom) this.after(latencyMs, () => this.tell(event, payload));
  }

  private end(reason: string): void {
    const wasConnected = this.connected;
    this.connection += 1;
    this.connected = false;
    this.isInRoom = false;
    if (wasConnected) this.tell('disconnect', reason);
  }

  private after(ms: number, act: () => unknown): void {
    const { connection } = this;
    this.around.after(ms, () => void (connection === this.connection && act()));
  }

  private tell(event: string, payload?: unknown): void {
    for (const handle of this.handlers.get(event) ?? []) handle(payload);
  }
}
