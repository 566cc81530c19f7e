import { currentTexts } from '@/i18n/currentTexts';
import { userConfirms } from '@/platform/userConfirms';
import { getIsOnlineCached } from '@/server/offline/network';
import { useAuthStore } from '@/server/session/authStore';

/** Without a network it is always asked: the device stays closed until the network is back. */
export async function signOut({ asks = false } = {}): Promise<void> {
  const t = currentTexts();
  const isOnline = getIsOnlineCached();
  const question = isOnline ? t.signOutBody : `${t.signOutBody} ${t.signOutOfflineBody}`;
  const answers = { cancel: t.cancel, destructive: t.signOutConfirm };
  if ((asks || !isOnline) && !(await userConfirms(t.signOutTitle, question, answers))) return;
  await useAuthStore.getState().logout();
}
