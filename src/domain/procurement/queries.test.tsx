/*
 * Checks how the paged list of orders reads its pages, with a mocked `purchaseAPI.list` in place
 * of the server. It scrolls to 60 of 65 orders, refetches after two of them have changed, and then
 * repeats this with a server that caps its replies. The steps build on one another, since the
 * cache and the reader keep their state between them.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { type PageParams, purchaseAPI } from './api';
import { usePurchaseOrders } from './queries';
import { readOrder } from './readRecords';

/**
 * Without a limit no timer is set to collect unused queries; the cache is emptied after each test
 * instead.
 */
const client = new QueryClient({ defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY } } });
afterEach(() => client.clear());

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);

test('what was scrolled through is read anew with one request, and what has not changed stays', async () => {
  const orders = Array.from({ length: 65 }, (_, place) => ({
    _id: `o${place}`,
    updatedAt: 'before',
    vendor: { name: 'Greenbasket', phone: '98' },
  }));
  // More than the 65 orders there are, so at first no reply is cut short.
  let mostRows = 1_000;
  const list = jest.spyOn(purchaseAPI, 'list').mockImplementation(async (params: PageParams = {}) => {
    const { page = 1, limit = 20 } = params;
    const rows = orders.slice((page - 1) * limit, page * limit).slice(0, mostRows);
    return { items: rows.map(readOrder), page, pages: Math.ceil(65 / limit), total: 65 };
  });
  const { result } = renderHook(usePurchaseOrders, { wrapper });
  for (const count of [20, 40, 60]) {
    await waitFor(() => expect(result.current.data).toHaveLength(count));
    if (count < 60) await act(() => result.current.fetchNextPage());
  }
  // The first page, and then all others at once.
  expect(list).toHaveBeenCalledTimes(2);
  // `changed` compares with these by identity, so an order that was replaced by an equal copy
  // would count as changed.
  const before = result.current.data!;

  list.mockClear();
  orders[30]!.updatedAt = 'now';
  // The order itself has not changed.
  orders[40]!.vendor.phone = '99';
  await act(() => result.current.refetch());
  // Three loaded pages of 20 make one request for 60.
  expect(list.mock.calls).toEqual([[{ page: 1, limit: 60 }]]);
  const changed = () => result.current.data!.filter((order, place) => order !== before[place]);
  await waitFor(() => expect(changed().map(({ _id }) => _id)).toEqual(['o30', 'o40']));

  // Some servers give no more than so many at once.
  mostRows = 50;
  // The reply now ends after 50 orders, so page 3 can't be cut from it whole and is requested
  // singly. The next call does the same for page 4, with the last five orders.
  await act(() => result.current.refetch());
  await act(() => result.current.fetchNextPage());
  await waitFor(() =>
    expect(result.current.data!.map(({ _id }) => _id)).toEqual(orders.map(({ _id }) => _id)),
  );
});
