import { queryOptions, useQuery } from '@tanstack/react-query';
import { isRecord, membersOf, unwrapData, unwrapPaginated } from '@/utils/serverValues';
import { crmAPI } from './api';
import { readCustomer, readCustomerRow, readStats } from './readCustomer';
import type { CrmCustomer, CrmCustomerRow, CrmDashboardStats, CrmSegment } from './types';

/* Everything about customers is cached below "crm". Only administrators may ask for it: the routes see to that. */

const MOST_ROWS = 100;

/** One page of a list of customers. */
interface CustomerPage {
  rows: CrmCustomerRow[];
  /** Of all that fit, on this page or not. */
  total: number;
}

const fetchStats = async (): Promise<CrmDashboardStats> =>
  readStats(membersOf(unwrapData((await crmAPI.getDashboard()).data)));

async function fetchPage(search: string, segment: CrmSegment | 'all'): Promise<CustomerPage> {
  const { data } = await crmAPI.listCustomers({
    search: search || undefined,
    segment: segment === 'all' ? undefined : segment,
    limit: MOST_ROWS,
  });
  const { items, total } = unwrapPaginated(data);
  return { rows: items.filter(isRecord).map(readCustomerRow), total };
}

async function fetchCustomer(id: string): Promise<CrmCustomer> {
  const customer = unwrapData((await crmAPI.getCustomer(id)).data);
  if (!isRecord(customer)) throw new Error('No customer');
  // Under the id that was asked for: edits that still wait for the network are laid over the record by it.
  return { ...readCustomer(customer), id };
}

export const useCrmDashboard = () => useQuery({ queryKey: ['crm', 'dashboard'], queryFn: fetchStats });

/** The first customers that fit, those who came last on top. While a new search runs, what the last one has found stays. */
export const useCustomers = (search: string, segment: CrmSegment | 'all') =>
  useQuery({
    queryKey: ['crm', 'customers', search, segment],
    queryFn: () => fetchPage(search, segment),
    placeholderData: (before: CustomerPage | undefined, queryBefore) =>
      queryBefore?.queryKey[3] === segment ? before : undefined,
  });

export const customerQuery = (id: string) =>
  queryOptions({ queryKey: ['crm', 'customer', id], queryFn: () => fetchCustomer(id) });

export const useCustomer = (id: string) => useQuery(customerQuery(id));
