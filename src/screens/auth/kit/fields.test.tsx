/*
 * Checks what the app makes of typed text: the mobile field's digits and grouping, the strength
 * meter's label and bar, and the name read for a sign-in.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { readSignInName } from '@/screens/auth/emailRule';
import { PasswordStrengthIndicator } from '@/screens/auth/signUp/PasswordStrengthIndicator';
import { PremiumPhoneInput } from './PremiumPhoneInput';

/**
 * Stores the digits and drops the display text, so the grouping that the test sees comes from the
 * field's own formatting of `value`.
 */
function MobileField({ onDigits }: { onDigits: (digits: string) => void }) {
  const [value, setValue] = useState('');
  return (
    <PremiumPhoneInput
      value={value}
      onChangeText={(_display, digits) => {
        onDigits(digits);
        setValue(digits);
      }}
    />
  );
}

// In the third row the letters go, which leaves twelve digits, and the last two are cut off.
test.each([
  ['98765', '98765', '98765'],
  ['987654', '987654', '98765 4'],
  ['98a76b54321012', '9876543210', '98765 43210'],
  // As it is pasted, or filled in by the device.
  ['+91 98765 43210', '9876543210', '98765 43210'],
  ['098765 43210', '9876543210', '98765 43210'],
  // A number may begin with the digits of the country code.
  ['91234 56789', '9123456789', '91234 56789'],
])('the mobile field takes %s as %s and shows %s', (typed, digits, shown) => {
  const onDigits = jest.fn();
  render(<MobileField onDigits={onDigits} />);
  const field = screen.getByLabelText('Mobile number');
  fireEvent.changeText(field, typed);
  expect(onDigits).toHaveBeenCalledWith(digits);
  expect(field.props.value).toBe(shown);
});

// Each rule met is worth a quarter here: "Abcdefgh" has the length and both cases but no number,
// so 75%. "!!!" meets none and still shows a sliver.
test.each([
  ['abc', 'Weak', '25%'],
  ['abcdefgh', 'Weak', '50%'],
  ['Abcdefgh', 'Medium', '75%'],
  ['Abcdefg1', 'Strong', '100%'],
  ['!!!', 'enter password', '8%'],
])('the strength of "%s" reads %s', (password, level, width) => {
  render(<PasswordStrengthIndicator password={password} compact />);
  screen.getByLabelText(`Password strength: ${level}`);
  expect(JSON.stringify(screen.toJSON())).toContain(`"width":"${width}"`);
});

// An empty name means that the text is neither an address nor a mobile number.
test.each([
  [' owner@spice.test ', 'owner@spice.test'],
  // Kitchen staff sign in with their mobile number.
  ['90000 00207', '9000000207'],
  ['+91 9000000207', '9000000207'],
  ['owner@spice', ''],
  ['cook 9000000207', ''],
])('%j signs in as "%s"', (typed, name) => {
  expect(readSignInName(typed)).toBe(name);
});
