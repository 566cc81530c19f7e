import { setImmediate as afterThis } from 'node:timers';
import { seedId } from '@sandbox/core/seeding';
import type { Bench } from '@sandbox/testing/bench';
import axios, { AxiosError, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios';
import { type Load, startProcess } from './appProcess';
import { settle } from './transport';

/*
 * Tablets with the real app, from its tables down to its HTTP client, and a real server behind them, in one process. Time
 * stands still, and what the app asks of the network and of its storage waits until a test says how it goes on.
 */

/** A request on its way, a reply on its way back, or the tables being stored or read. */
export interface Step {
  /** "POST /orders", "reply to POST /orders", "save" or "load". */
  name: string;
  tablet: Tablet;
  /** "lost": the network fails. "broken": the server answers 503 without having done anything. */
  go(how?: 'well' | 'lost' | 'broken'): Promise<void>;
}

interface Timer {
  atMs: number;
  run: () => void;
  everyMs?: number;
}

const API_BASE = 'https://api.tavolex.test/api';
const TABLES_KEY = 'tavolex-dine-in-unsynced-v1';
/** Somebody at each of the two sample restaurants. */
export const STAFF = { ours: 1, theirs: 10 } as const;
export type Place = keyof typeof STAFF;

/** The server, the time and everything that is under way. */
export class Surroundings {
  nowMs = Date.parse('2026-03-05T12:00:00Z');
  readonly steps: Step[] = [];
  /** Hears of every request that reaches the server, once it is done. */
  onServed: (request: InternalAxiosRequestConfig, tablet: Tablet) => void = () => undefined;
  /** Requests that a tablet gave up, and that still arrive: before anything else happens. */
  private readonly strays: (() => Promise<unknown>)[] = [];

  constructor(
    readonly bench: Bench,
    readonly random: () => number,
  ) {
    jest.spyOn(Date, 'now').mockImplementation(() => this.nowMs);
    bench.world.setClock(this.nowMs);
  }

  abandon(request: () => Promise<unknown>): void {
    if (this.random() < 0.5) this.strays.push(request);
  }

  /** Waits until the apps have done all they can without network, storage and time. */
  async settle(): Promise<void> {
    for (;;) {
      await new Promise<void>((resolve) => afterThis(resolve));
      const stray = this.strays.shift();
      if (!stray) return;
      await stray();
    }
  }

  /** Everything under way goes well, and what follows from it. */
  async calm(): Promise<void> {
    for (;;) {
      await this.settle();
      const step = this.steps[0];
      if (!step) return;
      await step.go();
    }
  }

  /** Lets everything else go well until the tablet waits for a step that begins like this. */
  async until(tablet: Tablet, name: string): Promise<Step> {
    for (;;) {
      await this.settle();
      const wanted = this.steps.find((step) => step.tablet === tablet && step.name.startsWith(name));
      if (wanted) return wanted;
      const next = this.steps[0];
      if (!next) throw new Error(`Tablet ${tablet.name} never comes to "${name}"`);
      await next.go();
    }
  }
}

/** The parts of the app that a test plays with. */
function open(load: Load) {
  const actions = load<typeof import('@/domain/tables/dineInActions')>('@/domain/tables/dineInActions');
  const { useDineInStore } = load<typeof import('@/domain/tables/dineInStore')>(
    '@/domain/tables/dineInStore',
  );
  return {
    ...actions,
    ...load<typeof import('@/domain/tables/dineInStorage')>('@/domain/tables/dineInStorage'),
    ...load<typeof import('@/domain/tables/dineInFollow')>('@/domain/tables/dineInFollow'),
    ...load<typeof import('@/domain/tables/dineInBackgroundSync')>('@/domain/tables/dineInBackgroundSync'),
    ...load<typeof import('@/domain/tables/releasedTables')>('@/domain/tables/releasedTables'),
    ...load<typeof import('@/domain/tables/billingPreparation')>('@/domain/tables/billingPreparation'),
    ...load<typeof import('@/domain/tables/guestQrAcceptance')>('@/domain/tables/guestQrAcceptance'),
    ...load<typeof import('./api')>('@/testing/api'),
    ...load<typeof import('@/server/session')>('@/server/session'),
    ...load<typeof import('@/domain/sync/connectivityRecovery')>('@/domain/sync/connectivityRecovery'),
    ...load<typeof import('@/server/offline/offlineMutationQueue')>('@/server/offline/offlineMutationQueue'),
    ...load<typeof import('@/server/cache/queryClientSingleton')>('@/server/cache/queryClientSingleton'),
    ...load<typeof import('@/domain/tables/qrSettings')>('@/domain/tables/qrSettings'),
    ...load<typeof import('@/domain/tables/runningOrder')>('@/domain/tables/runningOrder'),
    day: load<typeof import('@/domain/businessDay/businessDayStore')>('@/domain/businessDay/businessDayStore')
      .useBusinessDayStore,
    sales: load<typeof import('@/domain/checkout/offlineStore')>('@/domain/checkout/offlineStore')
      .useOfflineStore,
    device: load<typeof import('@/platform/sandbox')>('@/platform/sandbox').sandbox,
    useAuthStore: load<typeof import('@/server/session/authStore')>('@/server/session/authStore')
      .useAuthStore,
    /** What the tables show now. */
    tables: useDineInStore.getState,
    onTables: useDineInStore.subscribe,
  };
}

export type App = ReturnType<typeof open>;

export class Tablet {
  readonly storage = new Map<string, string>();
  private readonly secrets = new Map<string, string>();
  private timers = new Map<number, Timer>();
  private lastTimer = 0;
  /** Counts the starts of the app: what an ended one had asked for reaches nobody. */
  private life = 0;
  isOnline = true;
  place: Place = 'ours';
  app!: App;

  constructor(
    readonly name: string,
    private readonly around: Surroundings,
  ) {}

  /** Somebody is signed in since yesterday. */
  keepSession(place: Place): void {
    this.place = place;
    const { accessToken, refreshToken, user } = this.signInReply();
    this.secrets.set('tavolex_secure_access_v1', accessToken);
    this.secrets.set('tavolex_secure_refresh_v1', refreshToken);
    const binding = { tenantKey: null, apiBaseUrl: API_BASE };
    this.secrets.set('tavolex_secure_tenant_bind_v1', JSON.stringify(binding));
    this.storage.set('tavolex_cached_user_json_v1', JSON.stringify(user));
  }

  private signInReply() {
    const { world } = this.around.bench;
    const record = world.users.everything().find(({ _id }) => _id === seedId('users', STAFF[this.place]))!;
    const { _id, name, role, restaurantId } = record;
    const { settings } = world.restaurants.get(restaurantId, restaurantId);
    const user = {
      _id,
      name,
      role,
      restaurant_id: restaurantId,
      restaurant: { _id: restaurantId, settings },
    };
    return { ...world.sessions.start(record, 1_000_000), user };
  }

  async start(): Promise<void> {
    const load = startProcess({
      globals: this.clock(),
      modules: {
        '@/platform/storage': { storage: this.deviceStore() },
        '@/platform/secureStore': { secureStore: this.secretStore() },
        'socket.io-client': { io: () => ({ on() {}, connect() {}, disconnect() {}, connected: false }) },
      },
    });
    this.app = open(load);
    this.app.apiClient.defaults.adapter = this.transport();
    this.setOnline(this.isOnline);
    this.app.bindAuthConsumers();
    this.app.followSignedInRestaurant();
    void this.app.useAuthStore.getState().checkAuth();
    await this.around.settle();
  }

  /** The system ends the app between two steps. */
  end(): void {
    this.life += 1;
    this.timers = new Map();
    for (const step of this.around.steps.filter(({ tablet }) => tablet === this)) void step.go('lost');
  }

  setOnline(isOnline: boolean): void {
    this.isOnline = isOnline;
    this.app.device.set('network.state', { isConnected: isOnline });
  }

  async changePlace(place: Place): Promise<void> {
    void this.app.useAuthStore.getState().logoutLocal();
    await this.around.settle();
    this.place = place;
    void this.app.useAuthStore.getState().login('somebody', 'secret');
    await this.around.settle();
  }

  // ---------------------------------------------------------------------------------------------------------- the device

  private clock() {
    const { around } = this;
    const set = (run: () => void, delayMs = 0, everyMs?: number) => {
      this.lastTimer += 1;
      this.timers.set(this.lastTimer, { atMs: around.nowMs + delayMs, run, everyMs });
      return this.lastTimer;
    };
    const clear = (id: number) => void this.timers.delete(id);
    class TabletDate extends Date {
      constructor(...parts: [] | [number | string]) {
        super(parts.length > 0 ? parts[0]! : around.nowMs);
      }
      static override now = () => around.nowMs;
    }
    return {
      Date: TabletDate,
      setTimeout: (run: () => void, delayMs?: number) => set(run, delayMs),
      setInterval: (run: () => void, everyMs: number) => set(run, everyMs, everyMs),
      clearTimeout: clear,
      clearInterval: clear,
    };
  }

  /** Runs what is due. */
  ring(): void {
    for (const [id, timer] of [...this.timers].sort(([, a], [, b]) => a.atMs - b.atMs)) {
      if (timer.atMs > this.around.nowMs || !this.timers.has(id)) continue;
      if (timer.everyMs) timer.atMs = this.around.nowMs + timer.everyMs;
      else this.timers.delete(id);
      timer.run();
    }
  }

  private deviceStore() {
    const { storage: texts } = this;
    const life = this.life;
    const isAlive = () => life === this.life;
    return {
      getItem: async (key: string) => {
        if (key === TABLES_KEY) await this.wait('load', life, () => undefined);
        return texts.get(key) ?? null;
      },
      setItem: (key: string, text: string) => {
        if (key === TABLES_KEY) return this.wait('save', life, () => texts.set(key, text));
        if (isAlive()) texts.set(key, text);
        return Promise.resolve();
      },
      removeItem: async (key: string) => void (isAlive() && texts.delete(key)),
      getAllKeys: async () => [...texts.keys()],
      multiRemove: async (keys: string[]) => void (isAlive() && keys.map((key) => texts.delete(key))),
    };
  }

  private secretStore() {
    const { secrets } = this;
    const life = this.life;
    return {
      get: async (key: string) => secrets.get(key) ?? null,
      set: async (key: string, text: string) => void (life === this.life && secrets.set(key, text)),
      remove: async (key: string) => void (life === this.life && secrets.delete(key)),
    };
  }

  /** Something that takes a while. When the app ends meanwhile it is done or not, and nobody hears of it. */
  private wait(name: string, life: number, done: () => void): Promise<void> {
    return new Promise((resolve) => {
      if (life !== this.life) return;
      this.add(name, async () => {
        if (life === this.life) {
          done();
          resolve();
        } else if (this.around.random() < 0.5) {
          done();
        }
      });
    });
  }

  private add(name: string, go: Step['go']): Step {
    const { steps } = this.around;
    const step: Step = {
      name,
      tablet: this,
      go: async (how) => {
        const place = steps.indexOf(step);
        if (place < 0) return;
        steps.splice(place, 1);
        await go(how);
      },
    };
    steps.push(step);
    return step;
  }

  // ---------------------------------------------------------------------------------------------------------- the network

  private transport() {
    const life = this.life;
    return (config: InternalAxiosRequestConfig) =>
      new Promise<AxiosResponse>((resolve, reject) => {
        const name = `${(config.method ?? 'get').toUpperCase()} ${axios.getUri({ url: config.url, params: config.params })}`;
        if (name === 'POST /auth/login') {
          resolve(responseTo(config, 200, JSON.stringify({ success: true, data: this.signInReply() })));
          return;
        }
        const fail = () => reject(new AxiosError('Network Error', 'ERR_NETWORK', config, null));
        const answer = ({ status, text }: Received) =>
          settle(responseTo(config, status, text), resolve, reject);
        const isAlive = () => life === this.life;

        const request = this.add(name, async (how = 'well') => {
          if (how === 'broken') return answer({ status: 503, text: '{"success":false}' });
          if (!isAlive()) return this.around.abandon(() => this.ask(config));
          if (how === 'lost' || !this.isOnline) return fail();
          const received = await this.ask(config);
          this.add(`reply to ${name}`, async (back = 'well') => {
            if (!isAlive()) return;
            if (back === 'lost') fail();
            else answer(received);
          });
        });
        const giveUp = (reason: unknown) => {
          const { steps } = this.around;
          const place = steps.indexOf(request);
          if (place >= 0) {
            steps.splice(place, 1);
            this.around.abandon(() => this.ask(config));
          }
          reject(reason);
        };
        void config.cancelToken?.promise.then(giveUp);
        config.signal?.addEventListener?.('abort', () =>
          giveUp(new AxiosError('canceled', 'ERR_CANCELED', config)),
        );
      });
  }

  private async ask(config: InternalAxiosRequestConfig): Promise<Received> {
    // No two requests fall into the same moment: which order is the newest must not be left to chance.
    this.around.nowMs += 1;
    const reply = await this.around.bench.app.inject({
      method: (config.method ?? 'get').toUpperCase() as 'GET',
      url: `/api${axios.getUri({ url: config.url, params: config.params })}`,
      payload: config.data,
      headers: config.headers.toJSON() as Record<string, string>,
    });
    this.around.onServed(config, this);
    return { status: reply.statusCode, text: reply.payload };
  }
}

interface Received {
  status: number;
  text: string;
}

const responseTo = (config: InternalAxiosRequestConfig, status: number, data: unknown): AxiosResponse => ({
  data,
  status,
  statusText: '',
  headers: {},
  config,
});
