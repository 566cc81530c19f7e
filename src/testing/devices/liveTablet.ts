import { QueryObserver, timeoutManager } from '@tanstack/react-query';
import { Device } from './device';
import type { Load } from './freshModules';
import { type Entry, LiveLine } from './liveLine';
import type { Surroundings } from './surroundings';

/** The parts of the app that show orders and tables, and what keeps them in step with the server. */
const open = (load: Load) => ({
  ...load<typeof import('@/app/startup/queryClient')>('@/app/startup/queryClient'),
  ...load<typeof import('@/server/cache/lastKnown')>('@/server/cache/lastKnown'),
  ...load<typeof import('@/domain/sync/lastKnown')>('@/domain/sync/lastKnown'),
  ...load<typeof import('@/domain/sync/liveOrders/orderLine')>('@/domain/sync/liveOrders/orderLine'),
  ...load<typeof import('@/domain/sync/connectivityRecovery')>('@/domain/sync/connectivityRecovery'),
  ...load<typeof import('@/domain/orders/useOrderLists')>('@/domain/orders/useOrderLists'),
  ...load<typeof import('@/domain/orders/statusChange')>('@/domain/orders/statusChange'),
  ...load<typeof import('@/domain/tables/useTables')>('@/domain/tables/useTables'),
  ...load<typeof import('@/domain/tables/dineIn/dineInActions')>('@/domain/tables/dineIn/dineInActions'),
  ...load<typeof import('@/domain/tables/dineIn/dineInStorage')>('@/domain/tables/dineIn/dineInStorage'),
  ...load<typeof import('@/domain/tables/dineIn/dineInBackgroundSync')>(
    '@/domain/tables/dineIn/dineInBackgroundSync',
  ),
  ...load<typeof import('@/domain/tables/dineIn/dineInStore')>('@/domain/tables/dineIn/dineInStore'),
  ...load<typeof import('@/domain/checkout/offlineStore')>('@/domain/checkout/offlineStore'),
});

let clock: Surroundings;

/** The cache of server data is a package, which all started apps share. It must follow the test's clock, too. */
function keepCacheInTime(around: Surroundings): void {
  if (!clock) {
    timeoutManager.setTimeoutProvider({
      setTimeout: (run, ms) => clock.after(ms, run) as never,
      clearTimeout: (timer) => clock.cancel(timer as never),
      setInterval: (run, ms) => clock.every(ms, run) as never,
      clearInterval: (timer) => clock.cancel(timer as never),
    });
  }
  clock = around;
}

/** A tablet with the menu open, which shows how many guests wait and what happens at the tables. */
export class LiveTablet extends Device<ReturnType<typeof open>> {
  protected readonly open = open;
  override readonly liveLine: LiveLine;

  constructor(name: string, around: Surroundings, entry: Entry) {
    super(name, around);
    keepCacheInTime(around);
    this.liveLine = new LiveLine(around, () => this.isOnline, entry);
  }

  protected override install(): void {
    this.app.followSignedInRestaurant();
    this.app.keepLastKnown(this.app.LAST_KNOWN);
  }

  override end(): void {
    this.liveLine.hangUp();
    this.app?.queryClient.clear();
    super.end();
  }

  async openMenu(restaurantId: string): Promise<void> {
    const { app } = this;
    this.liveLine.connect();
    app.followLists(app.queryClient);
    app.followOrders(restaurantId);
    this.watch(app.ordersTabQuery(24));
    this.watch(app.tablesInUse);
    app.installConnectivityAndRecovery();
    app.installDineInBackgroundSync();
    await this.around.settle();
  }

  /** Opens the list of tables. Returns what closes it. */
  openPicker(): () => void {
    const close = this.watch({ ...this.app.tablesInUse, refetchInterval: 60_000 });
    void this.app.prefetchPosTablesCache(this.app.queryClient);
    return close;
  }

  override setOnline(isOnline: boolean): void {
    if (!isOnline) this.liveLine.break();
    super.setOnline(isOnline);
  }

  // biome-ignore lint/suspicious/noExplicitAny: of any kind of data
  private watch(options: any): () => void {
    return new QueryObserver(this.app.queryClient, options).subscribe(() => undefined);
  }
}
