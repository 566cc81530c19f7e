import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { useRoute } from '@react-navigation/native';
import { Suspense } from 'react';
import { useTranslation } from '@/i18n';
import { TabScreenHeader } from '@/screens/frame/TabScreenHeader';
import type { MainTab, MainTabParamList } from '@/screens/routes';
import { useThemeColors } from '@/theme';
import { AppTabBar } from './AppTabBar';
import { BillingTabHeader } from './BillingTabHeader';
import { MissingView } from './MissingScreen';

const Tab = createBottomTabNavigator<MainTabParamList>();

/** The four tabs; a screen puts its own words into its header with `useTabScreenHeader`. */
export function MainTabNavigator() {
  const { background } = useThemeColors();
  return (
    <Tab.Navigator
      tabBar={(props) => <AppTabBar {...props} />}
      screenLayout={({ children }) => <Suspense fallback={null}>{children}</Suspense>}
      screenOptions={({ route }) => ({
        header: () => <TabScreenHeader tabName={route.name} />,
        sceneStyle: { backgroundColor: background },
      })}
    >
      <Tab.Screen name="Billing" component={MissingTab} options={{ header: () => <BillingTabHeader /> }} />
      <Tab.Screen name="Orders" component={MissingTab} />
      <Tab.Screen name="Reports" component={MissingTab} />
      <Tab.Screen name="Settings" component={MissingTab} />
    </Tab.Navigator>
  );
}

/** Stands in for a tab whose screen isn't there yet. */
function MissingTab() {
  const { t } = useTranslation();
  const { name } = useRoute();
  return <MissingView title={t[`tab${name as MainTab}`]} />;
}
