/*
 * Draws the bar below the tabs, with a button for each route of the tab navigator. `AppTabBar`
 * takes the routes and the selected index from the navigator's state, and a press navigates by
 * name, which changes that state and so the selection. Words and icons come from `looks`, by route
 * name. The count of waiting guests comes from the billing store instead, and stands as a badge at
 * the Billing tab.
 */
import type { BottomTabBarProps } from '@react-navigation/bottom-tabs';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { selectedButton } from '@/components/browserControls';
import { Icon, type IconName } from '@/components/Icon';
import { useIsLowWindow } from '@/components/useTabletLayout';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { type MessageKey, useTranslation } from '@/i18n';
import type { MainTab } from '@/screens/routes';
import { BorderRadius, Brand, Colors, FontWeight, PosBilling, Space } from '@/theme';

/**
 * The record type demands an entry for every `MainTab`, so a new tab doesn't compile until it has
 * a label and both icons. The labels are message keys, not words, because the language is known
 * only when a button is drawn.
 */
const looks: Record<MainTab, { label: MessageKey; icon: IconName; selectedIcon: IconName }> = {
  Billing: { label: 'tabBilling', icon: 'storefront-outline', selectedIcon: 'storefront' },
  Orders: { label: 'tabOrders', icon: 'cube-outline', selectedIcon: 'cube' },
  Reports: { label: 'tabReports', icon: 'bar-chart-outline', selectedIcon: 'bar-chart' },
  Settings: { label: 'tabSettings', icon: 'settings-outline', selectedIcon: 'settings' },
};

/**
 * A press goes straight to `navigate`, without the `tabPress` event that React Navigation's own
 * bar sends. Screens under this bar can't rely on that event.
 */
export function AppTabBar({ state, navigation }: Pick<BottomTabBarProps, 'state' | 'navigation'>) {
  const { bottom } = useSafeAreaInsets();
  const isLow = useIsLowWindow();
  // Room below the buttons: the device's inset, or a small minimum where that is larger. The same
  // value is added to the height, so the buttons keep their room. With an inset of 34 the bar is
  // 60 + 34 = 94 high, or 40 + 34 = 74 in a low window.
  const space = Math.max(bottom, isLow ? Space[0.5] : Space[2]);
  return (
    <View
      style={[
        styles.bar,
        {
          height: (isLow ? 40 : 60) + space,
          paddingTop: isLow ? Space[0.5] : Space[1.5],
          paddingBottom: space,
        },
      ]}
    >
      {state.routes.map(({ key, name }, index) => (
        <TabButton
          key={key}
          name={name as MainTab}
          isSelected={index === state.index}
          onPress={() => navigation.navigate(name)}
        />
      ))}
    </View>
  );
}

interface TabProps {
  name: MainTab;
  isSelected: boolean;
  onPress: () => void;
}

/**
 * Only the Billing button reads the counts. For the others the selector gives 0, so they aren't
 * redrawn when guests order. The badge and the spoken value share one sum: 60 guests here and 45
 * elsewhere are announced as "105" and drawn as "99+".
 */
function TabButton({ name, isSelected, onPress }: TabProps) {
  const { t } = useTranslation();
  const isLow = useIsLowWindow();
  /** Guests' orders that wait for staff. */
  const waiting = usePosUiStore((store) =>
    name === 'Billing' ? store.guestQrPendingCount + store.guestsElsewhereCount : 0,
  );
  // The name must be a key of `looks`. `AppTabBar` casts it from a plain string, so a route
  // without an entry would throw here.
  const { label, icon, selectedIcon } = looks[name];
  const color = isSelected ? PosBilling.tabActive : PosBilling.tabInactive;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t[label]}
      aria-valuetext={waiting > 0 ? String(waiting) : undefined}
      {...selectedButton(isSelected)}
      onPress={onPress}
      android_ripple={{ color: `${Brand.primary}22`, foreground: true }}
      style={[
        styles.tab,
        isLow && styles.lowTab,
        isSelected && { backgroundColor: PosBilling.tabActivePillBg },
      ]}
    >
      <View>
        <Icon name={isSelected ? selectedIcon : icon} size={22} color={color} />
        {waiting > 0 && <CountBadge count={waiting} />}
      </View>
      <Text numberOfLines={1} style={[styles.label, { color }]}>
        {t[label]}
      </Text>
    </Pressable>
  );
}

/**
 * Shortens the number from 100 on, to keep the badge narrow: 99 stays 99, 100 becomes "99+".
 */
function CountBadge({ count }: { count: number }) {
  return (
    <View style={styles.badge}>
      <Text style={styles.count}>{count > 99 ? '99+' : count}</Text>
    </View>
  );
}

/**
 * The badge is placed absolutely, so it doesn't shift the icon when it comes or goes. Starting at
 * 15, it overlaps the right edge of the 22 wide icon. The tab cuts off whatever reaches past its
 * rounded corners, so the badge has to fit inside the tab.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    gap: Space[1],
    paddingHorizontal: Space[2],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopLeftRadius: BorderRadius.lg,
    borderTopRightRadius: BorderRadius.lg,
    borderColor: Colors.border,
    backgroundColor: Colors.surface,
  },
  tab: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: Space[0.5],
    borderRadius: BorderRadius.lg,
    overflow: 'hidden',
  },
  // In a low window the label stands beside the icon. The gap leaves room for the badge.
  lowTab: { flexDirection: 'row', gap: Space[4] },
  label: { fontSize: 11, lineHeight: 15, fontWeight: '600' },
  badge: {
    position: 'absolute',
    top: -Space[1],
    left: 15,
    minWidth: 18,
    height: 18,
    justifyContent: 'center',
    paddingHorizontal: Space[1],
    borderWidth: 1.5,
    borderRadius: BorderRadius.full,
    backgroundColor: Colors.error,
    borderColor: Colors.surface,
  },
  count: {
    fontSize: 10,
    lineHeight: 13,
    fontWeight: FontWeight.bold,
    textAlign: 'center',
    color: Colors.textInverse,
  },
});
