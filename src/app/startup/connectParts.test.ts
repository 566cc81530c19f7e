import { sandbox } from '@/platform/sandbox';
import { useAuthStore } from '@/server/session/authStore';
import { connectParts } from './connectParts';

test('nobody answers a question of a session that has ended', () => {
  connectParts();
  const isCancelled = () => sandbox.calls.some(({ name }) => name === 'dialogs.cancelQuestions');
  useAuthStore.setState({ isAuthenticated: true });
  expect(isCancelled()).toBe(false);
  useAuthStore.setState({ isAuthenticated: false });
  expect(isCancelled()).toBe(true);
});
