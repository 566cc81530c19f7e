/* What must be ready before the first screen is drawn. `index` loads it once, before the root component. */

import { installQrOrderFcmWakeup } from '@/domain/notifications/qrOrderWakeup';
import { appearance } from '@/platform/appearance';
import { appInfo } from '@/platform/appInfo';
import { APP_BUILD_VERSION } from '@/platform/appVersion';
import { crash } from '@/platform/crash';
import { splash } from '@/platform/splash';
import { captureAuthSystemColorScheme } from '@/screens/auth/systemColorScheme';
import { bindAuthConsumers } from '@/server/session/authConsumers';

// Comes first, so that the rest of the app hears of the very first change of the session.
bindAuthConsumers();

captureAuthSystemColorScheme();
appearance.forceLight();

splash.keep();
splash.setFade(380);

crash.start({
  key: appInfo.crashKey,
  environment: 'production',
  release: `tavolex-native@${APP_BUILD_VERSION}`,
  enableAutoSessionTracking: true,
  enableNativeFramesTracking: true,
  tracesSampleRate: appInfo.crashKey ? 0.1 : 0,
});

installQrOrderFcmWakeup();
