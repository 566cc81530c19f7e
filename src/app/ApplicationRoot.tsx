import { DefaultTheme, NavigationContainer } from '@react-navigation/native';
import { QueryClientProvider } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { StatusBar } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { ToastHost } from '@/components/ToastHost';
import { useAppLockStore } from '@/domain/appLock/appLockStore';
import { installQrNotificationActionHandlers } from '@/domain/sync/notificationActions';
import { LanguageProvider } from '@/i18n';
import { DialogHost } from '@/platform/dialogs';
import { TouchArea } from '@/platform/TouchArea';
import { AppLockGate } from '@/screens/appLock/AppLockGate';
import { AppUpdateProvider } from '@/screens/appUpdate/AppUpdateProvider';
import { navigationRef } from '@/screens/navigationRef';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantIdOf } from '@/server/session/authUser';
import { Brand, Colors, ThemeProvider } from '@/theme';
import { AppErrorBoundary } from './AppErrorBoundary';
import { RootNavigator } from './navigation/RootNavigator';
import { watchTopPage } from './navigation/topPage';
import { StartStuck } from './StartStuck';
import { connectParts } from './startup/connectParts';
import { OrderSocketBridge } from './startup/OrderSocketBridge';
import { queryClient } from './startup/queryClient';
import { restoreAndPrefetch } from './startup/restoreAndPrefetch';
import { useAppLock } from './startup/useAppLock';
import { useDeviceWork } from './startup/useDeviceWork';
import { usePrinters } from './startup/usePrinters';
import { useSignedInServices } from './startup/useSignedInServices';
import { useStart } from './startup/useStart';

connectParts();

const navigationTheme = {
  ...DefaultTheme,
  colors: {
    ...DefaultTheme.colors,
    primary: Colors.primary,
    background: Colors.backgroundAlt,
    card: Colors.surface,
    text: Colors.textPrimary,
    border: Colors.border,
    notification: Colors.error,
  },
};

/** Announcements and notifications may name a screen that this user doesn't have. Then nothing happens. */
const ignoreUnknownScreen = () => {};

/** Mounts the app, and mounts it anew when the user tries again after a start that got stuck. */
export function ApplicationRoot() {
  const [attempt, setAttempt] = useState(1);
  return <App key={attempt} isRetry={attempt > 1} onTryAgain={() => setAttempt(attempt + 1)} />;
}

/**
 * The hooks here (printing, the session, the lock) must run whatever the screens do. The screens stand inside the
 * error boundary, so that they can fail without stopping the hooks.
 */
function App({ isRetry, onTryAgain }: { isRetry: boolean; onTryAgain: () => void }) {
  useAppLock();
  const { isReady, isStuck, onNavigationReady } = useStart();
  const isSignedIn = useAuthStore((store) => store.isAuthenticated);
  const restaurantId = useAuthStore(({ user }) => restaurantIdOf(user));
  const isLocked = useAppLockStore((store) => store.locked);
  useEffect(() => {
    if (isSignedIn && restaurantId) restoreAndPrefetch(restaurantId);
  }, [isSignedIn, restaurantId]);
  usePrinters(isReady, isSignedIn);
  useEffect(() => (isReady ? installQrNotificationActionHandlers() : undefined), [isReady]);
  useSignedInServices(isReady, isSignedIn);
  useDeviceWork(isReady, isSignedIn);

  return (
    <SafeAreaProvider>
      <QueryClientProvider client={queryClient}>
        <AppUpdateProvider>
          <AppErrorBoundary surface="root">
            <ThemeProvider>
              {/* Outside `isReady`, so that the user's language is known when the first screen is drawn. */}
              <LanguageProvider>
                {(isStuck || (isRetry && !isReady)) && <StartStuck onTryAgain={onTryAgain} />}
                {isReady && (
                  <>
                    <StatusBar barStyle="light-content" backgroundColor={Brand.primaryDark} />
                    <OrderSocketBridge />
                    <TouchArea>
                      <NavigationContainer
                        // A new container at each sign-in and sign-out. Otherwise a page that both navigators have,
                        // such as the privacy policy, would stay open.
                        key={String(isSignedIn)}
                        ref={navigationRef}
                        theme={navigationTheme}
                        onReady={onNavigationReady}
                        onStateChange={watchTopPage}
                        onUnhandledAction={ignoreUnknownScreen}
                        documentTitle={{ enabled: false }}
                      >
                        <RootNavigator />
                      </NavigationContainer>
                      <ToastHost />
                    </TouchArea>
                    <AppLockGate />
                    <DialogHost waits={isLocked} />
                  </>
                )}
              </LanguageProvider>
            </ThemeProvider>
          </AppErrorBoundary>
        </AppUpdateProvider>
      </QueryClientProvider>
    </SafeAreaProvider>
  );
}
