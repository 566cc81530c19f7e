import { isRawMaterialManagementEnabled } from '@/domain/restaurant/settings';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { useAuthStore } from '@/server/session/authStore';

/** Whether an order made now takes its ingredients out of the stock: part of every order's creation. */
export function getPosOrderStockFlags(): { skipStockDeduction: boolean } {
  const isManaged = isRawMaterialManagementEnabled(useAuthStore.getState().user);
  return { skipStockDeduction: !(isManaged && usePosSettingsStore.getState().stockDeductionEnabled) };
}
