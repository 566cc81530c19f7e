/*
 * Lays out the sign-in form, from the name and password fields to the links and the button. It
 * keeps no text itself: values, errors and the submit handler come from the parent's `signIn`, the
 * loading flag from the auth store, and the reset from its own hook. The keyboard leads from the
 * first field to the password and submits from there with the same handler as the button.
 */
import { useRef } from 'react';
import { type TextInput, View } from 'react-native';
import { readSignInName } from '@/screens/auth/emailRule';
import { AuthPremiumPrimaryButton } from '@/screens/auth/kit/AuthPremiumPrimaryButton';
import { AuthTextLink } from '@/screens/auth/kit/AuthTextLink';
import { authStyles } from '@/screens/auth/kit/authStyles';
import { PasswordField } from '@/screens/auth/kit/PasswordField';
import { PremiumInputField } from '@/screens/auth/kit/PremiumInputField';
import { SwitchLine } from '@/screens/auth/kit/SwitchLine';
import { useAuthStore } from '@/server/session/authStore';
import { usePasswordReset } from './usePasswordReset';
import type { useSignIn } from './useSignIn';

interface Props {
  /**
   * Created by the parent, so the typed text doesn't depend on this form staying mounted.
   */
  signIn: ReturnType<typeof useSignIn>;
  onCreateAccount: () => void;
}

export function SignInForm({ signIn, onCreateAccount }: Props) {
  // `change` takes a field's name and returns the handler for that field. `email` may hold a
  // mobile number as well.
  const { email, password, errors, change, onLoginSubmit } = signIn;
  const loading = useAuthStore((store) => store.loading);
  const { isSending, onForgotPassword } = usePasswordReset();
  // Reaches the native input through two components, `PasswordField` and `PremiumInputField`,
  // which both pass `ref` on with their other props.
  const passwordField = useRef<TextInput>(null);

  // `submitBehavior="submit"` keeps the first field from losing focus on submit, so the keyboard
  // stays up while the focus moves to the password.
  return (
    <>
      <View style={authStyles.formFlowSignIn}>
        <PremiumInputField
          label="Email"
          value={email}
          onChangeText={change('email')}
          error={errors.email}
          success={!errors.email && readSignInName(email) !== ''}
          placeholder="E-mail or mobile number"
          keyboardType="email-address"
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="username"
          textContentType="username"
          returnKeyType="next"
          submitBehavior="submit"
          onSubmitEditing={() => passwordField.current?.focus()}
        />
        <PasswordField
          ref={passwordField}
          value={password}
          onChangeText={change('password')}
          error={errors.password}
          placeholder="Your password"
          autoComplete="current-password"
          textContentType="password"
          returnKeyType="go"
          onSubmitEditing={onLoginSubmit}
        />
        <View style={authStyles.forgotRow}>
          <AuthTextLink
            label={isSending ? 'Sending reset link…' : 'Forgot password?'}
            disabled={isSending}
            onPress={() => onForgotPassword(email)}
            style={authStyles.forgotPress}
            textStyle={authStyles.forgotText}
          />
        </View>
      </View>
      <View style={authStyles.ctaWrap}>
        <AuthPremiumPrimaryButton
          label="Sign In"
          loadingLabel="Signing in…"
          accessibilityLabel="Sign In"
          loading={loading}
          onPress={onLoginSubmit}
        />
      </View>
      <SwitchLine question="Don't have an account?" answer="Create Account" onPress={onCreateAccount} />
    </>
  );
}
