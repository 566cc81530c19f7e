import { useShallow } from 'zustand/react/shallow';
import { showToastFailure } from '@/domain/notifications/toastStore';
import { tellRefusedOrderWrite } from '@/domain/orders/refusedOrderWrites';
import { followTicketsAhead } from '@/domain/printing/tickets';
import { type Delivery, dismissDelivery } from '@/domain/procurement/deliveries';
import { useOwnDeliveries } from '@/domain/procurement/useDeliveries';
import { dismissTableWrite, flushTable } from '@/domain/tables/dineIn/dineInOutbox';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import type { DineInWrite, WriteRefusal } from '@/domain/tables/dineIn/dineInTypes';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { getHttpStatus, getServerMessage, sanitizeUserFacingError } from '@/server/http/errors';
import type { RefusedMutation } from '@/server/offline/mutationTypes';
import {
  dismissRefusedMutation,
  listRefusedMutations,
  putBackRefusedMutations,
} from '@/server/offline/refusedMutations';
import { useQueueValue } from '@/server/offline/useQueueValue';

/*
 * What the server refuses after it has waited on the device: each is told once, and kept until the server takes it or staff
 * dismiss it. Counter sales are kept and listed by their own store.
 */

/** Refusals of one pass are told together. */
let untold: string[] = [];

/** Hears of each write that the server has refused for the first time. */
export function tellRefusal(url: string, error: unknown): void {
  const orderId = tellRefusedOrderWrite(url, error);
  if (orderId) {
    // The kitchen may have a ticket that was printed before the acceptance.
    void followTicketsAhead(orderId);
    return;
  }
  const t = currentTexts();
  const reason =
    (getHttpStatus(error) === 403 && getServerMessage(error)) ||
    sanitizeUserFacingError(error, t.pendingSyncFailedGeneric);
  untold.push(reason);
  if (untold.length === 1) setTimeout(tellAll, 0);
}

function tellAll(): void {
  const t = currentTexts();
  const reasons = untold;
  untold = [];
  const title =
    reasons.length === 1
      ? t.pendingSyncRefusedTitle
      : formatMsg(t.pendingSyncRefusedManyTitle, { count: reasons.length });
  showToastFailure({ title, subtitle: [...new Set(reasons)].join(' ') });
}

/** A refused change, as staff see it. `write` tells what was meant. */
export type RefusedChange = {
  id: string;
  /** The server's sentence. */
  reason: string;
  /** When it was refused last, in milliseconds. */
  atMs: number;
} & (
  | { kind: 'request'; write: RefusedMutation }
  /** At a table: dishes, a payment, or freeing it. */
  | { kind: 'table'; write: DineInWrite }
  /** Goods that came, or their bill. Only its own screen sends it again, after a look at what is still open. */
  | { kind: 'delivery'; write: Delivery }
);

const NONE: readonly RefusedMutation[] = [];

/** The refused changes that the signed-in user may see, latest first. */
export function useRefusedChanges(): readonly RefusedChange[] {
  const requests = useQueueValue(listRefusedMutations, NONE);
  const atTables = useDineInStore(useShallow(({ writes }) => writes.filter(isRefused)));
  const deliveries = useOwnDeliveries();
  return [
    ...requests.map(
      (write): RefusedChange => ({
        kind: 'request',
        id: write.id,
        reason: write.reason,
        atMs: write.failedAt,
        write,
      }),
    ),
    ...atTables.map(
      (write): RefusedChange => ({
        kind: 'table',
        id: write.key,
        reason: write.refusal.reason,
        atMs: write.refusal.atMs,
        write,
      }),
    ),
    ...deliveries.flatMap((write): RefusedChange[] =>
      write.refused === null
        ? []
        : [{ kind: 'delivery', id: write.id, reason: write.refused, atMs: write.savedAt, write }],
    ),
  ].sort((a, b) => b.atMs - a.atMs);
}

const isRefused = (write: DineInWrite): write is DineInWrite & { refusal: WriteRefusal } =>
  write.refusal !== undefined && !write.refusal.isPassing;

/** Staff give the change up: it is never sent again. */
export const dismissRefusedChange = ({ kind, id }: RefusedChange): Promise<void> =>
  ({ table: dismissTableWrite, request: dismissRefusedMutation, delivery: dismissDelivery })[kind](id);

/** Sends all of them again that this user may send: those at tables now, the others with the next pass of the queue. */
export async function retryRefusedChanges(): Promise<void> {
  await putBackRefusedMutations();
  const tables = new Set(
    useDineInStore
      .getState()
      .writes.filter(isRefused)
      .map(({ tableId }) => tableId),
  );
  await Promise.all([...tables].map((tableId) => flushTable(tableId)));
}
