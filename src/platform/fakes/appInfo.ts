/*
 * Supplies the app's details to tests: fixed values laid over the build settings for an empty
 * input, each looked up in the sandbox when it is read.
 */
import { readBuildSettings } from '../../../buildSettings';
import { sandbox } from '../sandbox';
import type { AppInfo } from '../types';

const defaults: AppInfo = {
  ...readBuildSettings({}),
  apiUrl: 'https://api.tavolex.test',
  nativeVersion: '2.3.116',
  nativeBuild: '216',
  packageName: 'com.tavolex.pos',
  apiLevel: 36,
  isDevice: true,
  deviceName: 'Test device',
};

/** Every value can be changed: `sandbox.set('appInfo.channel', 'play')`. */
export const appInfo = new Proxy(defaults, {
  get: (target, name: keyof AppInfo & string) => sandbox.read(`appInfo.${name}`, target[name]),
});
