import { useEffect, useState } from 'react';
import { useAppLockStore } from '@/domain/appLock/appLockStore';
import { useAppFonts } from '@/platform/fonts';
import { splash } from '@/platform/splash';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { useAuthStore } from '@/server/session/authStore';

const FONTS_MS = 3000;
const CHECK_MS = 6000;
const NAVIGATION_MS = 2500;

/** True once `isDone` is true, and after `timeoutMs` in any case. */
function useDoneWithin(isDone: boolean, timeoutMs: number, isWaiting = true): boolean {
  const [isOver, setOver] = useState(false);
  useEffect(() => {
    if (isDone || !isWaiting) return;
    const timer = setTimeout(() => setOver(true), timeoutMs);
    return () => clearTimeout(timer);
  }, [isDone, isWaiting, timeoutMs]);
  return isDone || isOver;
}

/**
 * Decides when the screens may be mounted and when the splash screen goes. A slow font or server delays the start
 * only for a few seconds. But while the device doesn't tell who is signed in, or whether the app is locked, no screen
 * may show: the wrong person could see it.
 */
export function useStart() {
  const hasFonts = useDoneWithin(useAppFonts(), FONTS_MS);
  const [session, setSession] = useState<'unknown' | 'known' | 'unreadable'>('unknown');
  const isCheckDone = useDoneWithin(session !== 'unknown', CHECK_MS);
  const isLockKnown = useAppLockStore((store) => store.hydrated);
  const isLockOverdue = useDoneWithin(isLockKnown, CHECK_MS) && !isLockKnown;
  const isStuck = session === 'unreadable' || isLockOverdue;
  const isReady = hasFonts && isCheckDone && isLockKnown && !isStuck;
  const [hasNavigation, setHasNavigation] = useState(false);
  const isShown = useDoneWithin(hasNavigation, NAVIGATION_MS, isReady);

  useEffect(() => {
    const check = useAuthStore.getState().checkAuth();
    void check.then(() => setSession(AuthSessionManager.getState() === 'FAILED' ? 'unreadable' : 'known'));
  }, []);
  useEffect(() => {
    if (isStuck || (isReady && isShown)) splash.hide();
  }, [isStuck, isReady, isShown]);

  return { isReady, isStuck, onNavigationReady: () => setHasNavigation(true) };
}
