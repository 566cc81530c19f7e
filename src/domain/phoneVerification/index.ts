export {
  confirmFirebaseOtp,
  initFirebasePhoneAuthSettings,
  type PhoneVerificationResult,
  sendFirebaseOtp,
} from './firebaseOtp';
export { loadRememberedPhoneDigits, saveRememberedPhoneDigits } from './rememberedPhone';
export {
  requireResetToken,
  resendServerForgotPasswordOtp,
  resendServerRegistrationOtp,
  type ServerOtpChallenge,
  sendServerForgotPasswordOtp,
  sendServerRegistrationOtp,
  verifyServerForgotPasswordOtp,
  verifyServerRegistrationOtp,
} from './serverOtp';
