/*
 * Builds the stack of the signed-in app from the table `screens`, with the tabs as its first page.
 * An entry gives the component, a function for the title and, where needed, a gate. The title is
 * worked out from the language and the route's parameters, so it follows both. A gate is put
 * around the screen as its layout, where `Gated` asks the user's rights; an entry without a gate
 * gets no layout.
 */
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { type ReactElement, useEffect } from 'react';
import type { AccessDeniedProps } from '@/components/AccessDeniedAdmin';
import { AccessGate } from '@/components/AccessGate';
import { useTranslation } from '@/i18n';
import type { Gate, RouteOf } from '@/screens/areaRoutes';
import { preloadScreens } from '@/screens/lazyScreen';
import type { AppStackParamList } from '@/screens/routes';
import { type HeaderRoute, screens } from '@/screens/screens';
import { useAuthStore } from '@/server/session/authStore';
import { Colors } from '@/theme';
import { MainTabNavigator } from './MainTabNavigator';

const Stack = createNativeStackNavigator<AppStackParamList>();

/**
 * `Object.entries` widens the keys to plain strings; the cast restores the route names that
 * `Stack.Screen` asks for. The list is made once, as the table doesn't change while the app runs.
 */
const routes = Object.entries(screens) as [HeaderRoute, RouteOf][];

/** The screens of the signed-in app: the tabs, and whatever opens above them. */
export function AppStackNavigator() {
  const { t } = useTranslation();
  // An effect runs after the first drawing is committed, so preloading doesn't delay that drawing.
  // The empty list keeps it to once per mount.
  useEffect(preloadScreens, []);
  return (
    <Stack.Navigator
      screenOptions={{
        headerBackTitle: t.navBack,
        headerStyle: { backgroundColor: Colors.surface },
        headerTintColor: Colors.primary,
        headerTitleStyle: { fontSize: 17, fontWeight: '800', color: Colors.textPrimary },
        headerShadowVisible: false,
        contentStyle: { backgroundColor: Colors.backgroundAlt },
      }}
    >
      <Stack.Screen name="Main" component={MainTabNavigator} options={{ headerShown: false }} />
      {routes.map(([name, { title, screen, gate }]) => (
        <Stack.Screen
          key={name}
          name={name}
          component={screen}
          layout={gate && ((props) => <Gated {...props} gate={gate} />)}
          options={({ route }) => ({ title: title(t, route.params) })}
        />
      ))}
    </Stack.Navigator>
  );
}

/**
 * The stack hands `navigation` and `children` to a layout; `gate` is added from the table.
 */
interface GatedProps extends Pick<AccessDeniedProps, 'navigation'> {
  gate: Gate;
  children: ReactElement;
}

function Gated({ gate, navigation, children }: GatedProps) {
  const { t } = useTranslation();
  // Selects the answer rather than the user, so other changes of the user don't redraw the gate.
  // When a role changes, the open screen is allowed or refused on the spot.
  const isAllowed = useAuthStore(({ user }) => gate.allows(user));
  return (
    <AccessGate allowed={isAllowed} navigation={navigation} title={gate.title(t)}>
      {children}
    </AccessGate>
  );
}
