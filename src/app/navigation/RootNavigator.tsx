import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AnnouncementHost } from '@/screens/announcements/AnnouncementHost';
import { KitchenStaffHomeScreen } from '@/screens/kitchen/KitchenStaffHomeScreen';
import { PrinterOnboardingHost } from '@/screens/printing/PrinterOnboardingHost';
import { useAuthStore } from '@/server/session/authStore';
import { isKitchenStaffUser } from '@/server/session/roles';
import { Brand } from '@/theme';
import { AppErrorBoundary } from '../AppErrorBoundary';
import { AppStackNavigator } from './AppStackNavigator';
import { AuthStackNavigator } from './AuthStackNavigator';

/** Chooses the screens by who is signed in: nobody, kitchen staff, or anybody else. */
export function RootNavigator() {
  const isSignedIn = useAuthStore((store) => store.isAuthenticated);
  const isCook = useAuthStore(({ user }) => isKitchenStaffUser(user));
  if (!isSignedIn) return <AuthStackNavigator />;
  return (
    <>
      {isCook ? <KitchenStaffHomeScreen /> : <AppStackNavigator />}
      <StatusBarGround />
      <AppErrorBoundary surface="announcement" isExtra>
        <AnnouncementHost />
      </AppErrorBoundary>
      <PrinterOnboardingHost />
    </>
  );
}

/** A dark bar behind Android's status bar, whose icons are white in the signed-in app. The screens reach under it. */
function StatusBarGround() {
  const { top } = useSafeAreaInsets();
  return (
    <View
      style={{
        position: 'absolute',
        top: 0,
        left: 0,
        right: 0,
        height: top,
        pointerEvents: 'none',
        backgroundColor: Brand.primaryDark,
      }}
    />
  );
}
