import { randomUUID } from 'node:crypto';
import vm from 'node:vm';
import { accountOf, type Person } from '../harness/people';
import { declaredExpoModules, declaredModules } from './declared';
import { EventEmitter } from './emitter';
import { createEngine } from './engine';
import { expoModules } from './expoModules';
import { Internet } from './internet';
import { NativeModules } from './nativeModules';
import type { DeviceCall, Phone } from './phone';
import { reactModules } from './reactModules';
import { Screen } from './screen';

export type Run = (...args: unknown[]) => unknown;

const FRAME_MS = 16;
/**
 * Time that passes before each tap. Here all of the screen lies on one spot, which takes no taps right after something has
 * appeared.
 */
const REACH_MS = 700;

/** One run of the app's script, from its start to its end. */
export class RunningApp {
  isOver = false;
  isInFront = false;
  readonly screen: Screen;
  readonly internet: Internet;
  private readonly engine: vm.Context;
  private readonly expo: NativeModules;
  /** The script's files: the code of each by its number. */
  private readonly files = new Map<number, string>();
  /** What the script offers its native half. */
  private readonly callable = new Map<string, () => Record<string, Run>>();

  constructor(private readonly phone: Phone) {
    const { clock, printerPorts } = phone;
    this.screen = new Screen(
      (work) => clock.set(work, 0),
      () => clock.now,
    );
    this.internet = new Internet((event, payload) => this.tell(event, payload), printerPorts);
    const react = new NativeModules(this, phone, declaredModules, reactModules(this, phone), () => ({}));
    this.expo = new NativeModules(this, phone, declaredExpoModules, expoModules(this, phone), (name) =>
      Object.assign(new EventEmitter(), { __expo_module_name__: name }),
    );
    let define: Run | undefined;
    const { files } = this;
    this.engine = createEngine({
      /** By this function the bundle hands over its files. */
      get __d() {
        return define;
      },
      set __d(original: Run | undefined) {
        define = (load, id, ...rest) => {
          files.set(id as number, String(load));
          original?.(load, id, ...rest);
        };
      },
      atob,
      btoa,
      nativeLoggingHook: (message: string) => phone.log.push(message),
      HermesInternal: { hasPromise: () => true },
      setTimeout: (run: Run, ms: number, ...args: unknown[]) => clock.set(() => run(...args), ms),
      setInterval: (run: Run, ms: number, ...args: unknown[]) => clock.set(() => run(...args), ms, true),
      requestAnimationFrame: (run: Run) => clock.set(() => run(clock.now), FRAME_MS),
      clearTimeout: (id: number) => clock.clear(id),
      clearInterval: (id: number) => clock.clear(id),
      cancelAnimationFrame: (id: number) => clock.clear(id),
      nativePerformanceNow: () => clock.now,
      RN$Bridgeless: true,
      RN$registerCallableModule: (name: string, load: () => Record<string, Run>) =>
        this.callable.set(name, load),
      RN$LegacyInterop_UIManager_getConstants: () => ({}),
      RN$LegacyInterop_UIManager_getConstantsForViewManager: () => null,
      __nativeComponentRegistry__hasComponent: () => true,
      __turboModuleProxy: (name: string) => react.find(name),
      nativeModuleProxy: react.byName,
      nativeFabricUIManager: this.screen.renderer,
      expo: {
        modules: this.expo.byName,
        EventEmitter,
        NativeModule: EventEmitter,
        SharedObject: EventEmitter,
        SharedRef: EventEmitter,
        uuidv4: randomUUID,
        getViewConfig: () => ({ validAttributes: {}, directEventTypes: {} }),
      },
    });
  }

  run(code: vm.Script): void {
    code.runInContext(this.engine);
  }

  /** What a file of the app exports under this name. */
  part(name: string): unknown {
    const isIn = (code: string) =>
      code.includes(`exports, "${name}", {`) || code.includes(`exports.${name} = ${name};`);
    const [id] = [...this.files].find(([, code]) => isIn(code)) ?? [];
    if (id === undefined) throw new Error(`Nothing in the app is called "${name}".`);
    return this.engine.__r(id)[name];
  }

  /** Makes bytes of the script's own world: it asks whether something is an instance of its own class. */
  toBytes(data: Buffer): unknown {
    return vm.runInContext('Uint8Array', this.engine).from(data);
  }

  end(): void {
    this.isOver = true;
    this.phone.clock.clearAll();
    this.internet.close();
  }

  /** Lets the script hear an event of its native half. */
  private tell(event: string, payload: unknown): void {
    if (!this.isOver) this.callable.get('RCTDeviceEventEmitter')?.().emit?.(event, payload);
  }

  /** Somebody opens the app. */
  open(): void {
    this.isInFront = true;
    this.tell('appStateDidChange', { app_state: 'active' });
    this.callable.get('AppRegistry')?.().runApplication?.('main', { rootTag: 1, initialProps: {} });
  }

  async signIn(person: Person): Promise<void> {
    const { signIn, password } = accountOf(person);
    await this.type('Email', signIn);
    await this.type('Password', password);
    await this.tap('Sign In');
  }

  /** Taps what carries exactly this text or label. */
  async tap(name: string): Promise<void> {
    await this.until(() => this.screen.find(name));
    await this.pass(REACH_MS);
    this.screen.tap(name);
  }

  /** Android's back button; a swipe from the edge does the same. */
  async goBack(): Promise<void> {
    await this.pass(REACH_MS);
    this.tell('hardwareBackPress', null);
  }

  /** Fills the field with this label or placeholder. */
  async type(field: string, text: string): Promise<void> {
    await this.until(() => this.screen.type(field, text));
  }

  /** A push message arrives. Resolves when the app has done its work: then the system may end it. */
  receive(data: Record<string, string>): Promise<void> {
    return this.work({ data: { ...data, dataString: data.body ?? null }, notification: null });
  }

  /** Somebody taps a button of a notification, which doesn't open the app. */
  tapButton(button: string, { args }: DeviceCall): Promise<void> {
    const [identifier, { data, ...content }] = args as [string, { data: object }];
    // The library hands over the notification's data as text only.
    const request = { identifier, content: { ...content, dataString: JSON.stringify(data) }, trigger: null };
    const notification = { request, date: this.phone.clock.now };
    return this.work({ actionIdentifier: button, notification });
  }

  /** Lets the app do what it has registered for the background. */
  private async work(data: object): Promise<void> {
    const eventId = `event-${this.phone.calls.length}`;
    const [taskName] = this.phone
      .callsOf('ExpoBackgroundNotificationTasksModule.registerTaskAsync')
      .at(-1)!.args;
    const executionInfo = { eventId, taskName };
    const module = this.expo.find('ExpoTaskManager') as EventEmitter;
    module.emit('TaskManager.executeTask', { data, error: null, executionInfo });
    await this.until(() => {
      const done = this.phone.callsOf('ExpoTaskManager.notifyTaskFinishedAsync');
      if (!done.some(({ args }) => (args[1] as typeof executionInfo).eventId === eventId))
        throw new Error('The app is still at work on a message.');
    });
  }

  /** Lets time pass. It stands still while the network is asked for something. */
  async pass(ms: number): Promise<void> {
    const { clock } = this.phone;
    for (const end = clock.now + ms; clock.now < end; ) {
      await new Promise(setImmediate);
      if (this.internet.awaited === 0) clock.step(FRAME_MS);
    }
  }

  /** Lets time pass until `check` no longer throws; after `withinMs` its error stands. */
  async until<T>(check: () => T, withinMs = 60_000): Promise<T> {
    for (const end = this.phone.clock.now + withinMs; ; ) {
      await this.pass(1);
      try {
        return check();
      } catch (error) {
        if (this.phone.clock.now > end) throw error;
      }
    }
  }
}
