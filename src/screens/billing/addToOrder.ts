import { usePosUiStore } from '@/domain/billing/posUiStore';
import { useCartStore } from '@/domain/cart/cartStore';
import { inSize, type MenuItemOption } from '@/domain/menu/options';
import { menuItemOrderable } from '@/domain/menu/stockStatus';
import type { MenuItem } from '@/domain/menu/types';
import { isRawMaterialManagementEnabled } from '@/domain/restaurant/settings';
import { isKnownWithoutTables } from '@/domain/tables/cachedTables';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { tellBillIsOut } from '@/domain/tables/lockedBill';
import { dialogs } from '@/platform/dialogs';
import { useAuthStore } from '@/server/session/authStore';
import { getRestaurantId } from '@/server/session/authUser';
import { entityId } from '@/utils/ids';

/** Adds a dish to the cart, or to the active table for a dine-in order. A dish that isn't on sale is ignored. */
export function addToOrder(dish: MenuItem, quantity = 1, chosen?: MenuItemOption): void {
  const { user } = useAuthStore.getState();
  if (!menuItemOrderable(dish, isRawMaterialManagementEnabled(user))) return;
  const { item, size } = chosen ? inSize(dish, chosen) : { item: dish };
  const { orderType, addItem } = useCartStore.getState();
  const { activeTableId, addItemToTable } = useDineInStore.getState();
  if (!getRestaurantId(user)) void dialogs.alert('Menu', 'Missing restaurant. Sign in again.');
  else if (orderType !== 'dine-in') addItem(item, quantity, '', size);
  else if (!activeTableId) askForTable();
  else if (!addItemToTable(item, quantity, size)) tellBillIsOut();
}

function askForTable(): void {
  const { openTablePicker } = usePosUiStore.getState();
  // The restaurant has no tables to choose from. The picker says who sets them up, and leads back to counter sales.
  if (isKnownWithoutTables()) {
    openTablePicker();
    return;
  }
  void dialogs.alert('Table', 'Pick a table before adding items for dine-in.', [
    { text: 'OK', style: 'cancel' },
    { text: 'Choose table', onPress: openTablePicker },
  ]);
}

/** Takes one of a dish away, from the line that was added last. What the kitchen already has stays. */
export function takeFromOrder(itemId: string): void {
  const { orderType, getItemQty, updateQty } = useCartStore.getState();
  const { getActiveTableOrder, decrementMenuItemOnActiveTable } = useDineInStore.getState();
  if (orderType === 'dine-in') {
    const line = getActiveTableOrder()?.items.findLast(({ menuItem }) => entityId(menuItem) === itemId);
    if (line) decrementMenuItemOnActiveTable(line);
  } else {
    updateQty(itemId, getItemQty(itemId) - 1);
  }
}
