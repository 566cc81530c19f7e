import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { useEffect } from 'react';
import { useTranslation } from '@/i18n';
import type { RouteOf } from '@/screens/areaRoutes';
import { preloadScreens } from '@/screens/lazyScreen';
import type { AppStackParamList } from '@/screens/routes';
import { useThemeColors } from '@/theme';
import { MainTabNavigator } from './MainTabNavigator';
import { MissingScreen } from './MissingScreen';
import { type HeaderRoute, screens } from './screens';

const Stack = createNativeStackNavigator<AppStackParamList>();

const routes = Object.entries(screens) as [HeaderRoute, RouteOf][];

/** The screens of the signed-in app: the tabs, and whatever opens above them. */
export function AppStackNavigator() {
  const colors = useThemeColors();
  const { t } = useTranslation();
  useEffect(preloadScreens, []);
  return (
    <Stack.Navigator
      screenOptions={{
        headerBackTitle: t.navBack,
        headerStyle: { backgroundColor: colors.surface },
        headerTintColor: colors.primary,
        headerTitleStyle: { fontSize: 17, fontWeight: '800', color: colors.textPrimary },
        headerShadowVisible: false,
        contentStyle: { backgroundColor: colors.backgroundAlt },
      }}
    >
      <Stack.Screen name="Main" component={MainTabNavigator} options={{ headerShown: false }} />
      {routes.map(([name, { title, screen = MissingScreen }]) => (
        <Stack.Screen
          key={name}
          name={name}
          component={screen}
          options={({ route }) => ({ title: title(t, route.params) })}
        />
      ))}
    </Stack.Navigator>
  );
}
