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
  updatedAt: number;
}

const MOST_RECORDS = 500;
const LONGEST_REASON = 160;
const STALE_PRINT_MS = 90_000;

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
  return [
    {
      key,
      ...(entry.printJobId ? { printJobId: String(entry.printJobId) } : null),
      status: STATUSES.find((known) => known === status) ?? 'PENDING',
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
  change: (old: LocalPrintRecord | undefined) => Pick<LocalPrintRecord, 'status' | 'attempts' | 'reason'>,
): Promise<void> {
  const key = dispatchKey.trim();
  const isLoaded = await load();
  const old = records.get(key);
  const changed = change(old);
  if (!key || (old?.status === 'PRINTED' && changed.status !== 'PRINTED')) return;
  // Keeps the time of the first failure: a ticket that another device prints is asked for again and again.
  if (old?.status === 'FAILED' && changed.status === 'FAILED' && old.reason === changed.reason) return;
  put({ key, printJobId: printJobId || old?.printJobId, ...changed, updatedAt: Date.now() });
  // Storing now would delete the records that the device couldn't read.
  if (!isLoaded) return;
  await stored
    .update(() => [...records.values()])
    .catch((error) => devWarn('The print records could not be stored', error));
}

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

  markPrinting: (key: QrKotDispatchKey, printJobId?: string) =>
    write(key, printJobId, (old) => ({ status: 'PRINTING', attempts: (old?.attempts ?? 0) + 1 })),
  markPrinted: (key: QrKotDispatchKey, printJobId?: string) =>
    write(key, printJobId, (old) => ({ status: 'PRINTED', attempts: old?.attempts ?? 0 })),
  markFailed: (key: QrKotDispatchKey, reason?: string, printJobId?: string) =>
    write(key, printJobId, (old) => ({
      status: 'FAILED',
      attempts: old?.attempts ?? 0,
      reason: reason?.slice(0, LONGEST_REASON) || old?.reason,
    })),

  async getLastPrintedAt(): Promise<number | null> {
    await load();
    const printed = [...records.values()].filter(({ status }) => status === 'PRINTED');
    return printed.length > 0 ? Math.max(...printed.map(({ updatedAt }) => updatedAt)) : null;
  },
};
