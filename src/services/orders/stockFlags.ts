import { useAuthStore } from '@/stores/authStore';
import { usePosSettingsStore } from '@/stores/posSettingsStore';
import { isRawMaterialManagementEnabled } from '@/utils/restaurantSettings';

/** Whether an order made now takes its ingredients out of the stock: part of every order's creation. */
export function getPosOrderStockFlags(): { skipStockDeduction: boolean } {
  const isManaged = isRawMaterialManagementEnabled(useAuthStore.getState().user);
  return { skipStockDeduction: !(isManaged && usePosSettingsStore.getState().stockDeductionEnabled) };
}
