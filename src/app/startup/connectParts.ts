import { initFirebasePhoneAuthSettings } from '@/domain/phoneVerification';
import { installPrinting } from '@/domain/printing/startup';
import { scheduleGuestQrKotPrefsReconcile } from '@/domain/printing/tickets';
import { followSignedInRestaurant } from '@/domain/tables/dineInStorage';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { setOrderAuthHeaderGetter } from '@/server/session/orderAuthHeader';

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
