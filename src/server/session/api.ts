/*
 * Maps each account action to one request and returns the client's promise unchanged, so errors
 * reach the caller. What differs is how long a request may take and whether it may wait in the
 * offline queue. Sign-in, codes and password resets go through `within`, which sets a time limit
 * and keeps them out of the queue. Nothing here stores tokens; that is left to the caller.
 */
import type { AxiosRequestConfig } from 'axios';
import { apiClient } from '@/server/http/client';
import { asWrite } from '@/server/http/idempotency';

/**
 * For requests of people who aren't signed in: they look at the screen until the answer comes, so the wait must be short.
 */
const within = (timeout: number): AxiosRequestConfig => ({ timeout, __skipOfflineQueue: true });

type Fields = Record<string, unknown>;

/**
 * A blank id counts as none: " a1 " is sent as "a1", while "  " leaves the body as it was, without
 * the member.
 */
function withDeviceId(body: Fields, deviceId?: string): Fields {
  return deviceId?.trim() ? { ...body, deviceId: deviceId.trim() } : body;
}

export const authAPI = {
  // Stays out of the queue like the other sign-up requests, but sets no time limit of its own; the
  // body may be a form with files. `key` is passed to `asWrite`.
  register: (body: Fields | FormData, key?: string) =>
    apiClient.post('/auth/register', body, asWrite(key, { __skipOfflineQueue: true })),
  registerOtp: (body: Fields) => apiClient.post('/auth/register-otp', body, within(20_000)),
  verifyRegistrationOtp: (body: Fields) =>
    apiClient.post('/auth/verify-registration-otp', body, within(20_000)),
  // `platform` comes after the spread, so it wins over one that the caller's fields bring.
  firebaseVerify: (body: Fields) =>
    apiClient.post('/auth/firebase/verify', { ...body, platform: 'android' }, within(20_000)),
  firebasePasswordResetVerify: (body: Fields) =>
    apiClient.post('/auth/firebase/password-reset-verify', { ...body, platform: 'android' }, within(20_000)),
  appleVerify: (body: Fields) =>
    apiClient.post('/auth/apple/verify', { ...body, platform: 'ios' }, within(20_000)),
  forgotPassword: (email: string) => apiClient.post('/auth/forgot-password', { email }, within(20_000)),
  forgotPasswordOtp: (body: Fields) => apiClient.post('/auth/forgot-password-otp', body, within(20_000)),
  verifyForgotPasswordOtp: (body: Fields) =>
    apiClient.post('/auth/verify-forgot-password-otp', body, within(15_000)),
  resendOtp: (body: Fields) => apiClient.post('/auth/resend-otp', body, within(15_000)),
  resetPasswordOtp: (body: Fields) => apiClient.post('/auth/reset-password-otp', body, within(15_000)),
  // The device id is optional and is added only if something remains after trimming.
  login: (email: string, password: string, deviceId?: string) =>
    apiClient.post('/auth/login', withDeviceId({ email, password }, deviceId), within(20_000)),
  // The caller's options come last, so they can override `__goesAtOnce` as well as add to it.
  getMe: (options?: AxiosRequestConfig) => apiClient.get('/auth/me', { __goesAtOnce: true, ...options }),
  /** For the session's manager alone, which runs one refresh at a time. */
  refresh: ({ refreshToken, deviceId }: { refreshToken: string; deviceId?: string }) =>
    apiClient.post('/auth/refresh', withDeviceId({ refreshToken }, deviceId), {
      ...within(12_000),
      __skipAuthHeader: true,
      __skipSessionLogout: true,
    }),
  // Neither this nor the password change opts out of the offline queue, unlike the requests made
  // before sign-in.
  updateProfile: (body: Fields | FormData, options?: AxiosRequestConfig) =>
    apiClient.put('/auth/profile', body, options),
  changePassword: (body: { currentPassword: string; newPassword: string }) =>
    apiClient.put('/auth/password', body),
  /** Waits 5 s at most: until it returns, the tokens are still on the device. */
  logout: () => apiClient.post('/auth/logout', {}, within(5_000)),
  // Axios takes no body argument for a delete, so the fields travel as `data` in the config. Out
  // of the queue, a deletion can't be kept and sent at some later time.
  deleteAccount: (body: Fields) => apiClient.delete('/auth/me', { data: body, __skipOfflineQueue: true }),
};
