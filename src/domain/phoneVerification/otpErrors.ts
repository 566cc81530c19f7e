/**
 * Turns whatever a failed phone verification has thrown into a code, a text for the user and a
 * hint for developers. `classifyFirebaseOtpError` takes the text of the error, finds the service's
 * code in it and goes through `rules` from the top. What no rule knows keeps its own text, with
 * the provider's name replaced.
 */
export interface OtpErrorInfo {
  /** The verification service's code, such as "auth/too-many-requests", else "unknown". */
  code: string;
  /** "recaptcha_web": the device was to prove itself in a browser, which the app doesn't do. */
  likelyMethod: 'recaptcha_web' | 'unknown';
  userMessage: string;
  /** For developers; never shown. */
  remediation: string;
}

/**
 * `text` is the whole message, for failures that carry no code. The code is left out of a rule's
 * result because it comes from the error itself.
 */
type Rule = Omit<OtpErrorInfo, 'code'> & { matches: (code: string, text: string) => boolean };

/** The first that matches counts. */
const rules: Rule[] = [
  {
    matches: (code, text) => code.includes('app-not-authorized') || text.includes('play_integrity_token'),
    likelyMethod: 'recaptcha_web',
    userMessage:
      'OTP verification is temporarily unavailable on this device. Register the SHA-1 and SHA-256 certificate fingerprints of this build with Firebase, then reinstall the app.',
    remediation: 'Register the signing fingerprints of this build.',
  },
  {
    matches: (code) => code.includes('too-many-requests'),
    likelyMethod: 'unknown',
    userMessage: 'Too many OTP attempts. Please wait a few minutes and try again.',
    remediation: 'Wait until the rate limit has passed.',
  },
  {
    matches: (code) => code.includes('invalid-phone-number'),
    likelyMethod: 'unknown',
    userMessage: 'Enter a valid 10-digit mobile number.',
    remediation: 'The number must be sent as "+", country code and digits.',
  },
  {
    matches: (code) => code.includes('missing-client-identifier') || code.includes('INVALID_CERT_HASH'),
    likelyMethod: 'recaptcha_web',
    userMessage: 'This build is not registered for in-app OTP. Contact support if this persists.',
    remediation: 'Enable the Play Integrity check and register the signing fingerprints.',
  },
  {
    // Stands last because it looks at the wording alone: a "too-many-requests" error that also
    // mentions reCAPTCHA is still told as a rate limit.
    matches: (_code, text) => /recaptcha|browser/i.test(text),
    likelyMethod: 'recaptcha_web',
    userMessage:
      'Browser verification is disabled in Tavolex. Use a physical Android device with Google Play and a build whose signing keys are registered.',
    remediation: 'Test on a physical device with Google Play.',
  },
];

/** What the user is told about a failed verification, and what it was. */
export function classifyFirebaseOtpError(error: unknown): OtpErrorInfo {
  // Anything can be thrown: null and undefined become an empty text, which ends in the general
  // message below.
  const text = error instanceof Error ? error.message : String(error ?? '');
  // Finds the code with or without brackets: "[auth/too-many-requests] Blocked" and
  // "auth/invalid-phone-number: short" both work. The next step strips the brackets.
  const named = /\[auth\/[^\]]*\]|auth\/[\w-]+/.exec(text)?.[0];
  const code = named?.replace(/[[\]]/g, '') ?? 'unknown';
  const rule = rules.find(({ matches }) => matches(code, text));
  if (rule) {
    // Takes the function out, so that the result holds plain data that can be logged.
    const { matches: _, ...info } = rule;
    return { code, ...info };
  }
  // "Firebase: internal error" is shown as "OTP service: internal error"; an empty text falls back
  // to the fixed sentence.
  return {
    code,
    likelyMethod: 'unknown',
    userMessage: text.replace(/firebase/gi, 'OTP service') || 'Could not send OTP. Please try again.',
    remediation: 'Check the network, Google Play services and the verification project.',
  };
}
