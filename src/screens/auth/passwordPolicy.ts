/** What a new password needs; the meter shows the labels, the form the messages. */
export const passwordRules = [
  {
    label: '8+ characters',
    message: 'Password must be at least 8 characters.',
    test: (password: string) => password.length >= 8,
  },
  {
    label: 'Uppercase',
    message: 'Include at least one uppercase letter.',
    test: (password: string) => /[A-Z]/.test(password),
  },
  {
    label: 'Lowercase',
    message: 'Include at least one lowercase letter.',
    test: (password: string) => /[a-z]/.test(password),
  },
  {
    label: 'Number',
    message: 'Include at least one number.',
    test: (password: string) => /[0-9]/.test(password),
  },
];

/** The message for the first rule that the password breaks, or null. */
export function passwordPolicyMessage(password: string): string | null {
  if (!password) return 'Please choose a password.';
  return passwordRules.find(({ test }) => !test(password))?.message ?? null;
}
