/*
 * Sets up the four tabs with the app's own bar and headers. Billing comes first, so it is the tab
 * that opens, and its screen is imported outright. The other three are wrapped in `lazyScreen`,
 * which gets a function that loads the module. Headers come from `TabScreenHeader` by route name,
 * except at Billing, which overrides it.
 */
import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { BillingScreen } from '@/screens/billing/BillingScreen';
import { TabScreenHeader } from '@/screens/frame/TabScreenHeader';
import { lazyScreen } from '@/screens/lazyScreen';
import type { MainTabParamList } from '@/screens/routes';
import { Colors } from '@/theme';
import { AppTabBar } from './AppTabBar';
import { BillingTabHeader } from './BillingTabHeader';

const Tab = createBottomTabNavigator<MainTabParamList>();

/**
 * `import()` gives the whole module, so the loader picks the named component out of it. A static
 * import of the same screen here would undo the late loading.
 */
const OrdersScreen = lazyScreen(async () => (await import('@/screens/orders/OrdersScreen')).OrdersScreen);
const ReportsScreen = lazyScreen(async () => (await import('@/screens/reports/ReportsScreen')).ReportsScreen);
const SettingsScreen = lazyScreen(
  async () => (await import('@/screens/settings/SettingsScreen')).SettingsScreen,
);

/** The four tabs; a screen puts its own words into its header with `useTabScreenHeader`. */
export function MainTabNavigator() {
  return (
    <Tab.Navigator
      tabBar={(props) => <AppTabBar {...props} />}
      screenOptions={({ route }) => ({
        // The route's name tells the shared header which tab it stands above.
        header: () => <TabScreenHeader tabName={route.name} />,
        sceneStyle: { backgroundColor: Colors.background },
      })}
    >
      <Tab.Screen name="Billing" component={BillingScreen} options={{ header: () => <BillingTabHeader /> }} />
      <Tab.Screen name="Orders" component={OrdersScreen} />
      <Tab.Screen name="Reports" component={ReportsScreen} />
      <Tab.Screen name="Settings" component={SettingsScreen} />
    </Tab.Navigator>
  );
}
