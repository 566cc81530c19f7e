// Lets this file import TypeScript: the configuration reader compiles only the file itself.
import 'tsx/cjs';
import type { ExpoConfig } from 'expo/config';
import { readBuildSettings } from './buildSettings';

const settings = readBuildSettings(process.env);

const config: ExpoConfig = {
  name: 'TAVOLEX POS',
  slug: 'tavolex-pos',
  scheme: 'tavolex',
  version: settings.version,
  platforms: ['android', 'web'],
  orientation: 'default',
  userInterfaceStyle: 'light',
  android: { package: 'com.tavolex.pos', versionCode: settings.versionCode },
  web: { output: 'single', bundler: 'metro' },
  experiments: { reactCompiler: true },
  extra: { settings },
};

export default config;
