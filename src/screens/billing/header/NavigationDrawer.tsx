import { Fragment } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { CloseButton } from '@/components/CloseButton';
import { Icon, type IconName } from '@/components/Icon';
import { ModalLayer } from '@/components/ModalLayer';
import { NativeSplashMark } from '@/components/NativeSplashMark';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { signOut } from '@/domain/sync/signOut';
import { type TranslationTable, useTranslation } from '@/i18n';
import { navigateAppStack } from '@/screens/navigationRef';
import { type HeaderRoute, mayOpen } from '@/screens/screens';
import { useAuthStore } from '@/server/session/authStore';
import { BorderRadius, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';

interface Entry {
  label: string;
  icon: IconName;
  /** The screen to open, or a function to call. */
  opens: HeaderRoute | (() => void);
  destructive?: boolean;
}

/** The drawer's window must be gone before the next screen slides in. */
const LEAVING_MS = 60;

/** The menu of all screens that have no tab. */
export function NavigationDrawer({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  const { width } = useWindowDimensions();
  const insets = useSafeAreaInsets();
  const user = useAuthStore((session) => session.user);

  const follow = ({ opens }: Entry) => {
    onClose();
    if (typeof opens === 'string') setTimeout(() => navigateAppStack(opens), LEAVING_MS);
    else opens();
  };
  const groups: [string, readonly Entry[]][] = [
    ['Navigate', navigation(t)],
    ['Admin', [{ label: 'Menu manage', icon: 'book-outline', opens: 'MenuManage' }]],
    [t.inventoryDrawerGroup, inventory(t)],
    ['Session', SESSION],
  ];
  const isOpen = ({ opens }: Entry) => typeof opens !== 'string' || mayOpen(user, opens);
  return (
    <ModalLayer fades accessibilityLabel="Menu" onRequestClose={onClose}>
      <View style={styles.screen}>
        <View style={[styles.panel, { width: Math.min(360, 0.82 * width), paddingTop: insets.top + 8 }]}>
          <View style={styles.header}>
            <View style={styles.tile}>
              <NativeSplashMark size={48} />
            </View>
            <Text numberOfLines={2} style={styles.title}>
              TAVOLEX POS
            </Text>
            <CloseButton label="Close menu" onPress={onClose} />
          </View>
          <ScrollView contentContainerStyle={{ paddingBottom: insets.bottom + Space[4] }}>
            {groups
              .map(([heading, all]) => [heading, all.filter(isOpen)] as const)
              .map(([heading, entries]) => (
                <Fragment key={heading}>
                  {entries.length > 0 && (
                    <Text accessibilityRole="header" style={styles.heading}>
                      {heading.toUpperCase()}
                    </Text>
                  )}
                  {entries.map((entry) => (
                    <DrawerRow key={entry.icon + entry.label} entry={entry} onPress={() => follow(entry)} />
                  ))}
                </Fragment>
              ))}
          </ScrollView>
        </View>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Dismiss"
          onPress={onClose}
          style={styles.backdrop}
        />
      </View>
    </ModalLayer>
  );
}

function DrawerRow({ entry, onPress }: { entry: Entry; onPress: () => void }) {
  const danger = entry.destructive && Colors.badge.error.text;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.entry, pressed && { backgroundColor: Colors.primarySubtle }]}
    >
      <Icon name={entry.icon} size={IconSize.sm} color={danger || Colors.textMutedStrong} />
      <Text style={[styles.label, { color: danger || Colors.textPrimary }]}>{entry.label}</Text>
    </Pressable>
  );
}

const navigation = (t: TranslationTable): Entry[] => [
  {
    label: 'Sort menu items',
    icon: 'swap-vertical-outline',
    opens: usePosUiStore.getState().openBillingSortSheet,
  },
  { label: 'Profile', icon: 'person-outline', opens: 'Profile' },
  { label: t.preordersListTitle, icon: 'time-outline', opens: 'PreordersList' },
  { label: 'Online Orders', icon: 'globe-outline', opens: 'OnlineOrdersDashboard' },
  { label: 'Printing & billing', icon: 'print-outline', opens: 'BillingPrintingSettings' },
  { label: 'CRM', icon: 'people-outline', opens: 'CrmDashboard' },
];

const inventory = (t: TranslationTable): Entry[] => [
  { label: t.inventoryHubTitle, icon: 'cube-outline', opens: 'InventoryHub' },
  { label: t.navMenuRecipes, icon: 'restaurant-outline', opens: 'MenuRecipeList' },
  { label: t.navPurchaseOrders, icon: 'cart-outline', opens: 'PurchaseOrders' },
  { label: t.navPurchaseEntry, icon: 'receipt-outline', opens: 'PurchaseEntry' },
  { label: t.navVendors, icon: 'people-outline', opens: 'VendorList' },
  { label: t.navWastage, icon: 'trash-outline', opens: 'WastageList' },
  { label: t.navInventorySettings, icon: 'options-outline', opens: 'InventorySettings' },
];

const SESSION: readonly Entry[] = [
  { label: 'Device & queue', icon: 'build-outline', opens: 'Diagnostics' },
  {
    label: 'Log out',
    icon: 'exit-outline',
    opens: () => void signOut(),
    destructive: true,
  },
];

const styles = StyleSheet.create({
  screen: { flex: 1, flexDirection: 'row' },
  panel: { height: '100%', backgroundColor: Colors.surface },
  backdrop: { flex: 1, backgroundColor: Colors.overlay },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    padding: Space[3],
    paddingLeft: Space[4],
    borderBottomWidth: Layout.divider,
    borderColor: Colors.divider,
  },
  tile: {
    width: 60,
    height: 60,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BorderRadius.lg,
    backgroundColor: Colors.primarySubtle,
  },
  title: { ...Type.h3, flex: 1, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  heading: {
    ...Type.caption,
    paddingHorizontal: Space[4],
    paddingTop: Space[4],
    paddingBottom: Space[1],
    fontWeight: FontWeight.bold,
    letterSpacing: 0.5,
    color: Colors.textSecondary,
  },
  entry: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    minHeight: 48,
    paddingHorizontal: Space[4],
    paddingVertical: Space[2],
  },
  label: { ...Type.bodyMd, flex: 1 },
});
