import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import type { PosOrder } from '@/domain/orders/types';
import { ordersTabQuery } from '@/domain/orders/useOrderLists';
import { apiClient } from '@/server/http';
import { useOnlineOrdersList } from './useOnlineOrdersList';

const client = new QueryClient({ defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY } } });
const Cache = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);
afterAll(() => client.clear());

test('a guest who waits behind a hundred newer orders can be answered', async () => {
  const orders = Array.from(
    { length: 102 },
    (_, n): PosOrder => ({
      _id: `o${n}`,
      globalQrOrder: true,
      isPaid: true,
      status: n < 101 ? 'confirmed' : 'pending',
    }),
  );
  const none = { data: [], count: 0 };
  client.setQueryData(ordersTabQuery(24).queryKey, {
    allOrders: orders,
    bundle: {
      hoursAgo: 24,
      counts: { 'dine-in': 0, counter: 0, qr: 102, total: 102 },
      categories: { 'dine-in': none, counter: none, qr: { data: orders, count: 102 } },
    },
  });
  jest.spyOn(apiClient, 'get').mockResolvedValue({ data: { data: orders.slice(0, 100), total: 102 } });
  const { result } = renderHook(() => useOnlineOrdersList({}), { wrapper: Cache });
  await waitFor(() => expect(result.current.data?.rows).toHaveLength(101));
  expect(result.current.data).toMatchObject({ total: 102 });
  expect(result.current.data?.rows.at(-1)).toBe(orders[101]);
});
