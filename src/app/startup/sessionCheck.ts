import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { useAuthStore } from '@/server/session/authStore';
import { withTimeout } from '@/utils/withTimeout';

const CHECK_MS = 5000;
const LONGER_MS = 2000;

const tooLate = () => new Error('The stored session took too long');

/** Restores the stored session, or gives up waiting for it; what still runs then goes on. Never fails. */
export async function checkStoredSession(): Promise<void> {
  const check = useAuthStore.getState().checkAuth();
  await withTimeout(check, CHECK_MS, tooLate).catch(() => undefined);
  if (!AuthSessionManager.isReady()) {
    await withTimeout(check, LONGER_MS, tooLate).catch(() => undefined);
  }
  followSession();
}

/** The session's manager knows better than the store. */
function followSession(): void {
  const { isAuthenticated, accessToken } = AuthSessionManager.getSnapshot();
  if (isAuthenticated && accessToken) {
    useAuthStore.setState({ isAuthenticated: true, token: accessToken });
  } else if (!isAuthenticated && useAuthStore.getState().isAuthenticated) {
    useAuthStore.setState({ isAuthenticated: false, token: null });
  }
}
