import type { Session } from '../accounts/sessions';
import { onlineMs } from './online';

/**
 * Tells whether somebody uses the device of a session, without heartbeats: it is connected, or has asked something just
 * now.
 */
export class Presence {
  private readonly sockets = new WeakMap<Session, number>();
  private readonly lastRequestMs = new WeakMap<Session, number>();

  constructor(private readonly now: () => number) {}

  noteRequest(session: Session): void {
    this.lastRequestMs.set(session, this.now());
  }

  /** `change`: 1 for a socket that opens, -1 for one that closes. */
  countSocket(session: Session, change: 1 | -1): void {
    this.sockets.set(session, (this.sockets.get(session) ?? 0) + change);
  }

  isThere(session: Session): boolean {
    const lastRequestMs = this.lastRequestMs.get(session) ?? Number.NEGATIVE_INFINITY;
    return (this.sockets.get(session) ?? 0) > 0 || this.now() - lastRequestMs < onlineMs;
  }
}
