import { showToastDone, showToastSuccess, takeToastBack } from '@/domain/notifications/toastStore';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { userConfirms } from '@/platform/userConfirms';
import { isServerReached } from '@/server/offline/askServer';
import { getIsOnlineCached } from '@/server/offline/network';
import { useAuthStore } from '@/server/session/authStore';
import { pause } from '@/utils/pause';
import { countPayments, OUTBOXES, type Outbox } from './outboxes';

interface Options {
  /** Ask in any case. */
  asks?: boolean;
}

let leaving: Promise<void> | null = null;

/**
 * For every button that signs out. First sends what waits on this device. Staff are asked when some of it is left, and also
 * without internet: nobody can sign in on this device until that is back.
 */
export function signOut(options: Options = {}): Promise<void> {
  leaving ??= leave(options).finally(() => {
    leaving = null;
  });
  return leaving;
}

async function leave({ asks = false }: Options): Promise<void> {
  const t = currentTexts();
  const isReached = await tellIfSlow(isServerReached());
  const { own, shared } = isReached ? await sendAll() : await countLeft();
  if (asks || own + shared > 0 || !isReached) {
    const question = [
      t.signOutBody,
      own > 0 && formatMsg(own === 1 ? t.signOutLeftOne : t.signOutLeft, { count: own }),
      shared > 0 && formatMsg(t.signOutOrdersLeft, { count: shared }),
      !isReached && t.signOutOfflineBody,
    ];
    const answers = { cancel: t.cancel, destructive: t.signOutConfirm };
    if (!(await userConfirms(t.signOutTitle, question.filter(Boolean).join(' '), answers))) return;
  }
  await tellIfSlow(useAuthStore.getState().logout());
}

/** The old screens stay meanwhile, and look as if nobody had tapped. */
function tellIfSlow<Result>(work: Promise<Result>): Promise<Result> {
  const title = currentTexts().signOutWait;
  const telling = TOLD_AFTER_MS.map((ms) => setTimeout(() => showToastDone({ title }), ms));
  return work.finally(() => {
    telling.forEach(clearTimeout);
    takeToastBack(title);
  });
}

/** A good line answers sooner. A silent one is left after 5 s, and no message stays that long. */
const TOLD_AFTER_MS = [500, 3_000];
const LONGEST_MS = 4_000;
const AGAIN_AFTER_MS = 300;

interface Left {
  /** What only this user may send. */
  own: number;
  /** Sales, table orders and their money: until somebody signs in here again, no other device and no report has them. */
  shared: number;
}

/** Tries more than once, for some lines lose single requests. Resolves with what is left. */
async function sendAll(): Promise<Left> {
  const untilMs = Date.now() + LONGEST_MS;
  for (let turn = 0; ; turn++) {
    const left = await countLeft();
    const restMs = untilMs - Date.now();
    if (left.own + left.shared === 0 || restMs <= 0 || !getIsOnlineCached()) return left;
    if (turn === 0) showToastSuccess({ title: currentTexts().pendingSyncSyncing, priority: 'high' });
    await Promise.race([sendOnce().then(() => pause(AGAIN_AFTER_MS)), pause(restMs)]);
  }
}

async function sendOnce(): Promise<void> {
  const { deliveries, changes, sales, tables } = OUTBOXES;
  await Promise.allSettled([deliveries.send(), changes.send()]);
  await Promise.allSettled([sales.send(), tables.send()]);
}

async function countLeft(): Promise<Left> {
  const boxes: Outbox[] = Object.values(OUTBOXES);
  const own = await Promise.all(boxes.map((box) => box.countOwn?.().catch(() => 0) ?? 0));
  const payments = await countPayments().catch(() => 0);
  return { own: sumOf(own), shared: sumOf([payments, ...boxes.map((box) => box.countShared?.() ?? 0)]) };
}

const sumOf = (counts: readonly number[]): number => counts.reduce((sum, count) => sum + count, 0);
