import { useQuery } from '@tanstack/react-query';
import { isRecord, unwrapData, unwrapPaginated } from '@/utils/serverValues';
import { crmAPI } from './api';
import type { CustomerPage } from './edits';
import { readCustomer, readCustomerRow, readStats } from './readCustomer';
import type { CrmCustomer, CrmDashboardStats, CrmSegment } from './types';
import { useDeliveries, withWaitingWrites } from './waitingWrites';

/* Everything about customers is cached below "crm". Only administrators may ask for it: the routes see to that. */

const MOST_ROWS = 100;

async function fetchStats(): Promise<CrmDashboardStats> {
  const stats = unwrapData((await crmAPI.getDashboard()).data);
  return readStats(isRecord(stats) ? stats : {});
}

async function fetchPage(search: string, segment: CrmSegment | 'all'): Promise<CustomerPage> {
  const { data } = await crmAPI.listCustomers({
    search: search || undefined,
    segment: segment === 'all' ? undefined : segment,
    limit: MOST_ROWS,
  });
  const { items, total } = unwrapPaginated(data);
  return withWaitingWrites({ rows: items.filter(isRecord).map(readCustomerRow), total });
}

async function fetchCustomer(id: string): Promise<CrmCustomer> {
  const customer = unwrapData((await crmAPI.getCustomer(id)).data);
  if (!isRecord(customer)) throw new Error('No customer');
  // By the id that was asked for, his edits are found again.
  return withWaitingWrites({ ...readCustomer(customer), id });
}

export function useCrmDashboard() {
  const query = useQuery({ queryKey: ['crm', 'dashboard'], queryFn: fetchStats });
  useDeliveries(query.refetch);
  return query;
}

/** The first customers that fit, those who came last on top. While a new search runs, what the last one has found stays. */
export function useCustomers(search: string, segment: CrmSegment | 'all') {
  const query = useQuery({
    queryKey: ['crm', 'customers', search, segment],
    queryFn: () => fetchPage(search, segment),
    placeholderData: (before: CustomerPage | undefined, queryBefore) =>
      queryBefore?.queryKey[3] === segment ? before : undefined,
  });
  useDeliveries(query.refetch);
  return query;
}

export function useCustomer(id: string) {
  const query = useQuery({ queryKey: ['crm', 'customer', id], queryFn: () => fetchCustomer(id) });
  useDeliveries(query.refetch);
  return query;
}
