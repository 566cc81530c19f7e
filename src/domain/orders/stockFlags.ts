import { isRawMaterialManagementEnabled } from '@/domain/restaurant/settings';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { getAuthErrorCode } from '@/server/http/errors';
import { useAuthStore } from '@/server/session/authStore';
import type { CreateOrderPayload } from './types';

/** Whether an order made now takes its ingredients out of the stock: part of every order's creation. */
export function getPosOrderStockFlags(): { skipStockDeduction: boolean } {
  const isManaged = isRawMaterialManagementEnabled(useAuthStore.getState().user);
  return { skipStockDeduction: !(isManaged && usePosSettingsStore.getState().stockDeductionEnabled) };
}

/**
 * How to send an order again that the server has refused for a shortage; null when that wasn't the reason. The guests have
 * their dishes already, and the money belongs in the books: so the order takes nothing from the stock.
 */
export function withoutStock(order: CreateOrderPayload, refusal: unknown): CreateOrderPayload | null {
  const isShortage = ['INSUFFICIENT_STOCK', 'ITEM_UNAVAILABLE'].includes(getAuthErrorCode(refusal));
  return isShortage && !order.skipStockDeduction ? { ...order, skipStockDeduction: true } : null;
}
