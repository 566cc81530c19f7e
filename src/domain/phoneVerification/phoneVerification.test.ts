/*
 * Tests both ways of proving a phone number, by the verification service and by the restaurant
 * server, and the memory for the last number. The platform and the server's API are replaced by
 * spies, so no SMS is sent. `onDevice` sets what the diagnostics report, and the tests check both
 * the text the user gets and whether the service was called at all. Spies and replaced properties
 * are restored after each test.
 */
import {
  confirmFirebaseOtp,
  loadRememberedPhoneDigits,
  saveRememberedPhoneDigits,
  sendFirebaseOtp,
  sendServerForgotPasswordOtp,
  sendServerRegistrationOtp,
  verifyServerForgotPasswordOtp,
} from '@/domain/phoneVerification';
import { phoneAuth } from '@/platform/phoneAuth';
import { sandbox } from '@/platform/sandbox';
import type { PhoneConfirmation, PhoneDiagnostics } from '@/platform/types';
import { authAPI } from '@/server/session/api';
import { classifyFirebaseOtpError } from './otpErrors';

/**
 * A device that passes each preflight check. The cases below spread it and spoil one answer, so
 * that a refusal can come from that answer alone.
 */
const healthy: PhoneDiagnostics = {
  isLikelyEmulator: async () => false,
  getPlayServicesStatus: async () => ({ isAvailable: true, statusMessage: 'SUCCESS' }),
  getShaRegistrationStatus: async () => ({ canUseInAppOtp: true }),
};

/**
 * Returns the spy on sending, so that a test can see whether a code was requested, and for which
 * number. Must be called before `sendFirebaseOtp`, which reads the diagnostics when it runs.
 */
function onDevice(diagnostics: PhoneDiagnostics) {
  jest.replaceProperty(phoneAuth, 'diagnostics', diagnostics);
  return jest.spyOn(phoneAuth, 'signInWithPhone').mockResolvedValue({ confirm: async () => null });
}

beforeEach(() => sandbox.reset());
afterEach(() => jest.restoreAllMocks());

describe('a code by the verification service', () => {
  test('goes to the number in international form', async () => {
    const signIn = onDevice(healthy);
    await sendFirebaseOtp('098765 43210');
    expect(signIn).toHaveBeenCalledWith('+919876543210');
  });

  test.each<[string, string, PhoneDiagnostics, RegExp]>([
    ['half a number', '98765', healthy, /valid 10-digit/],
    ['an emulator, before anything else', '9876543210', { isLikelyEmulator: async () => true }, /emulator —/],
    [
      'outdated services',
      '9876543210',
      {
        ...healthy,
        // This status message picks the text about updating; another one would give the text that
        // Play Services are required.
        getPlayServicesStatus: async () => ({
          isAvailable: false,
          statusMessage: 'SERVICE_VERSION_UPDATE_REQUIRED',
        }),
      },
      /update Google Play Services/,
    ],
    [
      'an unregistered build',
      '9876543210',
      {
        ...healthy,
        // The server-side hint wins over the built-in text. The pattern is anchored at both ends
        // to show that nothing is added to it on the way to the user.
        getShaRegistrationStatus: async () => ({ canUseInAppOtp: false, remediation: 'Reinstall.' }),
      },
      /^Reinstall\.$/,
    ],
    ['a build without phone verification', '9876543210', {}, /requires a native Android build/],
  ])('is not sent with %s', async (_, mobile, diagnostics, message) => {
    const signIn = onDevice(diagnostics);
    await expect(sendFirebaseOtp(mobile)).rejects.toThrow(message);
    // A refusal must come before the request: the right error text alone wouldn't show that no SMS
    // went out.
    expect(signIn).not.toHaveBeenCalled();
  });

  test('proves the number with its six digits', async () => {
    // Gives "token" only when asked for a fresh one, so the result below proves the forced
    // renewal. The null number must come out as ''.
    const user = { phoneNumber: null, getIdToken: async (fresh: boolean) => (fresh ? 'token' : 'old') };
    const confirm = jest.fn(async () => ({ user }));
    // "12 345" has five digits and is refused before the service is asked; "123 456" below loses
    // its space and passes.
    await expect(confirmFirebaseOtp({ confirm }, '12 345')).rejects.toThrow('Enter the 6-digit OTP.');
    expect(confirm).not.toHaveBeenCalled();
    expect(await confirmFirebaseOtp({ confirm }, '123 456')).toEqual({ idToken: 'token', phoneNumber: '' });
    expect(confirm).toHaveBeenCalledWith('123456');

    // The service may answer without a user and without an error. That counts as a failure too.
    const nobody: PhoneConfirmation = { confirm: async () => null };
    await expect(confirmFirebaseOtp(nobody, '123456')).rejects.toThrow(/request a new OTP/);
  });
});

// Rows with "unknown" have no code in their text and are recognised by wording or not at all. One
// row is a bare string, since not everything thrown is an `Error`.
test.each([
  [new Error('[auth/too-many-requests] Blocked'), 'auth/too-many-requests', /wait a few minutes/],
  [new Error('play_integrity_token missing'), 'unknown', /temporarily unavailable/],
  ['auth/invalid-phone-number: short', 'auth/invalid-phone-number', /valid 10-digit/],
  [new Error('Opened a Browser'), 'unknown', /^Browser verification is disabled in Tavolex\./],
  [new Error('Firebase: internal error'), 'unknown', /^OTP service: internal error$/],
  [new Error(''), 'unknown', /^Could not send OTP/],
])('%p is told as %p', (error, code, message) => {
  expect(classifyFirebaseOtpError(error)).toMatchObject({
    code,
    userMessage: expect.stringMatching(message),
  });
});

describe('a code by the restaurant server', () => {
  // `never` fits every reply type, so a test can give just the members it needs.
  const reply = (data: unknown) => ({ data }) as never;
  // The country code and the spaces around the email are there on purpose: the request below must
  // go out without them.
  const form = {
    fullName: 'Asha',
    restaurantName: 'Dosa House',
    mobile: '+91 9876543210',
    email: ' a@b.in ',
    password: 'Secret123',
  };

  test('at sign-up names the account, and fails when no channel took it', async () => {
    const register = jest.spyOn(authAPI, 'registerOtp');
    register.mockResolvedValueOnce(
      reply({ userId: 7, deliveryChannels: { sms: true }, deliveryWarning: '' }),
    );
    // The numeric id 7 comes back as the text "7". `toEqual` passes over undefined members, so the
    // empty delivery warning need not be listed.
    expect(await sendServerRegistrationOtp(form)).toEqual({
      ref: { kind: 'registration', userId: '7' },
      message: 'Enter the 6-digit code sent to your mobile.',
      phoneE164: '+919876543210',
    });
    expect(register).toHaveBeenCalledWith({
      ...form,
      mobile: '9876543210',
      email: 'a@b.in',
      confirmPassword: 'Secret123',
      otpDelivery: 'server_sms',
    });
    // An id without any delivery channel is still a failure, and the server's own message is the
    // reason given.
    register.mockResolvedValueOnce(reply({ userId: 7, message: 'SMS is down.' }));
    await expect(sendServerRegistrationOtp(form)).rejects.toThrow('SMS is down.');
  });

  test('for a new password tells nobody whether the account exists', async () => {
    // An empty reply has no challenge id. It must give a null `ref` and the neutral message, not
    // an error.
    jest.spyOn(authAPI, 'forgotPasswordOtp').mockResolvedValue(reply({}));
    const { ref, message } = await sendServerForgotPasswordOtp('9876543210');
    expect(ref).toBeNull();
    expect(message).toMatch(/^If an account exists/);

    // A token of blanks counts as none.
    jest.spyOn(authAPI, 'verifyForgotPasswordOtp').mockResolvedValue(reply({ resetToken: ' ' }));
    await expect(verifyServerForgotPasswordOtp('c1', '123456')).rejects.toThrow('was not issued');
  });
});

test('the last number is remembered by its ten digits, and never in the way', async () => {
  // Nine digits are too few and nothing is stored; of the fourteen below, the first ten are kept.
  await saveRememberedPhoneDigits('98765 4321');
  expect(await loadRememberedPhoneDigits()).toBe('');
  await saveRememberedPhoneDigits('98765432101234');
  expect(await loadRememberedPhoneDigits()).toBe('9876543210');
  // With the store failing both ways, saving and loading must still resolve, and loading gives ''.
  sandbox.fail('secureStore.get', 'locked');
  sandbox.fail('secureStore.set', 'locked');
  await saveRememberedPhoneDigits('1111111111');
  expect(await loadRememberedPhoneDigits()).toBe('');
});
