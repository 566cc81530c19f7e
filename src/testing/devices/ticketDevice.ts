import type { MenuItem } from '@/domain/menu/types';
import { Device, type Person } from './device';
import type { Load } from './freshModules';
import type { Surroundings } from './surroundings';

/** What staff do at the counter, at tables and in the kitchen. */
const openWork = (load: Load) => ({
  ...load<typeof import('@/domain/cart/cartStore')>('@/domain/cart/cartStore'),
  ...load<typeof import('@/domain/checkout/checkout')>('@/domain/checkout/checkout'),
  ...load<typeof import('@/domain/kitchen/tickets')>('@/domain/kitchen/tickets'),
  ...load<typeof import('@/domain/sync/connectivityRecovery')>('@/domain/sync/connectivityRecovery'),
  ...load<typeof import('@/domain/tables/dineIn/dineInStorage')>('@/domain/tables/dineIn/dineInStorage'),
  ...load<typeof import('@/domain/tables/dineIn/dineInStore')>('@/domain/tables/dineIn/dineInStore'),
  ...load<typeof import('@/screens/dineIn/sendToKitchen')>('@/screens/dineIn/sendToKitchen'),
  ...load<typeof import('@/screens/tables/freeTable')>('@/screens/tables/freeTable'),
});

/** What the board does with an event. */
const openBoard = (load: Load) => ({
  ...load<typeof import('@/domain/kitchen/orderEvent')>('@/domain/kitchen/orderEvent'),
  ...load<typeof import('@/domain/kitchen/tickets')>('@/domain/kitchen/tickets'),
});

const open = (load: Load) => ({
  /** Loaded only where it is used. */
  work: () => openWork(load),
  board: () => openBoard(load),
  ...load<typeof import('@/domain/printing/tickets')>('@/domain/printing/tickets'),
  ...load<typeof import('@/domain/printing/tickets/printWorkerHooks')>(
    '@/domain/printing/tickets/printWorkerHooks',
  ),
  ...load<typeof import('@/domain/printing/dineInPrinting')>('@/domain/printing/dineInPrinting'),
  ...load<typeof import('@/domain/printing/stationTickets')>('@/domain/printing/stationTickets'),
  ...load<typeof import('@/domain/onlineOrders/kot')>('@/domain/onlineOrders/kot'),
  ...load<typeof import('@/domain/settings/posSettingsStore')>('@/domain/settings/posSettingsStore'),
  ...load<typeof import('@/domain/printing/startup')>('@/domain/printing/startup'),
  ...load<typeof import('@/domain/notifications/qrOrderWakeup')>('@/domain/notifications/qrOrderWakeup'),
  ...load<typeof import('@/platform/events')>('@/platform/events'),
  ...load<typeof import('@/domain/sync/notificationActions')>('@/domain/sync/notificationActions'),
  ...load<typeof import('@/domain/notifications/openScreen')>('@/domain/notifications/openScreen'),
  ...load<typeof import('@/domain/billing/posUiStore')>('@/domain/billing/posUiStore'),
  ...load<typeof import('@/domain/printers/bridge')>('@/domain/printers/bridge'),
  printerPrefs: load<typeof import('@/domain/printers/printerPrefsStore')>(
    '@/domain/printers/printerPrefsStore',
  ).usePrinterPrefsStore,
});

export const TICKET_EVENTS = ['orderAddOn', 'kotPrintRequested', 'qrKotJobReady', 'kitchen:new-order'];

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
    if (!this.isRunning || !this.liveLine.connected) return;
    const { app } = this;
    const { dispatchKey, orderId } = payload;
    if (event === 'kotPrintRequested' || event === 'qrKotJobReady') {
      void app.handleServerKotPrintRequest({ ...payload, reason: `${event}_socket_fast_path` });
    }
    if (event === 'qrKotJobReady') {
      app.triggerImmediatePendingPrintJobs('qrKotJobReady', { orderId, dispatchKey });
    }
    if (event === 'kitchen:new-order') app.noteStationTicket(payload);
    if (event === 'kitchen:new-order' && app.isKitchenStaffUser()) {
      const { cardFromEvent, requestStationTicket } = app.board();
      requestStationTicket(cardFromEvent(payload, app.useAuthStore.getState().user!));
    }
    if (event === 'orderAddOn' && !payload.staffLocalKot) {
      app.triggerImmediatePendingPrintJobs('orderAddOn_immediate', { orderId, dispatchKey });
      void app.printQrAddOnKotDirect(payload);
    }
  }

  /** Sells dishes at the counter. */
  sell(dishes: readonly MenuItem[], { printKot = true } = {}): void {
    const { useCartStore, startSale } = this.app.work();
    for (const dish of dishes) useCartStore.getState().addItem(dish);
    startSale({
      paymentMethod: 'cash',
      printBill: false,
      printKot,
      sendReceipt: false,
      deliveryMode: 'device_share',
    });
  }

  /** Sends dishes from a table. */
  sendFromTable(tableId: string, dishes: readonly MenuItem[]): void {
    const { followSignedInRestaurant, useDineInStore, sendNewLinesToKitchen } = this.app.work();
    followSignedInRestaurant();
    const { selectTable, addItemToTable } = useDineInStore.getState();
    const table = this.around.bench.world.tables.everything().find(({ _id }) => _id === tableId);
    selectTable(tableId, `T${table?.tableNumber}`);
    for (const dish of dishes) addItemToTable(dish);
    void sendNewLinesToKitchen(tableId, { name: '', phone: '' }, () => undefined);
  }

  /** Takes the server away from this device, or gives it back. */
  cutOff(isCut: boolean): void {
    this.setOnline(!isCut);
    if (!isCut) void this.app.work().runOnlineRecovery();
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
