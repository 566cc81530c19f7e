/*
 * What must be in place before the first screen. Loaded once, before the root component.
 */
import { bindAuthConsumers } from '@/auth/authConsumers';
import { captureAuthSystemColorScheme } from '@/auth/systemColorScheme';
import { appearance } from '@/platform/appearance';
import { appInfo } from '@/platform/appInfo';
import { crash } from '@/platform/crash';
import { splash } from '@/platform/splash';
import { APP_BUILD_VERSION } from '@/services/appVersion';
import { installQrOrderFcmWakeup } from '@/services/notifications/qrOrderWakeup';

// First of all, so that the first request finds its way to the session.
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
