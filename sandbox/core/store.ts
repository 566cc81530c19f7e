import { randomUUID } from 'node:crypto';
import { notFound } from './errors';
import { compareTimes, isoTime } from './time';

/** What every stored record has. Times are ISO texts in UTC. */
export interface StoredRecord {
  _id: string;
  restaurantId: string;
  createdAt: string;
  updatedAt: string;
}

export const newId = (): string => randomUUID().replaceAll('-', '').slice(0, 24);

/** Newest first; of the same moment the one that was stored later. */
export const newestFirst = <T extends StoredRecord>(records: T[]): T[] =>
  records.toReversed().sort((a, b) => compareTimes(b.createdAt, a.createdAt));

/**
 * The records of one kind. Every read names its restaurant, so no route can reach another restaurant's records: their ids
 * are simply unknown.
 */
export class Collection<T extends StoredRecord> {
  private readonly byId = new Map<string, T>();

  constructor(
    private readonly label: string,
    private readonly now: () => number,
  ) {}

  /** In the order of insertion. */
  all(restaurantId: string): T[] {
    return [...this.byId.values()].filter((record) => record.restaurantId === restaurantId);
  }

  find(restaurantId: string, id: string | null | undefined): T | undefined {
    const record = id ? this.byId.get(id) : undefined;
    return record?.restaurantId === restaurantId ? record : undefined;
  }

  /** The record, or 404 with a sentence for the user. */
  get(restaurantId: string, id: string | undefined): T {
    const record = this.find(restaurantId, id);
    if (!record) throw notFound(`${this.label} not found.`);
    return record;
  }

  insert(record: Omit<T, '_id' | 'createdAt' | 'updatedAt'> & Partial<StoredRecord>): T {
    const at = isoTime(this.now());
    const stored = { _id: newId(), createdAt: at, updatedAt: at, ...record } as T;
    this.byId.set(stored._id, stored);
    return stored;
  }

  /**
   * Applies the members; `updatedAt` moves only when one of them really changed. Devices take the copy with the later time
   * for the newer one, so it moves also within one millisecond.
   */
  patch(record: T, members: Partial<T>): T {
    const keys = Object.keys(members) as (keyof T)[];
    if (keys.some((key) => JSON.stringify(record[key]) !== JSON.stringify(members[key]))) {
      const atMs = Math.max(this.now(), Date.parse(record.updatedAt) + 1);
      Object.assign(record, members, { updatedAt: isoTime(atMs) });
    }
    return record;
  }

  remove(record: T): void {
    this.byId.delete(record._id);
  }

  /** Every restaurant's records: for the seed and the test controls only. */
  everything(): T[] {
    return [...this.byId.values()];
  }

  replaceAll(records: T[]): void {
    this.byId.clear();
    for (const record of records) this.byId.set(record._id, record);
  }
}
