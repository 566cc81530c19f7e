import { showToastFailure } from '@/domain/notifications/toastStore';
import { tellRefusedOrderWrite } from '@/domain/orders/refusedOrderWrites';
import { followTicketsAhead } from '@/domain/printing/tickets';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { explainFailure } from '@/server/http/errors';
import type { OfflineMutation } from '@/server/offline/mutationTypes';

/* What the server refuses after it has waited on the device is told once. "Pending sync" lists it (`outboxes.ts`). */

/** Refusals of one pass are told together. */
let untold: string[] = [];

/** To be called for each write that the server refuses for the first time. */
export function tellRefusal(write: OfflineMutation, error: unknown): void {
  const orderId = tellRefusedOrderWrite(write, error);
  if (orderId) {
    // The kitchen may have a ticket that was printed before the acceptance.
    void followTicketsAhead(orderId);
    return;
  }
  const t = currentTexts();
  untold.push(explainFailure(error, t.pendingSyncFailedGeneric));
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
