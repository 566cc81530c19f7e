/*
 * Offers sign-in, sign-up and the two legal documents to somebody without a session. Login and
 * Signup are two routes to one component. Headers are off for the whole stack, and the documents
 * turn theirs on again, with a translated title and a way back. They also get `besideCamera` as
 * their layout.
 */
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import type { ReactElement } from 'react';
import { SafeAreaView } from 'react-native-safe-area-context';
import { useTranslation } from '@/i18n';
import { UnifiedAuthScreen } from '@/screens/auth/UnifiedAuthScreen';
import { PrivacyPolicyScreen } from '@/screens/legal/PrivacyPolicyScreen';
import { TermsOfServiceScreen } from '@/screens/legal/TermsOfServiceScreen';
import type { AuthStackParamList } from '@/screens/routes';

/**
 * The type ties the names of the screens below to `AuthStackParamList`, so a misspelt route
 * doesn't compile.
 */
const Stack = createNativeStackNavigator<AuthStackParamList>();

/** Keeps a document clear of a camera at the side of the screen. The sign-in page sees to that itself. */
const besideCamera = ({ children }: { children: ReactElement }) => (
  <SafeAreaView edges={['left', 'right']} style={{ flex: 1 }}>
    {children}
  </SafeAreaView>
);

/** The screens of somebody who isn't signed in. */
export function AuthStackNavigator() {
  const { t } = useTranslation();
  // No initial route is named, so the stack opens with the first screen listed, Login. Keep it
  // first.
  return (
    <Stack.Navigator
      screenOptions={{
        headerShown: false,
        animation: 'slide_from_right',
        contentStyle: { backgroundColor: 'transparent' },
      }}
    >
      <Stack.Screen name="Login" component={UnifiedAuthScreen} />
      <Stack.Screen name="Signup" component={UnifiedAuthScreen} />
      <Stack.Screen
        name="PrivacyPolicy"
        component={PrivacyPolicyScreen}
        layout={besideCamera}
        options={{ headerShown: true, title: t.privacyPolicy }}
      />
      <Stack.Screen
        name="TermsOfService"
        component={TermsOfServiceScreen}
        layout={besideCamera}
        options={{ headerShown: true, title: t.termsOfServiceTitle }}
      />
    </Stack.Navigator>
  );
}
