import type { NativeStackScreenProps } from '@react-navigation/native-stack';
import type { AuthStackParamList } from '@/screens/routes';
import { UnifiedAuthScreen } from './UnifiedAuthScreen';

/** The sign-in screen on its other face: it looks at the route's name. */
export function SignupScreen(props: NativeStackScreenProps<AuthStackParamList, 'Signup'>) {
  return <UnifiedAuthScreen {...props} />;
}
