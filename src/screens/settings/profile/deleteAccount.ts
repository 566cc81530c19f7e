import { currentTexts } from '@/i18n/currentTexts';
import { dialogs } from '@/platform/dialogs';
import { isRefusal } from '@/server/http/errors';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { authAPI } from '@/server/session/api';
import { useAuthStore } from '@/server/session/authStore';

export const CONFIRMATION = 'DELETE';

/** Also signs out and shows the result here, because the screen may be gone by then. */
export async function deleteAccount(password: string): Promise<void> {
  try {
    await authAPI.deleteAccount({ confirmDelete: CONFIRMATION, ...(password && { password }) });
  } catch (error) {
    // If the answer was lost, look at the session: it has ended if the account is deleted.
    if (isRefusal(error) || !(await AuthSessionManager.forceRefresh()).sessionDead) throw error;
  }
  await useAuthStore.getState().logout();
  const t = currentTexts();
  void dialogs.alert(t.deleteAccountTitle, t.deleteAccountSuccess);
}
