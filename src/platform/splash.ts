import * as SplashScreen from 'expo-splash-screen';
import type { Splash } from './types';

export const splash: Splash = {
  keep() {
    // Too late to keep it means that it is gone already, which is no harm.
    SplashScreen.preventAutoHideAsync().catch(() => {});
  },
  setFade: (durationMs) => SplashScreen.setOptions({ duration: durationMs, fade: true }),
  hide: () => SplashScreen.hide(),
};
