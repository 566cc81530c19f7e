/*
 * Lays out one step of the registration: the way back, the progress, the step's fields and the
 * button. The step picks the fields and the button's texts from two tables, while typed values,
 * mistakes and handlers come from the signup object of the caller. Typing goes through change; the
 * button and the keyboard key of a step's last field both call onContinue, which decides whether
 * the step may be left. No typed text is held here, so a step that is shown again gets its values
 * back.
 */
import { useRef } from 'react';
import { type TextInput, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { isEmail } from '@/screens/auth/emailRule';
import { AuthPremiumPrimaryButton } from '@/screens/auth/kit/AuthPremiumPrimaryButton';
import { AuthTextLink } from '@/screens/auth/kit/AuthTextLink';
import { authStyles } from '@/screens/auth/kit/authStyles';
import { PasswordField } from '@/screens/auth/kit/PasswordField';
import { PremiumInputField } from '@/screens/auth/kit/PremiumInputField';
import { PremiumPhoneInput } from '@/screens/auth/kit/PremiumPhoneInput';
import { AuthPremiumColors } from '@/screens/auth/kit/palette';
import { SwitchLine } from '@/screens/auth/kit/SwitchLine';
import { useAuthStore } from '@/server/session/authStore';
import { OnboardingStepper, type SignupStep } from './OnboardingStepper';
import { PasswordStrengthIndicator } from './PasswordStrengthIndicator';
import type { useSignup } from './useSignup';

interface Props {
  step: SignupStep;
  /**
   * The caller runs useSignup and passes its result, so what was typed outlives the fields, which
   * are replaced at each step.
   */
  signup: ReturnType<typeof useSignup>;
  onBack: () => void;
  onSignIn: () => void;
}

/**
 * Keyed by step like stepFields; a new step needs an entry in both tables for the lookups to
 * type-check.
 */
const buttons = {
  1: { label: 'Continue', loadingLabel: 'Continuing…', accessibilityLabel: 'Continue signup' },
  2: { label: 'Continue', loadingLabel: 'Continuing…', accessibilityLabel: 'Continue to account setup' },
  3: { label: 'Continue', loadingLabel: 'Continuing…', accessibilityLabel: 'Continue to password' },
  4: { label: 'Create account', loadingLabel: 'Creating account…', accessibilityLabel: 'Create account' },
};

export function SignupForm({ step, signup, onBack, onSignIn }: Props) {
  // The same flag makes onContinue return early. While it is set the back link is disabled too, so
  // that link can't change the step during a request.
  const loading = useAuthStore((store) => store.loading);
  // The name is capitalised because JSX takes a lower-case tag for a built-in element. Each step
  // has a different component, so a change of step mounts new fields, and autoFocus acts again on
  // steps 2 to 4.
  const Fields = stepFields[step];
  return (
    <>
      {step > 1 && (
        <View style={authStyles.backStepRow}>
          <AuthTextLink
            label="Back"
            icon={<Icon name="chevron-back" size={18} color={AuthPremiumColors.bodyMuted} />}
            disabled={loading}
            onPress={onBack}
            textStyle={authStyles.backLinkText}
          />
        </View>
      )}
      <OnboardingStepper step={step} />
      <View style={authStyles.formFlow}>
        <Fields {...signup} />
      </View>
      <View style={authStyles.ctaWrap}>
        <AuthPremiumPrimaryButton {...buttons[step]} loading={loading} onPress={signup.onContinue} />
      </View>
      {step === 1 && <SwitchLine question="Already have an account?" answer="Sign In" onPress={onSignIn} />}
    </>
  );
}

type FieldsProps = Props['signup'];

/**
 * With submitBehavior "submit" the field keeps its focus when the key is pressed. If onContinue
 * finds a mistake, the user can go on typing with the keyboard still open.
 */
function RestaurantField({ fields, errors, change, onContinue }: FieldsProps) {
  return (
    <PremiumInputField
      label="Restaurant name"
      value={fields.restaurantName}
      onChangeText={change('restaurantName')}
      error={errors.restaurantName}
      placeholder="Spice Garden"
      autoCapitalize="words"
      autoComplete="organization"
      returnKeyType="next"
      submitBehavior="submit"
      onSubmitEditing={onContinue}
    />
  );
}

/**
 * The input reports the displayed text and the digits, and only the digits are stored. The rule
 * for this step wants a length of exactly 10, which a spaced text such as "98765 43210" with its
 * 11 characters would miss.
 */
function MobileField({ fields, errors, change, onContinue }: FieldsProps) {
  const loading = useAuthStore((store) => store.loading);
  return (
    <PremiumPhoneInput
      label="Mobile number"
      value={fields.mobile}
      onChangeText={(_display, digits) => change('mobile')(digits)}
      error={errors.mobile}
      editable={!loading}
      autoFocus
      onSubmitEditing={onContinue}
    />
  );
}

/**
 * The email is marked as good once its trimmed text passes isEmail and no mistake is noted for it.
 * Typing clears the noted mistake, so the mark can return before the next check.
 */
function OwnerFields({ fields, errors, change, onContinue }: FieldsProps) {
  // Lets the keyboard key of the name move the focus to the email, so that only the second field
  // tries to end the step.
  const emailField = useRef<TextInput>(null);
  return (
    <>
      <PremiumInputField
        label="Owner name"
        value={fields.ownerName}
        onChangeText={change('ownerName')}
        error={errors.ownerName}
        placeholder="Your full name"
        autoFocus
        autoCapitalize="words"
        autoComplete="name"
        textContentType="name"
        returnKeyType="next"
        submitBehavior="submit"
        onSubmitEditing={() => emailField.current?.focus()}
      />
      <PremiumInputField
        ref={emailField}
        label="Business email"
        value={fields.email}
        onChangeText={change('email')}
        error={errors.email}
        success={!errors.email && isEmail(fields.email.trim())}
        placeholder="owner@restaurant.com"
        keyboardType="email-address"
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="email"
        textContentType="emailAddress"
        returnKeyType="next"
        submitBehavior="submit"
        onSubmitEditing={onContinue}
      />
    </>
  );
}

/**
 * The error shown here isn't always about the password. When the registration fails, useSignup
 * puts the server's message under this field, since this is the step from which the request is
 * sent.
 */
function NewPasswordField({ fields, errors, change, onContinue }: FieldsProps) {
  return (
    <>
      <PasswordField
        value={fields.password}
        onChangeText={change('password')}
        error={errors.password}
        placeholder="Create a strong password"
        autoFocus
        autoComplete="new-password"
        textContentType="newPassword"
        returnKeyType="go"
        onSubmitEditing={onContinue}
        compact
      />
      <PasswordStrengthIndicator password={fields.password} compact />
    </>
  );
}

/**
 * SignupForm reads this table while rendering, when the module has already been evaluated, so it
 * can stand below its user. The components must keep their identity: if they were created during a
 * render, the fields would be mounted anew each time and lose their focus.
 */
const stepFields = { 1: RestaurantField, 2: MobileField, 3: OwnerFields, 4: NewPasswordField };
