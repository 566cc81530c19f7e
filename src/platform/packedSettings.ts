import Constants from 'expo-constants';
import type { AppSettings, PushIdentifiers } from './types';

/** What `app.config.ts` packed into this build for the app to read. */
interface Packed {
  settings: AppSettings;
  /** Missing without a push service. */
  push?: PushIdentifiers;
}

const packed = Constants.expoConfig?.extra as Packed;

export const packedSettings = packed.settings;
export const pushIdentifiers = packed.push ?? null;
