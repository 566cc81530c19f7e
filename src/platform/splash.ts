import * as SplashScreen from 'expo-splash-screen';
import type { Splash } from './types';

export const splash: Splash = {
  keep() {
    // This fails only when the splash screen is gone already, which does no harm.
    SplashScreen.preventAutoHideAsync().catch(() => {});
  },
  setFade: (durationMs) => SplashScreen.setOptions({ duration: durationMs, fade: true }),
  hide: () => SplashScreen.hide(),
};
