import { create } from 'zustand';
import { secureStore } from '@/platform/secureStore';
import { askTwice } from '@/utils/askTwice';
import {
  authenticateBiometric,
  type BiometricCapability,
  biometricLabel,
  getBiometricCapability,
} from './biometricUnlock';
import { clearAppPin, isAppPinSet, setAppPin, verifyAppPin } from './pin';

const DEFAULT_SESSION_TIMEOUT_MS = 120_000;
export const SESSION_TIMEOUT_OPTIONS_MS = [0, 60_000, 300_000, 900_000] as const;

const ENABLED_KEY = 'tavolex.applock.enabled.v1';
const TIMEOUT_KEY = 'tavolex.applock.timeoutMs.v1';

const read = (key: string) => askTwice(() => secureStore.get(key));

/**
 * Two clocks, for each can be wrong: anybody can turn the device's clock back, and the running time may stand still while
 * the device sleeps.
 */
interface Moment {
  wallMs: number;
  runningMs: number;
}

const now = (): Moment => ({ wallMs: Date.now(), runningMs: performance.now() });

const START = {
  /** Whether the stored settings have been read. Until then the app may be locked, so no screen is shown. */
  hydrated: false,
  /** Only ever true while there is a PIN. */
  enabled: false,
  pinSet: false,
  locked: false,
  biometricKind: 'none' as BiometricCapability['kind'],
  biometricEnrolled: false,
  /** How long the app may be away before it locks. */
  sessionTimeoutMs: DEFAULT_SESSION_TIMEOUT_MS,
  /** When the app left the foreground, by both clocks; null while it is there. */
  backgroundedAt: null as Moment | null,
};

interface Actions {
  /** Reads the settings once, when the app starts. An app whose lock is on starts locked. */
  hydrate(): Promise<void>;
  refreshCapability(): Promise<void>;
  /** False when there is no PIN to lock with. */
  setEnabled(on: boolean): Promise<boolean>;
  setPin(pin: string): Promise<void>;
  removePin(): Promise<void>;
  /** Unlocks when the PIN is right, and says whether it is. */
  verifyPin(pin: string): Promise<boolean>;
  setSessionTimeoutMs(ms: number): Promise<void>;
  tryBiometricUnlock(): Promise<boolean>;
  unlock(): void;
  handleAppStateChange(state: string): void;
}

/**
 * Locks the app, so that strangers can't use a device that was left lying about. The lock belongs to the device: it stays as
 * it is whoever signs in or out. A setting that can't be stored rejects and stays as it was.
 */
export const useAppLockStore = create<typeof START & Actions>()((set, get) => ({
  ...START,

  async hydrate() {
    // The app starts without waiting for the sensor's answer.
    const capability = get().refreshCapability();
    const [enabledText, timeoutText, pinSet] = await Promise.all([
      read(ENABLED_KEY).catch(() => null),
      read(TIMEOUT_KEY).catch(() => null),
      isAppPinSet(),
    ]);
    const enabled = enabledText === 'true' && pinSet;
    set({
      hydrated: true,
      pinSet,
      enabled,
      locked: enabled,
      sessionTimeoutMs: readTimeout(timeoutText),
    });
    await capability;
  },

  async refreshCapability() {
    const { hasHardware, isEnrolled, kind } = await getBiometricCapability();
    set({ biometricKind: kind, biometricEnrolled: hasHardware && isEnrolled });
  },

  async setEnabled(on) {
    if (on && !get().pinSet) return false;
    await secureStore.set(ENABLED_KEY, String(on));
    set(on ? { enabled: true } : { enabled: false, locked: false });
    return true;
  },

  async setPin(pin) {
    await setAppPin(pin);
    set({ pinSet: true });
  },

  async removePin() {
    // In this order: a lock that is on must never be without its PIN.
    await secureStore.set(ENABLED_KEY, 'false');
    await clearAppPin();
    set({ pinSet: false, enabled: false, locked: false });
  },

  async verifyPin(pin) {
    const isRight = await verifyAppPin(pin);
    if (isRight) get().unlock();
    return isRight;
  },

  async setSessionTimeoutMs(sessionTimeoutMs) {
    await secureStore.set(TIMEOUT_KEY, String(sessionTimeoutMs));
    set({ sessionTimeoutMs });
  },

  async tryBiometricUnlock() {
    const { enabled, biometricEnrolled, biometricKind } = get();
    if (!enabled || !biometricEnrolled) return false;
    const isOwner = await authenticateBiometric(`Unlock Tavolex with ${biometricLabel(biometricKind)}`);
    if (isOwner) get().unlock();
    return isOwner;
  },

  unlock: () => set({ locked: false, backgroundedAt: null }),

  handleAppStateChange(state) {
    const { enabled, locked, backgroundedAt, sessionTimeoutMs } = get();
    if (!enabled) return;
    if (state === 'active') {
      const mustLock = backgroundedAt !== null && isAwayFor(sessionTimeoutMs, backgroundedAt);
      set({ locked: locked || mustLock, backgroundedAt: null });
    } else if (backgroundedAt === null) {
      set({ backgroundedAt: now() });
    }
  },
}));

function isAwayFor(timeoutMs: number, since: Moment): boolean {
  const { wallMs, runningMs } = now();
  // The device's clock was turned back meanwhile: nobody knows how long the app was away.
  if (wallMs < since.wallMs) return true;
  return Math.max(wallMs - since.wallMs, runningMs - since.runningMs) >= timeoutMs;
}

function readTimeout(text: string | null): number {
  return text && /^\d+(\.\d+)?$/.test(text) ? Number(text) : DEFAULT_SESSION_TIMEOUT_MS;
}
