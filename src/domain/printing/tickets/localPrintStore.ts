import { storedList } from '@/platform/storedList';
import { devWarn } from '@/platform/telemetry';
import { msSince } from '@/utils/msSince';
import { isRecord, readText } from '@/utils/serverValues';
import type { QrKotDispatchKey } from './types';

const STATUSES = ['PENDING', 'PRINTING', 'PRINTED', 'FAILED'] as const;

/** What became of a ticket on this device. */
export interface LocalPrintRecord {
  key: QrKotDispatchKey;
  printJobId?: string;
  /**
   * "PRINTING": started here; without news for 90 s the app has died over it. "FAILED": may be tried again. "PRINTED": on
   * paper, for good. "PENDING": an entry that can't be read.
   */
  status: (typeof STATUSES)[number];
  /** How often the print was started. */
  attempts: number;
  /** Why the last attempt failed. */
  reason?: string;
  /** Another device has it, as the server says: since when, and how many failures had been reported by then. */
  elsewhere?: { sinceMs: number; failures: number };
  /**
   * Nobody knows whether it is on paper: it broke off, the app has ended over it, or another device had it and never told.
   */
  isInDoubt?: boolean;
  updatedAt: number;
}

const MOST_RECORDS = 500;
const LONGEST_REASON = 160;
const STALE_PRINT_MS = 90_000;
/** A device that can't print a ticket says so sooner. */
const SILENT_MS = 60_000;

const stored = storedList<LocalPrintRecord>({
  key: 'tavolex-local-print-state-v1',
  read: (list) => (Array.isArray(list) ? list.flatMap(readRecord) : []),
  ignoresBrokenText: true,
});

/** The one written last stands last. What was printed stays printed here also when it could not be stored. */
const records = new Map<QrKotDispatchKey, LocalPrintRecord>();
let loading: Promise<boolean> | null = null;

function readRecord(entry: unknown): LocalPrintRecord[] {
  const key = isRecord(entry) ? readText(entry.key) : '';
  if (!isRecord(entry) || !key) return [];
  const status = String(entry.status).toUpperCase();
  const elsewhere = isRecord(entry.elsewhere) ? entry.elsewhere : null;
  return [
    {
      key,
      ...(entry.printJobId ? { printJobId: String(entry.printJobId) } : null),
      status: STATUSES.find((known) => known === status) ?? 'PENDING',
      ...(elsewhere && {
        elsewhere: { sinceMs: Number(elsewhere.sinceMs), failures: Number(elsewhere.failures) },
      }),
      ...((entry.isInDoubt === true || status === 'PRINTING') && { isInDoubt: true }),
      attempts: Math.max(0, Number(entry.attempts) || 0),
      ...(entry.reason ? { reason: String(entry.reason) } : null),
      updatedAt: Number(entry.updatedAt) || Date.now(),
    },
  ];
}

function put(record: LocalPrintRecord): void {
  records.delete(record.key);
  records.set(record.key, record);
  if (records.size > MOST_RECORDS) records.delete(records.keys().next().value ?? '');
}

/** False when the device can't give its records now; the next call tries again. */
function load(): Promise<boolean> {
  loading ??= stored.load().then(
    (list) => {
      const newer = [...records.values()];
      for (const record of [...list].sort((a, b) => a.updatedAt - b.updatedAt)) put(record);
      newer.forEach(put);
      return true;
    },
    (error) => {
      devWarn('The print records could not be read', error);
      loading = null;
      return false;
    },
  );
  return loading;
}

async function write(
  dispatchKey: QrKotDispatchKey,
  printJobId: string | undefined,
  change: (old: LocalPrintRecord | undefined) => Omit<LocalPrintRecord, 'key' | 'updatedAt'>,
): Promise<void> {
  const key = dispatchKey.trim();
  const isLoaded = await load();
  const old = records.get(key);
  const changed = change(old);
  if (!key || (old?.status === 'PRINTED' && changed.status !== 'PRINTED')) return;
  // Keeps the time of the first failure: a ticket that another device prints is asked for again and again.
  const isSame = old?.status === 'FAILED' && changed.status === 'FAILED' && old.reason === changed.reason;
  if (isSame && old.elsewhere === changed.elsewhere) return;
  const updatedAt = isSame ? old.updatedAt : Date.now();
  put({ ...changed, key, printJobId: printJobId || old?.printJobId, updatedAt });
  // Storing now would delete the records that the device couldn't read.
  if (!isLoaded) return;
  await stored
    .update(() => [...records.values()])
    .catch((error) => devWarn('The print records could not be stored', error));
}

/** Whether the device that had the ticket has never told what became of it. */
const isSilent = (elsewhere: LocalPrintRecord['elsewhere'], failures: number) =>
  elsewhere !== undefined && failures <= elsewhere.failures && msSince(elsewhere.sinceMs) > SILENT_MS;

async function getRecord(key: QrKotDispatchKey): Promise<LocalPrintRecord | undefined> {
  await load();
  return records.get(key.trim());
}

/**
 * The device's memory of its tickets, over restarts and sign-outs. Nothing fails here: what can't be stored is at least
 * known until the app ends.
 */
export const LocalPrintStore = {
  getRecord,
  isPrinted: async (key: QrKotDispatchKey) => (await getRecord(key))?.status === 'PRINTED',

  async isPrintedOrActivelyPrinting(key: QrKotDispatchKey): Promise<boolean> {
    const record = await getRecord(key);
    // `abs`, for the clock may have been set back since.
    if (record?.status === 'PRINTING') return msSince(record.updatedAt) <= STALE_PRINT_MS;
    return record?.status === 'PRINTED';
  },

  /** `failures`: how many of them the server has heard of by now, from all devices. `isTorn`: it broke off on one of these. */
  markPrinting: (key: QrKotDispatchKey, printJobId?: string, { failures = 0, isTorn = false } = {}) =>
    write(key, printJobId, (old) => ({
      status: 'PRINTING',
      attempts: (old?.attempts ?? 0) + 1,
      isInDoubt: old?.isInDoubt || isTorn || isSilent(old?.elsewhere, failures),
    })),
  /** It has broken off, and is tried again. */
  markTorn: (key: QrKotDispatchKey) =>
    write(key, undefined, (old) => ({ status: 'PRINTING', attempts: 1, ...old, isInDoubt: true })),
  markPrinted: (key: QrKotDispatchKey, printJobId?: string) =>
    write(key, printJobId, (old) => ({ status: 'PRINTED', attempts: old?.attempts ?? 0 })),
  /** `failures`: the same, if another device has the ticket. */
  markFailed: (key: QrKotDispatchKey, reason?: string, printJobId?: string, failures?: number) =>
    write(key, printJobId, (old) => ({
      status: 'FAILED',
      attempts: old?.attempts ?? 0,
      reason: reason?.slice(0, LONGEST_REASON) || old?.reason,
      elsewhere:
        failures === undefined || failures <= (old?.elsewhere?.failures ?? -1)
          ? old?.elsewhere
          : { sinceMs: Date.now(), failures },
      isInDoubt: old?.isInDoubt,
    })),

  async getLastPrintedAt(): Promise<number | null> {
    await load();
    const printed = [...records.values()].filter(({ status }) => status === 'PRINTED');
    return printed.length > 0 ? Math.max(...printed.map(({ updatedAt }) => updatedAt)) : null;
  },
};
