import { pathMatches } from './paths';
import { readTime } from './time';

export interface LoggedRequest {
  at: string;
  method: string;
  /** Below "/api". */
  path: string;
  query: unknown;
  headers: Record<string, unknown>;
  body: unknown;
  /** null while it runs, and when the connection was closed before the work. */
  status: number | null;
  /** Answered from memory: nothing was done a second time. */
  replayed: boolean;
  /** The connection was closed in place of a reply. */
  dropped: boolean;
  user: string | null;
}

const capacity = 2000;

/** The last requests, headers and bodies as sent. Kept in memory for tests; never written anywhere. */
export class RequestLog {
  private entries: LoggedRequest[] = [];

  add(entry: LoggedRequest): void {
    this.entries.push(entry);
    if (this.entries.length > capacity) this.entries.shift();
  }

  list(filter: { path?: string; method?: string; since?: string }): LoggedRequest[] {
    const sinceMs = readTime(filter.since) ?? 0;
    return this.entries.filter(
      (entry) =>
        (!filter.path || pathMatches(filter.path, entry.path)) &&
        (!filter.method || entry.method === filter.method.toUpperCase()) &&
        Date.parse(entry.at) >= sinceMs,
    );
  }

  clear(): void {
    this.entries = [];
  }
}
