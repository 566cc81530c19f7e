import { useBillingSearchStore } from '@/domain/billing/billingSearchStore';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { useOrderChatStore } from '@/domain/orders/orderChatStore';
import { forgetLastAnnouncement } from '@/domain/voice/orderAnnouncements';

/* Whoever signs in next finds nothing of the one before. */

export function forgetUser(): void {
  usePosUiStore.getState().setGuestQrPendingCount(0);
  usePosUiStore.getState().setOnlineOrdersNewCount(0);
  useOrderChatStore.getState().resetAll();
  useBillingSearchStore.getState().forgetSearches();
}

let lastRestaurantId = '';

/** A colleague may hear the last order again, and open the one that a notification has told of. */
export function forgetOtherRestaurant(restaurantId: string): void {
  if (!restaurantId) return;
  if (lastRestaurantId && lastRestaurantId !== restaurantId) {
    forgetLastAnnouncement();
    usePosUiStore.getState().clearPendingQrOrdersNav();
  }
  lastRestaurantId = restaurantId;
}
