import { isLocalPlaceholderOrderId } from '@/domain/orders/rules/cartLines';
import { textOf } from '@/domain/orders/rules/fields';
import type { CartLine } from '@/domain/orders/types';

/** A bill needs lines and an order that the server knows. */
export function canBillWithRecoveredOrderId(lineCount: number, orderId: string | null | undefined): boolean {
  return lineCount > 0 && !isLocalPlaceholderOrderId(textOf(orderId));
}

/** The lines that a bill starts from: the first list that has any. */
export function pickBillSeedLines(...lists: readonly (CartLine[] | null | undefined)[]): CartLine[] {
  return lists.find((lines) => lines?.length) ?? [];
}

/** The bill can be shown from what the device holds, before the server is asked. */
export function canOpenBillWithoutNetwork(lineCount: number, total: number): boolean {
  return lineCount > 0 && total > 0;
}

/** Whether the lines on the device may be those of the order asked for. */
export function localCartMatchesRequestedOrder(
  requestedOrderId: string | null | undefined,
  rowOrderId: string | null | undefined,
): boolean {
  const requested = textOf(requestedOrderId);
  const held = textOf(rowOrderId);
  return !requested || isLocalPlaceholderOrderId(held) || held === requested;
}
