/*
 * Signs a user in and out through the auth store, then looks for the two clean-ups that
 * `connectParts` registers: cancelled questions and an emptied shared folder.
 */
import { files } from '@/platform/files';
import { sandbox } from '@/platform/sandbox';
import { useAuthStore } from '@/server/session/authStore';
import { connectParts } from './connectParts';

test('of a session that has ended nobody answers a question or finds a shared file', async () => {
  connectParts();
  const invoice = `${files.sharedDir()}invoice.pdf`;
  await files.writeText(invoice, 'PDF');
  const isCancelled = () => sandbox.calls.some(({ name }) => name === 'dialogs.cancelQuestions');
  useAuthStore.setState({ isAuthenticated: true });
  // Signing in must not cancel anything; only the change back to signed out does.
  expect(isCancelled()).toBe(false);
  useAuthStore.setState({ isAuthenticated: false });
  expect(isCancelled()).toBe(true);
  expect(await files.info(invoice)).toMatchObject({ exists: false });
});
