import { isOfflineQueuedError } from '@/server/http/errors';
import { parseRequestBody } from '@/server/http/requestIds';
import type { UnknownRecord } from '@/utils/serverValues';
import { listPendingMutations } from './mutationStore';

/*
 * A reply may be older than the user's last change: it was on its way already, or the change still waits on the device.
 * Settings that show a change at once are read and written with these two functions, so that the old value doesn't come
 * back.
 */

interface Change {
  url: string;
  body: UnknownRecord;
}

const underWay = new Set<Change>();
/** The changes that were sent while a read was running, for each running read. */
const reads = new Set<Set<Change>>();

/** Sends a change of an address. */
export async function writeKnownToReads<Reply>(
  url: string,
  body: UnknownRecord,
  write: () => Promise<Reply>,
): Promise<Reply> {
  const change = { url, body };
  underWay.add(change);
  for (const read of reads) read.add(change);
  try {
    return await write();
  } catch (error) {
    if (!isOfflineQueuedError(error)) for (const read of reads) read.delete(change);
    throw error;
  } finally {
    underWay.delete(change);
  }
}

/** Reads an address. Resolves with the reply and with the bodies that count more than it, the latest last. */
export async function readWithWrites<Reply>(
  url: string,
  read: () => Promise<Reply>,
): Promise<{ reply: Reply; writes: UnknownRecord[] }> {
  const changes = new Set(underWay);
  reads.add(changes);
  try {
    const waitedBefore = waitingBodies(url);
    const reply = await read();
    const sent = [...changes].filter((change) => change.url === url).map(({ body }) => body);
    return { reply, writes: [...(await waitedBefore), ...sent, ...(await waitingBodies(url))] };
  } finally {
    reads.delete(changes);
  }
}

async function waitingBodies(url: string): Promise<UnknownRecord[]> {
  const waiting = await listPendingMutations().catch(() => []);
  return waiting.flatMap((entry) => (entry.url === url ? [parseRequestBody(entry.data) ?? {}] : []));
}
