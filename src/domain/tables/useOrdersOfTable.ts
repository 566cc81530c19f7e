import { useQuery } from '@tanstack/react-query';
import { fetchOpenOrders } from './qrOrders';

interface Options {
  enabled?: boolean;
  /** Told how many orders are open at the table. A search finds only some: it counts nothing. */
  onCounted?: (tableId: string, count: number) => void;
}

/** The open orders of a table, as the server knows them; asked anew with each event that concerns tables. */
export function useOrdersOfTable(tableId: string, search = '', { enabled = true, onCounted }: Options = {}) {
  return useQuery({
    queryKey: ['tables', 'qr-orders', tableId, search],
    queryFn: async () => {
      const open = await fetchOpenOrders(tableId, search);
      if (search === '') onCounted?.(tableId, open.count);
      return open;
    },
    enabled: enabled && tableId !== '',
    gcTime: 20_000,
    retry: false,
    refetchOnWindowFocus: false,
  });
}
