/*
 * Sends the acceptance and sorts the result into three cases: failed, queued for later, or
 * answered by the server.
 */
import { showToastFailure, showToastQueued } from '@/domain/notifications/toastStore';
import { followUnheardAcceptance } from '@/domain/onlineOrders/kot';
import { tellLostDishes } from '@/domain/orders/acceptedDishes';
import { readOrder } from '@/domain/orders/replies';
import { acceptOrderOfGuest } from '@/domain/orders/statusChange';
import type { PosOrder } from '@/domain/orders/types';
import { currentTexts } from '@/i18n/currentTexts';
import { sanitizeUserFacingError } from '@/server/http';
import { writeOutcome } from '@/server/offline/writeOutcome';

/** Accepts a guest's order or added dishes, and tells staff if the result isn't what the card showed. */
export async function acceptFromCard(order: PosOrder): Promise<void> {
  const result = await writeOutcome(acceptOrderOfGuest(order));
  if (result.outcome === 'failed') {
    const subtitle = sanitizeUserFacingError(result.error);
    showToastFailure({ title: currentTexts().tableAlertAcceptFailTitle, subtitle });
  } else if (result.outcome === 'queued') {
    showToastQueued();
    // Not awaited, so the button's job can end while this goes on.
    void followUnheardAcceptance([order]);
  } else {
    // `order` is still what the card showed when it was pressed, to be set against the order in
    // the server's reply.
    await tellLostDishes(order, readOrder(result.value.data));
  }
}
