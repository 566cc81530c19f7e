import { useBillingSearchStore } from '@/domain/billing/billingSearchStore';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { useOrderChatStore } from '@/domain/orders/orderChatStore';
import { forgetLastAnnouncement } from '@/domain/voice/orderAnnouncements';

/* Removes what a user, or a restaurant, has left in the app before somebody else signs in. */

export function forgetUser(): void {
  usePosUiStore.getState().setGuestQrPendingCount(0);
  usePosUiStore.getState().setOnlineOrdersNewCount(0);
  useOrderChatStore.getState().resetAll();
  useBillingSearchStore.getState().forgetSearches();
}

let lastRestaurantId = '';

/**
 * Only when the restaurant changes: a colleague of the same one may hear the last announcement again, and open the order
 * that a notification has told of.
 */
export function forgetOtherRestaurant(restaurantId: string): void {
  if (!restaurantId) return;
  if (lastRestaurantId && lastRestaurantId !== restaurantId) {
    forgetLastAnnouncement();
    usePosUiStore.getState().clearPendingQrOrdersNav();
  }
  lastRestaurantId = restaurantId;
}
