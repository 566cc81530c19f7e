/*
 * Runs the customer and inventory parts of the app against a query client of their own, without
 * any screen. `look` needs the started app: it attaches a new client and subscribes observers,
 * which fetch as mounted pages would. The `shown` functions then read what those observers
 * currently hold, and `end` detaches them.
 */
import { mainRestaurantId } from '@sandbox/core/seeding';
import { QueryClient, QueryObserver } from '@tanstack/react-query';
import type { CrmCustomer } from '@/domain/customers/types';
import type { RawMaterial } from '@/domain/inventory/types';
import { Device } from './device';
import type { Load } from './freshModules';

/**
 * All exports land in one object, so if two modules export the same name, the later one wins.
 */
const open = (load: Load) => ({
  ...load<typeof import('@/domain/customers/writeKinds')>('@/domain/customers/writeKinds'),
  ...load<typeof import('@/domain/inventory/writeKinds')>('@/domain/inventory/writeKinds'),
  ...load<typeof import('@/domain/customers/changes')>('@/domain/customers/changes'),
  ...load<typeof import('@/domain/customers/useCustomers')>('@/domain/customers/useCustomers'),
  ...load<typeof import('@/domain/inventory/changes')>('@/domain/inventory/changes'),
  ...load<typeof import('@/domain/inventory/materials')>('@/domain/inventory/materials'),
  ...load<typeof import('@/server/cache/waitingChanges')>('@/server/cache/waitingChanges'),
  ...load<typeof import('@/server/cache/queryClientSingleton')>('@/server/cache/queryClientSingleton'),
  ...load<typeof import('@/server/offline/offlineMutationQueue')>('@/server/offline/offlineMutationQueue'),
  ...load<typeof import('@/server/offline/refusedMutations')>('@/server/offline/refusedMutations'),
  ...load<typeof import('@/server/offline/writeOutcome')>('@/server/offline/writeOutcome'),
});

/** A tablet on which somebody looks at the ingredients, and at the page of a guest. */
export class Office extends Device<ReturnType<typeof open>> {
  protected readonly open = open;
  private guest?: QueryObserver<CrmCustomer>;
  private materials?: QueryObserver<unknown, Error, readonly RawMaterial[]>;

  protected override install(): void {
    this.app.showWaitingChanges();
  }

  /** Starts the app with these pages open. */
  async startAt(guestId?: string): Promise<void> {
    await this.start();
    await this.look(guestId);
  }

  async look(guestId?: string): Promise<void> {
    // Without retries a failed read shows at once, and "always" lets queries run even when the
    // library believes that the device is offline.
    const queries = { retry: false, gcTime: Number.POSITIVE_INFINITY, networkMode: 'always' } as const;
    const client = new QueryClient({ defaultOptions: { queries } });
    this.app.attachQueryClient(client);
    if (guestId) this.guest = new QueryObserver(client, this.app.customerQuery(guestId) as never);
    this.materials = new QueryObserver(client, this.app.materialsQuery(mainRestaurantId) as never);
    // Subscribing is what starts the first fetch; an observer that nobody subscribes to stays
    // idle.
    for (const observer of [this.guest, this.materials]) observer?.subscribe(() => undefined);
    await this.around.settle();
  }

  /**
   * Either observer may be missing, if the app ends before `look` or no guest was asked for.
   */
  override end(): void {
    this.guest?.destroy();
    this.materials?.destroy();
    super.end();
  }

  readAgain(): void {
    void this.guest?.refetch();
    void this.materials?.refetch();
  }

  /** Also sends what waits, as the app does when the network is back. */
  switchNetwork(isOnline: boolean): void {
    // The device must be online before the flush, since requests are served only while `isOnline`
    // holds. Nobody awaits the flush, so its failure is caught here to avoid an unhandled
    // rejection.
    this.setOnline(isOnline);
    if (isOnline) void this.app.flushQueuedMutations().catch(() => undefined);
  }

  /**
   * Undefined until the first data arrives, and also when no guest's page is open.
   */
  shownGuest = () => this.guest?.getCurrentResult().data;
  shownMaterial = (id: string) => this.materials?.getCurrentResult().data?.find(({ _id }) => _id === id);
}
