/*
 * Answers the calls that the script makes to the native modules of React Native and its libraries,
 * by module and function name. The answers are made anew for each run of the app, but storage,
 * clock and faults belong to the phone and outlive it. Whatever takes time goes through the
 * phone's clock, so it happens only while a test lets time pass.
 */
import type { Answers } from './nativeModules';
import type { Phone } from './phone';
import type { RunningApp } from './runningApp';

/**
 * With a scale of 1, pixels and layout units are the same: the screen is 360 wide and 800 high in
 * both.
 */
const DISPLAY = { width: 360, height: 800, scale: 1, fontScale: 1, densityDpi: 160 };

type Done<Result = unknown> = (error: unknown, result?: Result) => void;

interface Animation {
  frames?: number[];
  /** -1: for ever. */
  iterations?: number;
}

interface Exception {
  message: string;
  stack: { methodName: string }[];
}

/** What the native modules of React Native and its libraries answer. All others answer nothing. */
export const reactModules = (app: RunningApp, { clock, storage, faults }: Phone): Answers => {
  // A function, because the answer changes during a run: "background" after the start, "active"
  // once the app has been opened.
  const state = () => (app.isInFront ? 'active' : 'background');
  return {
    PlatformConstants: {
      getConstants: () => ({ Version: 34, reactNativeVersion: { major: 0, minor: 86, patch: 3 } }),
    },
    SourceCode: { getConstants: () => ({ scriptURL: 'assets://index.android.bundle' }) },
    DeviceInfo: {
      getConstants: () => ({
        Dimensions: { windowPhysicalPixels: DISPLAY, screenPhysicalPixels: DISPLAY },
      }),
    },
    AppState: {
      getConstants: () => ({ initialAppState: state() }),
      getCurrentAppState: (done: (answer: object) => void) => done({ app_state: state() }),
    },
    ExceptionsManager: {
      // Keeps the message and at most five callers. Faults are a set, so the same error reported
      // twice stands there once.
      reportException: ({ message, stack }: Exception) =>
        faults.add([message, ...stack.slice(0, 5).map(({ methodName }) => `in ${methodName}`)].join('\n')),
    },
    NativeAnimatedModule: {
      startAnimatingNode(_id: number, _node: number, animation: Animation, end: (answer: object) => void) {
        const { frames = [], iterations } = animation;
        // Nothing is drawn in between; only the end is reported, after 16 ms for each frame. With
        // 30 frames that is 480 ms. An endless animation never reports one.
        if (iterations !== -1) clock.set(() => end({ finished: true }), 16 * frames.length);
      },
    },
    PermissionsAndroid: { checkPermission: async () => true },
    RNCAsyncStorage: {
      // A key that was never stored gives null, in the order in which the keys were asked for.
      multiGet: (keys: string[], done: Done<[string, string | null][]>) =>
        done(
          null,
          keys.map((key) => [key, storage.get(key) ?? null]),
        ),
      multiSet(texts: [string, string][], done: Done) {
        for (const [key, text] of texts) storage.set(key, text);
        done(null);
      },
      multiRemove(keys: string[], done: Done) {
        for (const key of keys) storage.delete(key);
        done(null);
      },
      getAllKeys: (done: Done<string[]>) => done(null, [...storage.keys()]),
    },
    RNCNetInfo: {
      getCurrentState: async () => ({ type: 'wifi', isConnected: true, isInternetReachable: true }),
    },
    RNBluetoothClassic: {
      isBluetoothAvailable: async () => true,
      connectToDevice: async (address: string) => ({ address, name: 'Printer' }),
    },
    Networking: app.internet.http,
    WebSocketModule: app.internet.web,
    TcpSockets: app.internet.tcp,
    NativeDOMCxx: app.screen.dom,
    NativeMicrotasksCxx: { queueMicrotask },
    NativeIdleCallbacksCxx: {
      requestIdleCallback: (work: (deadline: object) => void) =>
        clock.set(() => work({ didTimeout: false, timeRemaining: () => 10 }), 1),
      // The id is the one that the clock gave out when the work was requested.
      cancelIdleCallback: (id: number) => clock.clear(id),
    },
  };
};
