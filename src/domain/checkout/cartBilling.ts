import { billingSettingsFromUser } from '@/domain/billing/billingSettings';
import { computeOrderBilling, type OrderBilling } from '@/domain/billing/orderBilling';
import type { Cart } from '@/domain/cart/cartStore';
import { sumDineInLines } from '@/domain/orders/rules/cartLines';
import type { AuthUser } from '@/server/session/user';

/** What the order in the cart costs: on the sheet, in the record and on paper. */
export const billingOfCart = (
  { items, gstEnabledOverride, orderDiscountAmount }: Cart,
  user: AuthUser | null,
): OrderBilling =>
  computeOrderBilling(
    sumDineInLines(items),
    billingSettingsFromUser(user),
    gstEnabledOverride,
    orderDiscountAmount,
  );
