import type { TokenPair } from '@sandbox/accounts/sessions';
import type { User } from '@sandbox/accounts/types';
import type { KotPrintParams } from '@/domain/printers/types';
import { type Load, startProcess } from './appProcess';
import type { Clock } from './clock';
import type { Server } from './transport';

interface Equipment {
  clock: Clock;
  user: User;
  tokens: TokenPair;
  /** What the stores keep on the device, by their key. */
  settings: Record<string, object>;
  server: Server;
  print(device: Device, kot: KotPrintParams): Promise<void>;
  connect(device: Device): Promise<void>;
}

/** Lets go of whoever waits when the app has been killed meanwhile. */
type Guard = <Result>(work: () => Result | Promise<Result>) => Promise<Result>;

const never = () => new Promise<never>(() => undefined);

function guardOf(life: { isOver: boolean }): Guard {
  return async (work) => {
    if (life.isOver) return never();
    try {
      const result = await work();
      return life.isOver ? never() : result;
    } catch (error) {
      if (life.isOver) return never();
      throw error;
    }
  };
}

const textStore = (texts: Map<string, string>, guard: Guard) => {
  const get = (key: string) => guard(() => texts.get(key) ?? null);
  const set = (key: string, text: string) => guard(() => void texts.set(key, text));
  const remove = (key: string) => guard(() => void texts.delete(key));
  return { get, set, remove, getItem: get, setItem: set, removeItem: remove };
};

const open = (load: Load) => ({
  ...load<typeof import('@/domain/printing/tickets')>('@/domain/printing/tickets'),
  ...load<typeof import('@/domain/printing/tickets/printWorkerHooks')>(
    '@/domain/printing/tickets/printWorkerHooks',
  ),
  ...load<typeof import('@/domain/printing/startup')>('@/domain/printing/startup'),
  ...load<typeof import('./api')>('@/testing/api'),
  ...load<typeof import('@/domain/notifications/qrOrderWakeup')>('@/domain/notifications/qrOrderWakeup'),
  ...load<typeof import('@/server/session')>('@/server/session'),
  ...load<typeof import('./transport')>('@/testing/transport'),
  ...load<typeof import('@/server/session/authStore')>('@/server/session/authStore'),
  ...load<typeof import('@/platform/events')>('@/platform/events'),
  ...load<typeof import('@/platform/sandbox')>('@/platform/sandbox'),
});

type App = ReturnType<typeof open>;

export const TICKET_EVENTS = ['orderAddOn', 'kotPrintRequested', 'qrKotJobReady'];

/** A device with the real app on it: killed, only what it has stored is left. */
export class Device {
  app: App | null = null;
  isOn = true;
  private readonly stored = new Map<string, string>();
  private readonly secure = new Map<string, string>();
  private life = { isOver: true };

  constructor(private readonly equipment: Equipment) {
    const { user, tokens, settings } = equipment;
    const address = 'tcp://192.168.1.50';
    const stores = {
      'tavolex-printer-prefs-v1': { kitchenPrinter: { id: address, address, name: 'Kitchen' } },
      'tavolex-notification-preferences-v1': { mode: 'silent' },
      ...settings,
    };
    for (const [key, state] of Object.entries(stores)) {
      this.stored.set(key, JSON.stringify({ state, version: 0 }));
    }
    this.stored.set('tavolex_cached_user_json_v1', JSON.stringify(user));
    this.secure.set('tavolex_secure_access_v1', tokens.accessToken);
    this.secure.set('tavolex_secure_refresh_v1', tokens.refreshToken);
  }

  /** As when the user opens the app. */
  async open(): Promise<void> {
    if (!this.isOn) return;
    const app = this.launch();
    await app.useAuthStore.getState().checkAuth();
    app.startPrintQueueManager();
  }

  /** Somebody else takes the device over. */
  async signIn(email: string, password: string): Promise<void> {
    const { useAuthStore, startPrintQueueManager, stopPrintQueueManager } = this.app!;
    stopPrintQueueManager();
    await useAuthStore.getState().logout();
    await useAuthStore.getState().login(email, password);
    startPrintQueueManager();
  }

  kill(): void {
    this.life.isOver = true;
    this.app = null;
  }

  private launch(): App {
    this.kill();
    const life = { isOver: false };
    const guard = guardOf(life);
    const { clock, server, print, connect } = this.equipment;
    const success = async () => ({ success: true });
    const socket = { connected: true, on: () => socket, connect: () => socket, disconnect: () => socket };
    const whileAlive = (run: () => void) => () => void (life.isOver || run());

    const app = open(
      startProcess({
        globals: {
          setTimeout: (run: () => void, delayMs = 0) => clock.after(delayMs, whileAlive(run)),
          clearTimeout: clock.cancel,
          setInterval: (run: () => void, everyMs: number) => clock.every(everyMs, whileAlive(run)),
          clearInterval: clock.cancel,
        },
        modules: {
          '@/platform/storage': { storage: textStore(this.stored, guard) },
          '@/platform/secureStore': { secureStore: textStore(this.secure, guard) },
          '@/platform/printer': {
            TavolexPrinter: {
              printBill: success,
              printKOT: (kot: KotPrintParams) => guard(() => print(this, kot).then(success)),
              connect: () => guard(() => connect(this)),
              saveQrKotNativeConfig: success,
            },
            setWorkerHooks: () => undefined,
          },
          'socket.io-client': { io: () => socket },
        },
      }),
    );
    const send = app.transportTo(server);
    app.apiClient.defaults.adapter = (config) => guard(() => send(config));
    app.bindAuthConsumers();
    app.installPrinting();
    this.life = life;
    this.app = app;
    return app;
  }

  /** What the socket tells, as the app's handlers pass it on to the tickets. */
  hear(event: string, payload: Record<string, never>): void {
    const { app } = this;
    if (!app) return;
    const { dispatchKey, orderId } = payload;
    if (event === 'kotPrintRequested' || event === 'qrKotJobReady') {
      void app.handleServerKotPrintRequest({ ...payload, reason: `${event}_socket_fast_path` });
    }
    if (event === 'qrKotJobReady') {
      app.triggerImmediatePendingPrintJobs('qrKotJobReady', { orderId, dispatchKey });
      app.escalateQrKotPrint(payload, dispatchKey!, 'qrKotJobReady');
    }
    if (event === 'orderAddOn' && !payload.staffLocalKot) {
      app.cancelQrKotEscalationsForOrder(orderId!, dispatchKey);
      app.triggerImmediatePendingPrintJobs('orderAddOn_immediate', { orderId, dispatchKey });
      void app.printQrAddOnKotDirect(payload);
      app.escalateQrKotPrint(payload, dispatchKey!, 'orderAddOn_socket');
    }
  }

  /** A push message reaches the app in front; one that was killed is woken up without a screen. */
  receivePush(data: Record<string, string>): void {
    const { app } = this;
    if (app) void app.handleQrOrderFcmWakeup({ data }, 'fcm_foreground_qr_order');
    else if (this.isOn) void this.launch().printWorkerHooks.print(data);
  }

  /** Title and text of those that were shown. */
  dialogs = () =>
    (this.app?.sandbox.calls ?? []).flatMap(({ name, args }) =>
      name === 'dialogs.alert' ? [args.slice(0, 2)] : [],
    );
}
