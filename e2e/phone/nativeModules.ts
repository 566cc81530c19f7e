import type { Members } from './declared';
import type { Phone } from './phone';
import type { RunningApp } from './runningApp';

type Operation = (this: unknown, ...args: unknown[]) => unknown;
export type Answers = Record<string, Record<string, unknown>>;

/** Libraries ask whether these exist, and work without them. */
const OPTIONAL = new Set([
  'AccessibilityManager',
  'ActionSheetManager',
  'EXDevLauncher',
  'ExpoGo',
  'ExpoObserve',
  'ExpoUpdates',
  'FrameRateLogger',
  'KeyboardObserver',
  'LinkingManager',
  'ModalManager',
  'NativeModulesProxy',
  'NativeUnimoduleProxy',
  'PlatformLocalStorage',
  'RNC_AsyncSQLiteDBStorage',
  'RNVectorIconsManager',
  'RNVectorIconsModule',
  'ExpoCrypto.digestAsync',
  'ExpoDevice.modelId',
  'ExpoSharing.isAvailableAsync',
  'ExponentConstants.appOwnership',
  'ExponentConstants.expoVersion',
  'ExponentConstants.name',
]);

/** Modules with this ending are React Native's own: no library asks for them. */
const isInner = (name: string) => name.endsWith('Cxx');

/** The native modules as the script finds them. What isn't declared is missing, and noted as a fault. */
export class NativeModules {
  private readonly known = new Map<string, object | null>();
  /** All of them, as an object. */
  readonly byName = new Proxy(
    {},
    { get: (_, name) => (typeof name === 'string' ? this.find(name) : undefined) },
  );

  constructor(
    private readonly app: RunningApp,
    private readonly phone: Phone,
    private readonly declared: Map<string, Members>,
    private readonly answers: Answers,
    private readonly createBase: (name: string) => object,
  ) {}

  find(name: string): object | null {
    let module = this.known.get(name);
    if (module !== undefined) return module;
    const members = this.declared.get(name) ?? (isInner(name) ? new Map() : null);
    module = members && this.create(name, members);
    if (!module) this.noteMissing(name);
    this.known.set(name, module);
    return module;
  }

  private noteMissing(name: string): void {
    // Names in capitals are constants that only iPhones have.
    if (!OPTIONAL.has(name) && !/^\w+\.[A-Z_]/.test(name)) this.phone.faults.add(`No phone has ${name}`);
  }

  private create(name: string, members: Members): object {
    const base = this.createBase(name);
    const answers = this.answers[name] ?? {};
    const get = (_: object, member: string | symbol): unknown => {
      // `await` asks every value whether it has a `then`.
      if (typeof member === 'symbol' || member === 'then' || member in base) return Reflect.get(base, member);
      const answer = answers[member];
      const kind = members.get(member);
      if (answer !== undefined && typeof answer !== 'function') return answer;
      if (!kind && !isInner(name)) this.noteMissing(`${name}.${member}`);
      if (kind === 'class') return classOf(module);
      if (typeof answer === 'function' || kind === 'function' || kind === 'asyncFunction')
        return this.operation(`${name}.${member}`, answer as Operation | undefined, kind);
      return undefined;
    };
    const module = new Proxy(base, { get });
    return module;
  }

  private operation(name: string, answer: Operation | undefined, kind?: string): Operation {
    const { app, phone } = this;
    return function operate(this: unknown, ...args) {
      // An app that was ended gets no answer any more.
      if (app.isOver) return new Promise(() => {});
      phone.calls.push({ name, args });
      if (answer) return answer.apply(this, args);
      if (name.endsWith('.getConstants')) return {};
      return kind === 'asyncFunction' ? Promise.resolve(null) : undefined;
    };
  }
}

/** Its objects can do whatever the module can. */
function classOf(module: object) {
  class NativeObject {
    constructor(readonly uri?: unknown) {}
  }
  Object.setPrototypeOf(NativeObject, module);
  Object.setPrototypeOf(NativeObject.prototype, module);
  return NativeObject;
}
