import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { authAPI } from '@/server/session/api';
import { useAuthStore } from '@/server/session/authStore';
import { readSignInReply } from '@/server/session/signIn';
import { pause } from '@/utils/pause';

/** Why a change of password can't be sent; null when it can. */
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
    // Also after a refusal: devices send again by themselves what was cut off, and the second time the old password is wrong.
    void renewTokens();
    throw error;
  }
  await useAuthStore.getState().refreshUser();
}

/**
 * A lost reply held the session's new tokens. For a minute the server still gives them for the old one; later the till would
 * be signed out, some time in the middle of service.
 */
async function renewTokens(): Promise<void> {
  for (const waitMs of [0, 3_000, 7_000, 15_000, 25_000]) {
    await pause(waitMs);
    const { outcome, sessionDead } = await AuthSessionManager.forceRefresh();
    if (outcome === 'SUCCESS' || sessionDead) return;
  }
}
