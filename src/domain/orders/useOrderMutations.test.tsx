/*
 * Sends the order mutations through the real apiClient into a transport held in memory, and checks
 * what they leave in the cached orders and tables. `answer` makes each reply and `log` takes the
 * requests; a test replaces `answer` before it sends. beforeEach puts back both, a signed-in
 * session and a cache with two orders and one table, so each test starts with the guest's order g1
 * waiting at table t1. The lists are read straight from the cache through orders() and tables().
 */
import { notifyManager, QueryClient, QueryClientProvider, QueryObserver } from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import type { TableRow } from '@/domain/tables/types';
import { sandbox } from '@/platform/sandbox';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { apiClient } from '@/server/http';
import { attachSession } from '@/server/http/sessionStep';
import { setCachedUserJson } from '@/server/session/cachedUser';
import { type Reply, type SentRequest, transportTo } from '@/testing/transport';
import { putCachedOrder } from './cachedOrders';
import type { CreateOrderPayload, PosOrder } from './types';
import { useCompletePreOrder, useCreateOrder, useMarkPaid, useUpdateOrderStatus } from './useOrderMutations';

notifyManager.setNotifyFunction((notify) => act(notify));

const client = new QueryClient({ defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY } } });
const Cache = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);
/**
 * The hook is read once, right after it is rendered. mutateAsync stays usable, but fields such as
 * isPending would keep their first value.
 */
const mutation = <T,>(hook: () => T) => renderHook(hook, { wrapper: Cache }).result.current;

const ORDERS = ['orders', {}];
const TABLES = ['tables', 'default'];
const guest: PosOrder = { _id: 'g1', status: 'pending', customerTableQrOrder: true, table: 't1' };
const table: TableRow = { _id: 't1', pendingCustomerQrOrder: guest, currentOrder: null, activeOrderCount: 1 };
const orders = () => client.getQueryData<PosOrder[]>(ORDERS);
const tables = () => client.getQueryData<TableRow[]>(TABLES);

let log: SentRequest[];
let answer: () => Reply | 'lost';

// What an order sets off a moment later would come in the next test.
beforeAll(() => void jest.useFakeTimers());
afterEach(() => jest.clearAllTimers());

beforeEach(() => {
  sandbox.reset();
  sandbox.set('network.state', {});
  setCachedUserJson(JSON.stringify({ _id: 'u1', restaurantId: 'r1' }));
  log = [];
  answer = () => ({});
  // The arrow looks `answer` up at each request; passing the function itself would fix the first
  // one and ignore what a test assigns later.
  apiClient.defaults.adapter = transportTo(() => answer(), log);
  const refused = {
    outcome: 'NO_REFRESH_TOKEN',
    accessToken: null,
    refreshToken: null,
    sessionDead: false,
  } as const;
  attachSession({
    authorizeRequest: async () => ({ allowed: true, accessToken: 'token' }),
    getAccessToken: () => 'token',
    getRefreshToken: () => null,
    isAuthenticated: () => true,
    ensureFreshAccessToken: async () => refused,
    forceRefresh: async () => refused,
    renewRefusedToken: async () => refused,
    judgeRenewedToken: () => undefined,
    expireSession: async () => undefined,
  });
  attachQueryClient(client);
  client.clear();
  client.setQueryData(ORDERS, [guest, { _id: 'o2', status: 'pending' }]);
  client.setQueryData(TABLES, [table]);
});
afterAll(() => client.clear());

describe('accepting a guest’s order', () => {
  const change = { id: 'g1', status: 'Confirmed', tableId: 't1' };
  const accept = async () => {
    const { mutateAsync } = mutation(useUpdateOrderStatus);
    let shown: unknown;
    // The test's own reply is held here, for the new `answer` would otherwise call itself without
    // end. The new one notes what the lists show when the request arrives, before any reply.
    const reply = answer;
    answer = () => {
      shown = [orders()?.[0]?.status, tables()?.[0]?.pendingCustomerQrOrder];
      return reply();
    };
    // A copy for each call, so that nothing written into the variables reaches the next one. A
    // refusal becomes the outcome instead of ending the test.
    const outcome = await act(() => mutateAsync({ ...change }).catch((error) => error));
    return { shown, outcome };
  };

  test('shows before the server answers', async () => {
    expect((await accept()).shown).toEqual(['confirmed', null]);
    expect(tables()?.[0]?.currentOrder).toMatchObject({
      _id: 'g1',
      status: 'confirmed',
      sendToKitchen: true,
    });
    expect(orders()?.[1]?.status).toBe('pending');
  });

  test('stops older replies, and keeps what was shown since they were asked for', async () => {
    let reply: (rows: PosOrder[]) => void = () => undefined;
    const queryFn = () => new Promise<PosOrder[]>((resolve) => (reply = resolve));
    // The seeded list counts as stale without a staleTime, so this starts a request, which hangs
    // until `reply` is called.
    const fetching = client.fetchQuery({ queryKey: ORDERS, queryFn });
    putCachedOrder({ _id: 'new', orderType: 'takeaway' });
    await accept();
    // This reply knows neither the new order nor the acceptance. Stored as it is, it would leave
    // one row, g1, pending again.
    reply([guest]);
    await fetching;
    expect(orders()).toMatchObject([{ _id: 'new' }, { _id: 'g1', status: 'confirmed' }, { _id: 'o2' }]);
  });

  test('has the lists read after all whose replies it has stopped', async () => {
    const queryFn = jest.fn(() => new Promise<PosOrder[]>(() => undefined));
    // The seeded list is fresh for a minute, so subscribing fetches nothing and the first call
    // comes from the invalidation.
    const onScreen = new QueryObserver(client, { queryKey: ORDERS, queryFn, staleTime: 60_000 });
    const leave = onScreen.subscribe(() => undefined);
    void client.invalidateQueries({ queryKey: ORDERS });
    expect(queryFn).toHaveBeenCalledTimes(1);
    answer = () => ({ body: { data: { ...guest, status: 'confirmed' } } });
    await accept();
    // The acceptance stopped the running read, whose news would be lost without this second one.
    expect(queryFn).toHaveBeenCalledTimes(2);
    leave();
  });

  test('is taken back when the server refuses', async () => {
    answer = () => ({ status: 409 });
    const { shown, outcome } = await accept();
    expect([shown, outcome]).toMatchObject([['confirmed', null], { response: { status: 409 } }]);
    expect([orders()?.[0], tables()]).toEqual([guest, [table]]);
  });

  test('stays when it waits for the network', async () => {
    sandbox.set('network.state', { isConnected: false });
    const { outcome } = await accept();
    expect(outcome).toMatchObject({ code: 'ERR_OFFLINE' });
    expect(orders()?.[0]?.status).toBe('confirmed');
    // This order is further on than confirmed: accepting clears guestQrAddOnPending but must not
    // set `preparing` back.
    client.setQueryData(ORDERS, [{ ...guest, status: 'preparing', guestQrAddOnPending: true }]);
    await accept();
    expect(orders()).toMatchObject([{ status: 'preparing', guestQrAddOnPending: false }]);
  });
});

test('the same payment tried again keeps its key', async () => {
  answer = () => ({ status: 500 });
  // One object for both tries matters: the key is written into it, and a new object would get a
  // new key.
  const payment = { id: 'o2', paymentMethod: 'cash' };
  const { mutateAsync } = mutation(useMarkPaid);
  for (let attempt = 0; attempt < 2; attempt++) await act(() => mutateAsync(payment).catch(() => undefined));
  expect(log).toHaveLength(2);
  const [first, second] = log.map(({ headers }) => headers['idempotency-key']);
  expect(first).toMatch(/^[0-9a-f-]{36}$/);
  expect(second).toBe(first);
  // A failed payment changes no row, since the lists are written only on success.
  expect(orders()?.[1]).toEqual({ _id: 'o2', status: 'pending' });
});

test('a payment shows in the lists and frees the table', async () => {
  client.setQueryData(ORDERS, [
    { ...guest, status: 'confirmed' },
    { _id: 'ahead', orderType: 'pre-order', status: 'pending' },
    { _id: 'parcel', orderType: 'takeaway', status: 'preparing' },
  ]);
  client.setQueryData(TABLES, [{ ...table, currentOrder: guest, pendingCustomerQrOrder: null }]);
  const { mutateAsync } = mutation(useMarkPaid);
  // The replies are empty, so the states below are worked out on the device: g1 is completed by
  // its payment, while the pre-order and the takeaway order are paid but keep their status.
  await act(() => mutateAsync({ id: 'g1', paymentMethod: 'upi', tableId: 't1' }));
  for (const id of ['ahead', 'parcel']) await act(() => mutateAsync({ id, paymentMethod: 'upi' }));
  expect(orders()).toMatchObject([
    { paymentStatus: 'paid', status: 'completed' },
    { paymentStatus: 'paid', status: 'pending', preOrderStatus: 'SCHEDULED' },
    { paymentStatus: 'paid', status: 'preparing' },
  ]);
  expect(tables()).toMatchObject([{ currentOrder: null, activeOrderCount: 0 }]);

  // The reply says `served`, yet the row must end as completed; the total of 90 is taken over from
  // it.
  answer = () => ({ body: { data: { _id: 'ahead', status: 'served', totalAmount: 90 } } });
  const completion = mutation(useCompletePreOrder);
  await act(() => completion.mutateAsync({ id: 'ahead' }));
  expect(orders()?.[1]).toMatchObject({ status: 'completed', preOrderStatus: 'COMPLETED', totalAmount: 90 });
});

test('a new sale stands at the head of the list, once', async () => {
  const sale: CreateOrderPayload = {
    clientOrderId: 'sale-1',
    orderType: 'counter',
    items: [],
    paymentMethod: 'cash',
    paymentStatus: 'paid',
    skipStockDeduction: true,
  };
  // The reply has an id alone; order type and payment status come from the payload.
  answer = () => ({ body: { data: { _id: 'o3' } } });
  const { mutateAsync } = mutation(useCreateOrder);
  // Both tries send the same clientOrderId and are answered with the same o3, which must not add a
  // second row.
  for (let attempt = 0; attempt < 2; attempt++) await act(() => mutateAsync(sale));
  expect(orders()?.map(({ _id }) => _id)).toEqual(['o3', 'g1', 'o2']);
  expect(orders()?.[0]).toMatchObject({ status: 'completed', paymentStatus: 'paid', orderType: 'counter' });
});
