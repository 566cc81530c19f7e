import { useEffect, useState } from 'react';
import { useAppLockStore } from '@/domain/appLock/appLockStore';
import { splash } from '@/platform/splash';
import { useAuthPremiumFonts } from '@/screens/auth/useAuthPremiumFonts';
import { checkStoredSession } from './sessionCheck';

const FONTS_MS = 3000;
const CHECK_MS = 6000;
const NAVIGATION_MS = 2500;

/** True from the moment on that `isDone` says so, and at the latest after `timeoutMs`. */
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
 * Holds the screens back until it is known whom to show what, and the splash screen until they stand. Nothing that hangs
 * can keep the app from starting, but for the lock: without its settings nobody may look in.
 */
export function useStart() {
  const hasFonts = useDoneWithin(useAuthPremiumFonts(), FONTS_MS);
  const [isChecked, setChecked] = useState(false);
  const isCheckDone = useDoneWithin(isChecked, CHECK_MS);
  const isLockKnown = useAppLockStore((store) => store.hydrated);
  const isReady = hasFonts && isCheckDone && isLockKnown;
  const [hasNavigation, setHasNavigation] = useState(false);
  const isShown = useDoneWithin(hasNavigation, NAVIGATION_MS, isReady);

  useEffect(() => {
    void checkStoredSession().then(() => setChecked(true));
  }, []);
  useEffect(() => {
    if (isReady && isShown) splash.hide();
  }, [isReady, isShown]);

  return { isCheckDone, isReady, onNavigationReady: () => setHasNavigation(true) };
}
