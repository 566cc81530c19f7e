/*
 * Wraps the general text field for passwords: one local flag drives the hidden text, the eye and
 * its spoken label together. The caller's props are spread first, so the fixed ones after them
 * win.
 */
import { type ComponentProps, useState } from 'react';
import { AnimatedPasswordEye } from './AnimatedPasswordEye';
import { PremiumInputField } from './PremiumInputField';

/** A password, which the eye at the field's end makes readable. */
export function PasswordField(field: Omit<ComponentProps<typeof PremiumInputField>, 'label'>) {
  const [isRevealed, setRevealed] = useState(false);
  return (
    <PremiumInputField
      {...field}
      label="Password"
      secureTextEntry={!isRevealed}
      autoCapitalize="none"
      autoCorrect={false}
      rightAccessory={<AnimatedPasswordEye revealed={isRevealed} />}
      rightAccessoryLabel={isRevealed ? 'Hide password' : 'Show password'}
      onPressRightAccessory={() => setRevealed(!isRevealed)}
    />
  );
}
