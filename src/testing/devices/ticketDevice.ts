import { Device, type Person } from './device';
import type { Load } from './freshModules';
import type { Surroundings } from './surroundings';

const open = (load: Load) => ({
  ...load<typeof import('@/domain/printing/tickets')>('@/domain/printing/tickets'),
  ...load<typeof import('@/domain/printing/tickets/printWorkerHooks')>(
    '@/domain/printing/tickets/printWorkerHooks',
  ),
  ...load<typeof import('@/domain/printing/dineInPrinting')>('@/domain/printing/dineInPrinting'),
  ...load<typeof import('@/domain/onlineOrders/kot')>('@/domain/onlineOrders/kot'),
  ...load<typeof import('@/domain/settings/posSettingsStore')>('@/domain/settings/posSettingsStore'),
  ...load<typeof import('@/domain/printing/startup')>('@/domain/printing/startup'),
  ...load<typeof import('@/domain/notifications/qrOrderWakeup')>('@/domain/notifications/qrOrderWakeup'),
  ...load<typeof import('@/platform/events')>('@/platform/events'),
  ...load<typeof import('@/domain/sync/notificationActions')>('@/domain/sync/notificationActions'),
  ...load<typeof import('@/domain/notifications/openScreen')>('@/domain/notifications/openScreen'),
  ...load<typeof import('@/domain/billing/posUiStore')>('@/domain/billing/posUiStore'),
  ...load<typeof import('@/domain/printers/bridge')>('@/domain/printers/bridge'),
});

export const TICKET_EVENTS = ['orderAddOn', 'kotPrintRequested', 'qrKotJobReady'];

const address = 'tcp://192.168.1.50';
const SETTINGS = {
  'tavolex-printer-prefs-v1': { kitchenPrinter: { id: address, address, name: 'Kitchen' } },
  'tavolex-notification-preferences-v1': { mode: 'silent' },
};

/** A device that prints tickets in the kitchen. */
export class TicketDevice extends Device<ReturnType<typeof open>> {
  protected readonly open = open;
  isOn = true;

  /** `settings`: the state of stores on the device, by their key. */
  constructor(around: Surroundings, person: Person, settings: Record<string, object>) {
    super(`device of ${person}`, around);
    this.keepSession(person);
    this.keepSettings({ ...SETTINGS, ...settings });
  }

  protected override install(): void {
    this.app.installPrinting();
  }

  override async start(): Promise<void> {
    if (!this.isOn) return;
    this.launch();
    const { useAuthStore, startPrintQueueManager } = this.app;
    await useAuthStore.getState().checkAuth();
    startPrintQueueManager();
  }

  override async signIn(person: Person): Promise<void> {
    const { startPrintQueueManager, stopPrintQueueManager } = this.app;
    stopPrintQueueManager();
    await super.signIn(person);
    startPrintQueueManager();
  }

  /** Passes an event of the realtime connection on to the tickets, as the app's handlers do. */
  hear(event: string, payload: Record<string, never>): void {
    if (!this.isRunning) return;
    const { app } = this;
    const { dispatchKey, orderId } = payload;
    if (event === 'kotPrintRequested' || event === 'qrKotJobReady') {
      void app.handleServerKotPrintRequest({ ...payload, reason: `${event}_socket_fast_path` });
    }
    if (event === 'qrKotJobReady') {
      app.triggerImmediatePendingPrintJobs('qrKotJobReady', { orderId, dispatchKey });
    }
    if (event === 'orderAddOn' && !payload.staffLocalKot) {
      app.triggerImmediatePendingPrintJobs('orderAddOn_immediate', { orderId, dispatchKey });
      void app.printQrAddOnKotDirect(payload);
    }
  }

  /** A push message goes to the running app, or starts it without a screen. */
  receivePush(data: Record<string, string>): void {
    if (this.isRunning) {
      void this.app.handleQrOrderFcmWakeup({ data }, 'fcm_foreground_qr_order');
    } else if (this.isOn) {
      this.launch();
      void this.app.printWorkerHooks.print(data);
    }
  }
}
