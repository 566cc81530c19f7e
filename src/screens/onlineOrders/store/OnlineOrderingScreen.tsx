import { Loaded } from '@/components/Loaded';
import { Page } from '@/components/Page';
import { RetryState } from '@/components/RetryState';
import { StatTiles } from '@/components/StatTiles';
import { type OnlineStore, useOnlineStore, useTableCodes } from '@/domain/onlineOrders/store';
import { useTranslation } from '@/i18n';
import { explainFailure } from '@/server/http/errors';
import { useHasInternet } from '@/server/offline/internet';
import { useAuthStore } from '@/server/session/authStore';
import { canManageOnlineOrdering } from '@/server/session/roles';
import { CounterCode } from './CounterCode';
import { StoreCode, StoreHead } from './StoreCode';
import { AutoAcceptSwitch, StoreSwitches } from './StoreSwitches';
import { TableCodes } from './TableCodes';

const LOAD_FAILED = 'Failed to load QR dashboard';

/** The store's page and QR codes by which guests order, and the rules for these orders. */
export function OnlineOrderingScreen() {
  const store = useOnlineStore();
  const failed = store.error ? explainFailure(store.error, LOAD_FAILED) : undefined;
  // Without internet the line below the title is the reason.
  const hasInternet = useHasInternet();
  return (
    <Loaded load={store} loading="Online Ordering" failed={hasInternet ? failed : LOAD_FAILED}>
      {(data) => <Content store={data} failed={failed} reload={store.refetch} />}
    </Loaded>
  );
}

interface Props {
  store: OnlineStore;
  /** Why the latest refresh has failed. */
  failed: string | undefined;
  reload: () => Promise<unknown>;
}

function Content({ store, failed, reload }: Props) {
  const { t } = useTranslation();
  const mayManage = useAuthStore(({ user }) => canManageOnlineOrdering(user));
  const tables = useTableCodes();
  return (
    <Page onRefresh={() => Promise.all([reload(), tables.refetch()])}>
      <StoreHead store={store} />
      {failed && <RetryState title={failed} subtitle={t.onlineReloadFailed} onRetry={() => void reload()} />}
      <StatTiles
        stats={[
          { label: 'Orders today', value: store.ordersToday },
          { label: 'Revenue', value: `₹${store.revenueToday}` },
          { label: 'Tables', value: tables.data?.length ?? '—' },
        ]}
      />
      <StoreCode store={store} mayManage={mayManage} reload={reload} />
      <TableCodes load={tables} restaurantName={store.restaurantName} />
      {mayManage && <AutoAcceptSwitch />}
      <CounterCode store={store} mayManage={mayManage} />
      {mayManage && <StoreSwitches settings={store.settings} />}
    </Page>
  );
}
