import { Device } from './device';
import type { Load } from './freshModules';

/** The parts of the app that serve tables, and what brings their orders to the server. */
function open(load: Load) {
  const { useDineInStore } = load<typeof import('@/domain/tables/dineIn/dineInStore')>(
    '@/domain/tables/dineIn/dineInStore',
  );
  return {
    ...load<typeof import('@/domain/tables/dineIn/dineInActions')>('@/domain/tables/dineIn/dineInActions'),
    ...load<typeof import('@/domain/tables/dineIn/dineInOutbox')>('@/domain/tables/dineIn/dineInOutbox'),
    ...load<typeof import('@/domain/tables/dineIn/dineInStorage')>('@/domain/tables/dineIn/dineInStorage'),
    ...load<typeof import('@/domain/tables/dineIn/dineInFollow')>('@/domain/tables/dineIn/dineInFollow'),
    ...load<typeof import('@/domain/tables/dineIn/dineInBackgroundSync')>(
      '@/domain/tables/dineIn/dineInBackgroundSync',
    ),
    ...load<typeof import('@/domain/tables/releasedTables')>('@/domain/tables/releasedTables'),
    ...load<typeof import('@/domain/tables/billingPreparation')>('@/domain/tables/billingPreparation'),
    ...load<typeof import('@/domain/tables/guestQrAcceptance')>('@/domain/tables/guestQrAcceptance'),
    ...load<typeof import('@/domain/tables/qrSettings')>('@/domain/tables/qrSettings'),
    ...load<typeof import('@/domain/tables/runningOrder')>('@/domain/tables/runningOrder'),
    ...load<typeof import('@/domain/onlineOrders/changes')>('@/domain/onlineOrders/changes'),
    ...load<typeof import('@/domain/orders/acceptedDishes')>('@/domain/orders/acceptedDishes'),
    ...load<typeof import('@/domain/orders/statusChange')>('@/domain/orders/statusChange'),
    ...load<typeof import('@/domain/checkout/offlineStore')>('@/domain/checkout/offlineStore'),
    ...load<typeof import('@/domain/sync/connectivityRecovery')>('@/domain/sync/connectivityRecovery'),
    ...load<typeof import('@/server/offline/offlineMutationQueue')>('@/server/offline/offlineMutationQueue'),
    ...load<typeof import('@/server/cache/queryClientSingleton')>('@/server/cache/queryClientSingleton'),
    day: load<typeof import('@/domain/businessDay/businessDayStore')>('@/domain/businessDay/businessDayStore')
      .useBusinessDayStore,
    sales: load<typeof import('@/domain/checkout/offlineStore')>('@/domain/checkout/offlineStore')
      .useOfflineStore,
    /** What the tables show now. */
    tables: useDineInStore.getState,
    onTables: useDineInStore.subscribe,
  };
}

/** A waiter's tablet. */
export class WaiterTablet extends Device<ReturnType<typeof open>> {
  protected override readonly slowKeys = /^tavolex-dine-in-unsynced-v1$/;
  protected readonly open = open;

  protected override install(): void {
    this.app.followSignedInRestaurant();
  }
}
