import { useIsFocused, useNavigationState } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { useEachVisit } from '@/components/useEachVisit';
import { useBillingSearchStore } from '@/domain/billing/billingSearchStore';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { useCartStore } from '@/domain/cart/cartStore';
import { liveHolds, useHoldOrderStore } from '@/domain/holds/holdOrderStore';
import { refreshOldMenu } from '@/domain/menu/cachedMenu';
import { useNotificationStore } from '@/domain/notifications/notificationStore';
import { useNotificationMuteStatus } from '@/domain/notifications/useNotificationMuteStatus';
import { useOnlineOrdersSummary } from '@/domain/onlineOrders/summary';
import { navigateAppStack } from '@/screens/navigationRef';
import { NotificationMuteSheet } from '@/screens/notifications/NotificationMuteSheet';
import { PreorderWizardModal } from '@/screens/preorders/PreorderWizardModal';
import { BillingHeaderSearch } from './BillingHeaderSearch';
import { clampBadge } from './badges';
import { focusedMainTabName } from './focusedMainTab';
import { HeaderBar } from './HeaderBar';
import { HeldOrdersSheet } from './HeldOrdersSheet';
import { NavigationDrawer } from './NavigationDrawer';
import { OrderTypeSheet } from './OrderTypeSheet';
import { orderTypeOption } from './orderTypeOptions';

type Overlay = 'orderType' | 'wizard' | 'drawer' | 'holds' | 'mute';

/** The top of the billing screen: the order type, badges for what waits elsewhere, and the search. */
export function BillingPosHeader() {
  const { width, height } = useWindowDimensions();
  const compact = width > height || height < 520;
  const isOnBilling = useNavigationState(focusedMainTabName) === 'Billing';
  const [overlay, setOverlay] = useState<Overlay | null>(null);
  const close = () => setOverlay(null);

  const orderType = useCartStore((cart) => cart.orderType);
  const preOrderCustomer = useCartStore((cart) => cart.preOrderSetupComplete && cart.customer?.name?.trim());
  const isPreOrder = orderType === 'pre-order';
  const option = orderTypeOption(orderType);

  const holds = liveHolds(useHoldOrderStore(({ holdOrders }) => holdOrders));
  const draftCount = holds.filter((hold) => hold.orderType === 'pre-order').length;
  const newOrders = useOnlineOrdersSummary().data?.counts.new ?? 0;
  const seenOrders = usePosUiStore((ui) => ui.onlineOrdersAcknowledgedNewCount);
  const waitingGuests = usePosUiStore((ui) => ui.guestQrPendingCount);
  const openTablePicker = usePosUiStore((ui) => ui.openTablePicker);
  const unreadCount = useNotificationStore((inbox) => inbox.unreadCount);
  const { isMuted } = useNotificationMuteStatus();

  useEffect(() => {
    if (!isOnBilling) useBillingSearchStore.getState().clearSearch();
  }, [isOnBilling]);

  // False when another screen has been opened above this one, for example by a toast's button.
  const isInView = useIsFocused();
  useEachVisit(() => isOnBilling && refreshOldMenu(), isOnBilling);
  const isWizardAsked = usePosUiStore((ui) => ui.pendingPreorderWizard);
  useEffect(() => {
    if (!isInView) setOverlay(null);
    else if (isWizardAsked) {
      usePosUiStore.getState().clearPreorderWizardRequest();
      setOverlay('wizard');
    }
  }, [isWizardAsked, isInView]);

  return (
    <>
      <HeaderBar
        compact={compact}
        chipTitle={(isPreOrder && preOrderCustomer) || option.label}
        chipPressable
        onChipPress={() => setOverlay('orderType')}
        modeLeadingIcon={option.icon}
        onlineOrdersBadge={clampBadge(newOrders - seenOrders)}
        onOnlineOrdersPress={() => {
          usePosUiStore.getState().acknowledgeOnlineOrders(newOrders);
          navigateAppStack('OnlineOrdersDashboard');
        }}
        onTablePress={orderType === 'dine-in' ? openTablePicker : undefined}
        tableBadge={clampBadge(waitingGuests)}
        holdOrdersBadge={clampBadge(isPreOrder ? draftCount : holds.length)}
        onHoldOrdersPress={() => (isPreOrder ? navigateAppStack('PreordersList') : setOverlay('holds'))}
        notificationMuted={isMuted}
        onMutePress={() => setOverlay('mute')}
        notificationCount={unreadCount}
        onNotificationPress={() => navigateAppStack('Notifications')}
        onMenuPress={() => setOverlay('drawer')}
        bottomSlot={<BillingHeaderSearch compact={compact} />}
      />
      <OrderTypeSheet
        open={overlay === 'orderType'}
        onClose={close}
        draftCount={draftCount}
        onOpenWizard={() => setOverlay('wizard')}
      />
      <HeldOrdersSheet open={overlay === 'holds'} onClose={close} />
      <NotificationMuteSheet open={overlay === 'mute'} onClose={close} />
      <PreorderWizardModal visible={overlay === 'wizard'} onClose={close} />
      {overlay === 'drawer' && <NavigationDrawer onClose={close} />}
    </>
  );
}
