import { showToastSuccess } from '@/domain/notifications/toastStore';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { userConfirms } from '@/platform/userConfirms';
import { getIsOnlineCached } from '@/server/offline/network';
import { useAuthStore } from '@/server/session/authStore';
import { pause } from '@/utils/pause';
import { OUTBOXES } from './outboxes';

interface Options {
  /** Ask in any case. */
  asks?: boolean;
}

let leaving: Promise<void> | null = null;

/**
 * For every button that signs out. First sends what only this user may send. He is asked when some of it is left, and also
 * without a network: nobody can sign in on this device until that is back.
 */
export function signOut(options: Options = {}): Promise<void> {
  leaving ??= leave(options).finally(() => {
    leaving = null;
  });
  return leaving;
}

async function leave({ asks = false }: Options): Promise<void> {
  const count = await sendOwn();
  const isOnline = getIsOnlineCached();
  if (asks || count > 0 || !isOnline) {
    const t = currentTexts();
    const question = [
      t.signOutBody,
      count > 0 && formatMsg(count === 1 ? t.signOutLeftOne : t.signOutLeft, { count }),
      !isOnline && t.signOutOfflineBody,
    ];
    const answers = { cancel: t.cancel, destructive: t.signOutConfirm };
    if (!(await userConfirms(t.signOutTitle, question.filter(Boolean).join(' '), answers))) return;
  }
  await useAuthStore.getState().logout();
}

const LONGEST_MS = 4_000;
const AGAIN_AFTER_MS = 300;

/** Tries more than once, for some lines lose single requests. Resolves with the number of things that are left. */
async function sendOwn(): Promise<number> {
  const untilMs = Date.now() + LONGEST_MS;
  for (let turn = 0; ; turn++) {
    const count = await countOwn();
    const leftMs = untilMs - Date.now();
    if (count === 0 || leftMs <= 0 || !getIsOnlineCached()) return count;
    if (turn === 0) showToastSuccess({ title: currentTexts().pendingSyncSyncing, priority: 'high' });
    const { deliveries, changes } = OUTBOXES;
    const sending = Promise.allSettled([deliveries.send(), changes.send()]).then(() => pause(AGAIN_AFTER_MS));
    await Promise.race([sending, pause(leftMs)]);
  }
}

async function countOwn(): Promise<number> {
  const counts = Object.values(OUTBOXES).map((outbox) => outbox.countOwn?.().catch(() => 0) ?? 0);
  return (await Promise.all(counts)).reduce((sum, count) => sum + count, 0);
}
