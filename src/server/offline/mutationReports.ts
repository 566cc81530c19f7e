import { ids } from '@/platform/ids';
import { capturePosEvent, type PosEventLevel } from '@/platform/telemetry';
import { parseRequestBody } from '@/server/http/requestIds';
import type { UnknownRecord } from '@/utils/serverValues';
import type { OfflineMutation } from './mutationTypes';

type MutationEvent =
  'offline_queue_enqueue' | 'offline_queue_success' | 'offline_queue_failure' | 'offline_queue_dead_letter';

export function reportMutation(
  event: MutationEvent,
  level: PosEventLevel,
  mutation: OfflineMutation,
  details: UnknownRecord = {},
): void {
  const { retries, data } = mutation;
  void describeKey(mutation).then((dedupeKey) =>
    capturePosEvent(
      event,
      {
        dedupeKey,
        clientOrderId: parseRequestBody(data)?.clientOrderId,
        url: pathOf(mutation),
        retries,
        ...details,
      },
      level,
    ),
  );
}

export function reportOverflow(size: number, max: number): void {
  capturePosEvent('offline_queue_overflow', { size, max }, 'error');
}

/** A key made from the write itself holds its body, and with it customers' data: only its digest is reported. */
async function describeKey(mutation: OfflineMutation): Promise<string> {
  const { dedupeKey, method } = mutation;
  if (/^(clientOrderId|clientPaymentId|idempotencyKey):/.test(dedupeKey)) return dedupeKey;
  const digest = await ids.sha256Hex(dedupeKey).catch(() => '');
  return `${method.toUpperCase()} ${pathOf(mutation)} ${digest.slice(0, 12)}`;
}

function pathOf({ url }: OfflineMutation): string {
  return url.split('?', 1)[0]!.slice(-120);
}
