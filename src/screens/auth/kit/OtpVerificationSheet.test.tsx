/*
 * Tests the sheet in two ways: joined to the real reset hook, with phone sign-in and two server
 * calls replaced, and alone with props made by hand. The first test walks through a whole reset,
 * wrong input included. The second replays edits of the code and looks at what was submitted
 * automatically. Both run on fake timers.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { phoneAuth } from '@/platform/phoneAuth';
import { sandbox } from '@/platform/sandbox';
import { usePhonePasswordReset } from '@/screens/auth/signIn/usePhonePasswordReset';
import { authAPI } from '@/server/session/api';
import { renderInApp } from '@/testing/renderInApp';
import { OtpVerificationSheet, type OtpVerificationSheetProps } from './OtpVerificationSheet';

function Reset() {
  const reset = usePhonePasswordReset({ isBusy: false, onPhoneDigits: () => {} });
  // `visible` stands after the spread, so the sheet is open whatever the hook returns.
  return <OtpVerificationSheet {...reset} visible />;
}

/**
 * The async `act` lets promises started by the press settle before the screen is read.
 */
const press = (name: string) => act(async () => fireEvent.press(screen.getByRole('button', { name })));
const type = (label: string, text: string) => fireEvent.changeText(screen.getByLabelText(label), text);

beforeEach(() => {
  jest.useFakeTimers();
  sandbox.reset();
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test('a new password by phone: number, code, password', async () => {
  jest.replaceProperty(phoneAuth, 'diagnostics', {
    getPlayServicesStatus: async () => ({ isAvailable: true, statusMessage: '' }),
  });
  const user = { phoneNumber: '+919876543210', getIdToken: async () => 'token' };
  // The first confirmation fails and later ones succeed, so one code serves for the error and for
  // the full run.
  const confirm = jest.fn().mockRejectedValueOnce(new Error('Wrong code')).mockResolvedValue({ user });
  jest.spyOn(phoneAuth, 'signInWithPhone').mockResolvedValue({ confirm });
  const verify = jest.spyOn(authAPI, 'firebasePasswordResetVerify');
  verify.mockResolvedValue({ data: { resetToken: 'reset' } } as never);
  const setPassword = jest.spyOn(authAPI, 'resetPasswordOtp').mockResolvedValue({ data: {} } as never);

  await renderInApp(<Reset />);
  await press('Send OTP');
  expect(screen.getByText('Enter a valid 10-digit mobile number.')).toBeTruthy();
  type('Mobile number', '98765 43210');
  await press('Send OTP');
  expect(screen.getByText('OTP sent to +91 ••••••10')).toBeTruthy();

  expect(screen.getByRole('button', { name: 'Resend in 30s', disabled: true })).toBeTruthy();
  // Thirty steps of one second take the countdown to 0, with a render after each.
  for (let second = 0; second < 30; second += 1) act(() => jest.advanceTimersByTime(1000));
  await press('Resend code');
  // The wait doesn't begin again after a resend, because the link stays mounted with its counter
  // at 0.
  expect(screen.getByRole('button', { name: 'Resend code' })).toBeTruthy();

  type('One time password', '12345');
  expect(screen.getByRole('button', { name: 'Reset password', disabled: true })).toBeTruthy();
  type('One time password', '123456');
  type('New password', 'Dosa1234');
  // One character short. The single rejection is still unused when 'Wrong code' appears further
  // down, so this press confirmed no code.
  type('Confirm password', 'Dosa123');
  await press('Reset password');
  expect(screen.getByText('Passwords do not match.')).toBeTruthy();
  type('Confirm password', 'Dosa1234');
  await press('Reset password');
  expect(screen.getByText('Wrong code')).toBeTruthy();
  // Nothing is typed again before this press: the code and the passwords must survive the error.
  await press('Reset password');

  expect(setPassword).toHaveBeenCalledWith({ resetToken: 'reset', newPassword: 'Dosa1234' });
  expect(sandbox.calls).toContainEqual(
    expect.objectContaining({ name: 'dialogs.alert', args: expect.arrayContaining(['Password reset']) }),
  );
  expect(screen.getByRole('button', { name: 'Send OTP' })).toBeTruthy();
});

test('at sign-up a code submits itself, again after a digit was corrected', async () => {
  const onAutoSubmitCode = jest.fn();
  const props = {
    visible: true,
    purpose: 'signup',
    phone: '',
    phase: 'idle',
    codeSent: true,
    // Does nothing, because the `rerender` calls play the parent and pass the code back in.
    onCodeChange: () => {},
  };
  const sheet = (code: string) => (
    <OtpVerificationSheet
      {...(props as unknown as OtpVerificationSheetProps)}
      code={code}
      onAutoSubmitCode={onAutoSubmitCode}
    />
  );
  await renderInApp(sheet(''));
  type('One time password', '123456');
  screen.rerender(sheet('123456'));
  type('One time password', '12345');
  // Puts five digits on show, without which the next '123456' would equal the current code and not
  // be submitted.
  screen.rerender(sheet('12345'));
  type('One time password', '123456');
  expect(onAutoSubmitCode.mock.calls).toEqual([['123456'], ['123456']]);
});
