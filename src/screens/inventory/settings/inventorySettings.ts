import { refreshStock } from '@/domain/inventory/refreshStock';
import { fetchRestaurant, saveRestaurant } from '@/domain/restaurant/profile';
import { inventorySettingsFromUser } from '@/domain/restaurant/settings';
import { asWrite } from '@/server/http/idempotency';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantOf } from '@/server/session/authUser';
import type { AuthUser } from '@/server/session/user';

export interface InventorySettingsValues {
  enabled: boolean;
  autoBlockItems: boolean;
  autoDeductOnOrderStart: boolean;
  /** Dishes stay on sale whatever the stock says. */
  dhabaMode: boolean;
  autoHideOutOfStock: boolean;
  autoShowWhenStockAdded: boolean;
}

export function readInventorySettingsFromUser(user: AuthUser | null): InventorySettingsValues {
  const { rawMaterialManagement, autopilot } = inventorySettingsFromUser(user);
  return {
    enabled: rawMaterialManagement.enabled,
    autoBlockItems: rawMaterialManagement.autoBlockItems !== false,
    autoDeductOnOrderStart: rawMaterialManagement.autoDeductOnOrderStart !== false,
    dhabaMode: restaurantOf(user)?.settings?.dhabaMode === true,
    autoHideOutOfStock: autopilot.autoHideOutOfStock === true,
    autoShowWhenStockAdded: autopilot.autoShowWhenStockAdded !== false,
  };
}

const LIMIT_MS = 8_000;

/**
 * Settings are sent in groups, so the others of a group are read anew first: a colleague may have changed them. For the same
 * reason nothing is queued without a network.
 */
export async function updateRestaurantInventorySettings(
  changed: Partial<InventorySettingsValues>,
  key: string,
): Promise<void> {
  if (!(await fetchRestaurant({ timeout: LIMIT_MS }))) throw new Error('');
  const { user } = useAuthStore.getState();
  const stored = inventorySettingsFromUser(user);
  const { dhabaMode, autoHideOutOfStock, autoShowWhenStockAdded, ...stock } = {
    ...readInventorySettingsFromUser(user),
    ...changed,
  };
  const autoBlockItems = stock.autoBlockItems && !dhabaMode;
  const settings = {
    rawMaterialManagement: { ...stored.rawMaterialManagement, ...stock, autoBlockItems },
    dhabaMode,
    autopilot: { ...stored.autopilot, autoHideOutOfStock, autoShowWhenStockAdded },
  };
  await saveRestaurant({ settings }, asWrite(key, { timeout: LIMIT_MS, __skipOfflineQueue: true }));
  // The settings decide which dishes are blocked or hidden.
  refreshStock();
}
