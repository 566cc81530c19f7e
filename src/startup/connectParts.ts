import { AuthSessionManager } from '@/auth/AuthSessionManager';
import { setOrderAuthHeaderGetter } from '@/auth/orderAuthHeader';
import { followSignedInRestaurant } from '@/services/orders/dineInStorage';
import { initFirebasePhoneAuthSettings } from '@/services/phoneVerification';
import { installPrinting } from '@/services/printing/startup';
import { scheduleGuestQrKotPrefsReconcile } from '@/services/printing/tickets';

/** Joins subjects that don't know each other. A push message can wake the app's script without any screen. */
export function connectParts(): void {
  installPrinting();
  followSignedInRestaurant();
  setOrderAuthHeaderGetter(() => {
    const token = AuthSessionManager.getAccessToken();
    return token && `Bearer ${token}`;
  });
  initFirebasePhoneAuthSettings();
  scheduleGuestQrKotPrefsReconcile();
}
