/*
 * Wires the app together at load time. The bare imports run the `writeKinds` modules for their
 * side effects alone and bind no names, so they look unused but must stay; they are evaluated
 * before the body of `connectParts` runs. That function then passes callbacks into the setters and
 * slots of the server, printing and notification code, which thus needs no import of the subjects
 * that supply them.
 */
import '@/domain/crew/writeKinds';
import '@/domain/customers/writeKinds';
import '@/domain/inventory/writeKinds';
import '@/domain/menu/writeKinds';
import '@/domain/onlineOrders/writeKinds';
import '@/domain/procurement/writeKinds';
import '@/domain/restaurant/writeKinds';
import '@/domain/reviews/writeKinds';
import { hasTypedChanges } from '@/components/typedChanges';
import { useOfflineStore } from '@/domain/checkout/offlineStore';
import { endVoiceWithCook } from '@/domain/kitchen/settings';
import { setMenuFetchedListener } from '@/domain/menu/catalogue';
import { setScreenOpener } from '@/domain/notifications/openScreen';
import { installAcceptances } from '@/domain/orders/acceptedDishes';
import { tellLatePayment } from '@/domain/orders/refusedOrderWrites';
import { initFirebasePhoneAuthSettings } from '@/domain/phoneVerification';
import { installPrinting } from '@/domain/printing/startup';
import { scheduleGuestQrKotPrefsReconcile } from '@/domain/printing/tickets';
import { sendDeliveriesFirst, sendDeliveriesOfWhoeverComes } from '@/domain/procurement/deliveries';
import { LAST_KNOWN } from '@/domain/sync/lastKnown';
import { handleQrNotificationAction } from '@/domain/sync/notificationActions';
import { tellRefusal } from '@/domain/sync/refusals';
import { followSignedInRestaurant } from '@/domain/tables/dineIn/dineInStorage';
import { cancelQuestions } from '@/platform/dialogs';
import { files } from '@/platform/files';
import { navigateAppStack } from '@/screens/navigationRef';
import { keepLastKnown } from '@/server/cache/lastKnown';
import { showWaitingChanges } from '@/server/cache/waitingChanges';
import { setArrivalListener, setGoesFirst, setRefusalListener } from '@/server/offline/offlineMutationQueue';
import { forgetAfter } from '@/server/session/lifetimes';
import { fillStartupSlots } from '@/server/session/startupSlots';

/**
 * Connects subjects that may not import each other. It runs when the script is loaded, not in a component: a push
 * message can start the script without any screen.
 */
export function connectParts(): void {
  installPrinting();
  fillStartupSlots({ handleQrNotificationAction });
  setScreenOpener((name) => {
    // For 'Orders' the result is false, without any navigation, while a form holds typed changes,
    // so that nobody loses what they have typed. Other names go straight to `navigateAppStack`.
    if (name !== 'Orders') return navigateAppStack(name);
    // The tabs lie below all other pages, and going there closes those.
    return !hasTypedChanges() && navigateAppStack('Main', { screen: name });
  });
  followSignedInRestaurant();
  endVoiceWithCook();
  setMenuFetchedListener(() => useOfflineStore.getState().touchMenuFetchedAt());
  setRefusalListener(tellRefusal);
  setArrivalListener(tellLatePayment);
  installAcceptances();
  sendDeliveriesOfWhoeverComes();
  setGoesFirst(sendDeliveriesFirst);
  showWaitingChanges();
  keepLastKnown(LAST_KNOWN);
  // Both clean-ups belong to the end of a session: a question left open could be answered by the
  // next user, and a shared file, such as an invoice, could still be found by them.
  forgetAfter('session', cancelQuestions);
  // The arrow calls `clearSharedDir` as a method of `files` and passes it no arguments.
  forgetAfter('session', () => files.clearSharedDir());
  initFirebasePhoneAuthSettings();
  scheduleGuestQrKotPrefsReconcile();
}
