import { userView } from '@sandbox/accounts/people';
import { mainRestaurantId, seedId } from '@sandbox/core/seeding';
import { silentSocket } from '../silentSocket';
import { AppLife } from './appLife';
import { deviceNetwork } from './deviceNetwork';
import { devicePrinter } from './devicePrinter';
import { deviceSecrets, deviceStore } from './deviceStore';
import { freshModules, type Load } from './freshModules';
import type { Surroundings } from './surroundings';

/** The numbers of a person at each of the two sample restaurants. */
const OWNERS = { ours: 1, theirs: 10 } as const;
export type Place = keyof typeof OWNERS;
/** The person above at that place, or anybody by the number in the sample data. */
export type Person = Place | number;

const API_BASE = 'https://api.tavolex.test/api';
const SESSION_SECONDS = 365 * 24 * 3600;

/** Parts of the app that every device needs. */
const openBase = (load: Load) => ({
  ...load<typeof import('../api')>('@/testing/api'),
  ...load<typeof import('@/server/session')>('@/server/session'),
  ...load<typeof import('@/server/session/authStore')>('@/server/session/authStore'),
  ...load<typeof import('@/platform/printer')>('@/platform/printer'),
  ...load<typeof import('@/platform/printer/printerError')>('@/platform/printer/printerError'),
  device: load<typeof import('@/platform/sandbox')>('@/platform/sandbox').sandbox,
});

/**
 * A device with the real app on it, down to its HTTP client, and the sandbox behind that. When the app ends, only what the
 * device has stored is left. Each subject says in a class of its own which parts of the app its tests use.
 */
export abstract class Device<Parts extends object = object> {
  readonly storage = new Map<string, string>();
  private readonly secrets = new Map<string, string>();
  private life: AppLife | null = null;
  private userId = '';
  place: Place = 'ours';
  isOnline = true;
  readonly liveLine: { connected: boolean } = silentSocket(true);
  app!: ReturnType<typeof openBase> & Parts;

  constructor(
    readonly name: string,
    protected readonly around: Surroundings,
  ) {}

  /** Puts a session on the device: somebody has been signed in since yesterday. */
  keepSession(person: Person): void {
    this.choose(person);
    const { accessToken, refreshToken, user } = this.signInReply();
    this.secrets.set('tavolex_secure_access_v1', accessToken);
    this.secrets.set('tavolex_secure_refresh_v1', refreshToken);
    const binding = { tenantKey: null, apiBaseUrl: API_BASE };
    this.secrets.set('tavolex_secure_tenant_bind_v1', JSON.stringify(binding));
    this.storage.set('tavolex_cached_user_json_v1', JSON.stringify(user));
  }

  /** Puts the state of stores on the device, by their key. */
  keepSettings(stores: Record<string, object>): void {
    for (const [key, state] of Object.entries(stores)) {
      this.storage.set(key, JSON.stringify({ state, version: 0 }));
    }
  }

  /** Keys of texts that take a while to read and write: the test decides when that is done, and whether it fails. */
  protected readonly slowKeys: RegExp = /^$/;
  protected abstract open(load: Load): Parts;

  /** What the app's root does before it looks for a session. */
  protected install(): void {}

  get isRunning(): boolean {
    return this.life?.isOver === false;
  }

  /** The user opens the app. */
  async start(): Promise<void> {
    this.launch();
    void this.app.useAuthStore.getState().checkAuth();
    await this.around.settle();
  }

  /** Starts the app, which may have no screen: a push message starts it, too. */
  protected launch(): void {
    this.end();
    const { around } = this;
    const life = new AppLife(this, around);
    const load = freshModules({
      globals: timeOf(around, life),
      modules: {
        '@/platform/storage': { storage: deviceStore(this.storage, this.slowKeys, life) },
        '@/platform/secureStore': { secureStore: deviceSecrets(this.secrets, life) },
        'socket.io-client': { io: () => this.liveLine },
      },
    });
    this.life = life;
    this.app = { ...openBase(load), ...this.open(load) };
    Object.assign(this.app.TavolexPrinter, devicePrinter(this, around, life));
    this.app.apiClient.defaults.adapter = deviceNetwork(this, around, life);
    this.setOnline(this.isOnline);
    this.app.bindAuthConsumers();
    this.install();
  }

  /** Opens the app with somebody signed in, and lets all that it does at its start succeed. */
  async startWork(): Promise<void> {
    this.keepSession('ours');
    await this.start();
    await this.around.calm();
  }

  /** Ends the app, as the system does at any moment. */
  end(): void {
    this.life?.end();
  }

  setOnline(isOnline: boolean): void {
    this.isOnline = isOnline;
    this.app.device.set('network.state', { isConnected: isOnline });
  }

  /** Signs the present user out and somebody else in. */
  async signIn(person: Person): Promise<void> {
    void this.app.useAuthStore.getState().logoutLocal();
    await this.around.settle();
    this.choose(person);
    void this.app.useAuthStore.getState().login('somebody', 'secret');
    await this.around.settle();
  }

  /** Title and text of all dialogs that were shown. */
  readonly dialogs = () =>
    this.app.device.calls.flatMap(({ name, args }) => (name.startsWith('dialogs') ? [args.slice(0, 2)] : []));

  signInReply() {
    const { world } = this.around.bench;
    const user = world.users.everything().find(({ _id }) => _id === this.userId)!;
    return { ...world.sessions.start(user, SESSION_SECONDS), user: userView(world, user) };
  }

  private choose(person: Person): void {
    this.userId = seedId('users', typeof person === 'number' ? person : OWNERS[person]);
    const user = this.around.bench.world.users.find(mainRestaurantId, this.userId);
    this.place = user ? 'ours' : 'theirs';
  }
}

function timeOf(around: Surroundings, life: AppLife) {
  class DeviceDate extends Date {
    constructor(...parts: [] | [number | string]) {
      super(parts.length > 0 ? parts[0]! : around.nowMs);
    }
    static override now = () => around.nowMs;
  }
  return {
    Date: DeviceDate,
    setTimeout: (run: () => void, delayMs = 0) => around.after(delayMs, life.whileItLasts(run)),
    clearTimeout: around.cancel,
    setInterval: (run: () => void, everyMs: number) => around.every(everyMs, life.whileItLasts(run)),
    clearInterval: around.cancel,
  };
}
