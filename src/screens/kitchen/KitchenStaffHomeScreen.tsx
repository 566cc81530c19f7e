import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { IconName } from '@/components/Icon';
import { TabBar } from '@/components/TabBar';
import { openKitchenBoard } from '@/domain/kitchen/boardStore';
import { applyKitchenSettings } from '@/domain/kitchen/settings';
import { back } from '@/platform/back';
import { useAuthStore } from '@/server/session/authStore';
import { isKitchenStaffUser } from '@/server/session/roles';
import { entityId } from '@/utils/ids';
import { KitchenColors } from './colors';
import { KdsTab } from './KdsTab';
import { type KitchenTab, showKitchenTab, useKitchenTab } from './kitchenTab';
import { OrdersTab } from './OrdersTab';
import { PrinterTab } from './PrinterTab';
import { ProfileTab } from './ProfileTab';

const TABS = {
  orders: { label: 'Orders', icon: 'receipt-outline', Body: OrdersTab },
  kds: { label: 'KDS', icon: 'grid-outline', Body: KdsTab },
  printer: { label: 'Printer', icon: 'print-outline', Body: PrinterTab },
  profile: { label: 'Profile', icon: 'person-outline', Body: ProfileTab },
} satisfies Record<KitchenTab, { label: string; icon: IconName; Body: () => React.ReactNode }>;

const NAMES = Object.keys(TABS) as KitchenTab[];

const TAB_LOOK = { bar: KitchenColors.bar, active: KitchenColors.activeTab, idle: KitchenColors.mutedText };

/** All that kitchen staff see of the app. */
export function KitchenStaffHomeScreen() {
  const insets = useSafeAreaInsets();
  const { tab } = useKitchenTab();
  useKitchenBoardOfUser();
  useEffect(
    () =>
      back.onBack(() => {
        if (tab === 'orders') return false;
        showKitchenTab('orders');
        return true;
      }),
    [tab],
  );
  useEffect(() => () => showKitchenTab('orders'), []);
  const edges = { paddingTop: insets.top, paddingLeft: insets.left, paddingRight: insets.right };
  return (
    <View style={[styles.screen, edges]}>
      {NAMES.map((name) => {
        const { Body } = TABS[name];
        // The printer's tab stays mounted, so that a search for printers goes on and its results are still there
        // later.
        if (name !== tab && name !== 'printer') return null;
        return (
          <View key={name} style={[styles.body, name !== tab && styles.hidden]}>
            <Body />
          </View>
        );
      })}
      <TabBar
        value={tab}
        tabs={NAMES.map((key) => ({ key, label: TABS[key].label, icon: TABS[key].icon }))}
        onChange={showKitchenTab}
        look={TAB_LOOK}
      />
    </View>
  );
}

function useKitchenBoardOfUser(): void {
  const user = useAuthStore((store) => store.user);
  const { kitchenStation, assignedKitchenId, printerAutoPrint, voiceNotification } = user ?? {};
  const cookId = isKitchenStaffUser(user) ? entityId(user) : '';

  // The user's record is a new object after each refresh, so these effects depend on single values. Otherwise each
  // refresh would empty the board and undo the switches that the cook has set.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the station decides which orders there are
  useEffect(() => {
    const { user: cook } = useAuthStore.getState();
    if (cookId && cook) return openKitchenBoard(cook);
  }, [cookId, kitchenStation, assignedKitchenId]);

  useEffect(() => {
    if (cookId) applyKitchenSettings({ printerAutoPrint, voiceNotification });
  }, [cookId, printerAutoPrint, voiceNotification]);
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: KitchenColors.ground },
  body: { flex: 1 },
  hidden: { display: 'none' },
});
