import { dayMs } from './time';

/** Devices repeat a write whose reply was lost, some only after the restaurant’s holidays. */
const lifeMs = 30 * dayMs;

/** The replies to successful writes, by what makes a later request the same write. */
export class Repeats {
  private readonly replies = new Map<string, { atMs: number; reply: string }>();

  constructor(private readonly now: () => number) {}

  find(key: string): string | undefined {
    const kept = this.replies.get(key);
    return kept && this.now() - kept.atMs < lifeMs ? kept.reply : undefined;
  }

  keep(key: string, reply: string): void {
    for (const [oldKey, { atMs }] of this.replies) {
      if (this.now() - atMs < lifeMs) break;
      this.replies.delete(oldKey);
    }
    // Set anew, the key moves to the end: the map stays ordered by time.
    this.replies.delete(key);
    this.replies.set(key, { atMs: this.now(), reply });
  }

  clear(): void {
    this.replies.clear();
  }
}
