import { isLocalPlaceholderOrderId } from '@/domain/orders/rules/cartLines';
import { textOf } from '@/utils/serverValues';

/** Whether the lines on the device may be those of the order asked for. */
export function localCartMatchesRequestedOrder(
  requestedOrderId: string | null | undefined,
  rowOrderId: string | null | undefined,
): boolean {
  const requested = textOf(requestedOrderId);
  const held = textOf(rowOrderId);
  return !requested || isLocalPlaceholderOrderId(held) || held === requested;
}
