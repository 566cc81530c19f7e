import { type ComponentProps, useState } from 'react';
import { AnimatedPasswordEye } from './AnimatedPasswordEye';
import { PremiumInputField } from './PremiumInputField';

/** A field whose text the eye at its end reveals. */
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
