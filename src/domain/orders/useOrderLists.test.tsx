import { notifyManager, QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { apiClient } from '@/server/http';
import type { PosOrder } from './types';
import { useOrders } from './useOrderLists';

jest.mock('socket.io-client', () => ({ io: () => ({ on: jest.fn(), connected: false }) }));
notifyManager.setNotifyFunction((notify) => act(notify));

const client = new QueryClient({ defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY } } });
const Cache = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);
afterAll(() => client.clear());

test('a list fetched anew keeps its rows, and the tables follow guests’ orders only', async () => {
  attachQueryClient(client);
  let rows: PosOrder[] = [];
  const get = jest
    .spyOn(apiClient, 'get')
    .mockImplementation(async () => ({ data: { data: JSON.parse(JSON.stringify(rows)) } }));
  const staff = Array.from({ length: 200 }, (_, n) => ({
    _id: `s${n}`,
    orderType: 'counter',
    createdBy: 'u1',
  }));
  const guest: PosOrder = { _id: 'g1', customerTableQrOrder: true, status: 'pending' };
  client.setQueryData(['tables', 'default'], []);
  const tablesWait = () => client.getQueryState(['tables', 'default'])?.isInvalidated;

  const open = () => renderHook(() => useOrders({ view: 'list' }), { wrapper: Cache });
  const { result } = open();
  const fetchAnew = async (next: PosOrder[]) => {
    rows = next;
    await act(() => result.current.refetch());
    await waitFor(() => expect(result.current.data).toHaveLength(next.length));
  };
  await waitFor(() => expect(result.current.data).toEqual([]));
  expect(get.mock.calls[0]?.[1]?.params).toMatchObject({ view: 'list', hoursAgo: 168, limit: 200 });
  await fetchAnew(staff);
  expect(tablesWait()).toBe(false);

  const before = result.current.data;
  await fetchAnew([guest, ...staff]);
  expect(result.current.data?.slice(1).every((row, place) => row === before?.[place])).toBe(true);
  expect(tablesWait()).toBe(true);

  client.setQueryData(['tables', 'default'], []);
  const unchanged = result.current.data;
  await fetchAnew([guest, ...staff]);
  expect(result.current.data).toBe(unchanged);
  expect(tablesWait()).toBe(false);
  // Another screen with the same list brings no news.
  open();
  expect(tablesWait()).toBe(false);
});
