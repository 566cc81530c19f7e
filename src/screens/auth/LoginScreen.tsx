/*
 * Opens the shared screen for signing in and registering under the 'Login' route, so it starts
 * with signing in.
 */
import type { NativeStackScreenProps } from '@react-navigation/native-stack';
import type { AuthStackParamList } from '@/screens/routes';
import { UnifiedAuthScreen } from './UnifiedAuthScreen';

export function LoginScreen(props: NativeStackScreenProps<AuthStackParamList, 'Login'>) {
  return <UnifiedAuthScreen {...props} />;
}
