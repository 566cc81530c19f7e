import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { authAPI } from '@/server/session/api';
import { useAuthStore } from '@/server/session/authStore';
import { readSignInReply } from '@/server/session/signIn';
import { pause } from '@/utils/pause';

/** Why the new password can't be sent; null if it can. */
export function faultOfPasswords(current: string, next: string, confirmation: string): string | null {
  if (!current.trim()) return 'Enter your current password.';
  if (next !== confirmation) return 'New passwords do not match.';
  return next.length < 8 ? 'New password must be at least 8 characters.' : null;
}

export async function changePassword(currentPassword: string, newPassword: string): Promise<void> {
  try {
    const { data } = await authAPI.changePassword({ currentPassword, newPassword });
    const { accessToken, refreshToken } = readSignInReply(data);
    if (accessToken) await AuthSessionManager.rotateTokens(accessToken, refreshToken);
  } catch (error) {
    // Even if the server has refused: the system may have repeated a request that was cut off, and the repeated one
    // fails because the password is changed already.
    void renewTokens();
    throw error;
  }
  await useAuthStore.getState().refreshUser();
}

/**
 * The server's answer held new tokens for the session. If it was lost, the server still exchanges the old token for a
 * minute. Without this, the till would be signed out later, perhaps in the middle of service.
 */
async function renewTokens(): Promise<void> {
  for (const waitMs of [0, 3_000, 7_000, 15_000, 25_000]) {
    await pause(waitMs);
    const { outcome, sessionDead } = await AuthSessionManager.forceRefresh();
    if (outcome === 'SUCCESS' || sessionDead) return;
  }
}
