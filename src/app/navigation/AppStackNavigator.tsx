import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { type ComponentType, Suspense, useEffect } from 'react';
import { useTranslation } from '@/i18n';
import { preloadScreens } from '@/screens/lazyScreen';
import type { AppStackParamList } from '@/screens/routes';
import { useThemeColors } from '@/theme';
import { MainTabNavigator } from './MainTabNavigator';
import { MissingScreen } from './MissingScreen';
import { screens } from './screens';
import { type HeaderRoute, screenTitles } from './screenTitles';

const Stack = createNativeStackNavigator<AppStackParamList>();

const headerRoutes = Object.keys(screenTitles) as HeaderRoute[];
const titles = screenTitles as Record<HeaderRoute, (t: unknown, params: unknown) => string>;
const components = screens as Partial<Record<HeaderRoute, ComponentType>>;

/** The screens of the signed-in app: the tabs, and whatever opens above them. */
export function AppStackNavigator() {
  const colors = useThemeColors();
  const { t } = useTranslation();
  useEffect(preloadScreens, []);
  return (
    <Stack.Navigator
      screenLayout={({ children }) => <Suspense fallback={null}>{children}</Suspense>}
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
      {headerRoutes.map((name) => (
        <Stack.Screen
          key={name}
          name={name}
          component={components[name] ?? MissingScreen}
          options={({ route }) => ({ title: titles[name](t, route.params) })}
        />
      ))}
    </Stack.Navigator>
  );
}
