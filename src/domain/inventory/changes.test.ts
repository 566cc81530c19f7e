import { QueryClient, QueryObserver } from '@tanstack/react-query';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { showWaitingChanges } from '@/server/cache/waitingChanges';
import { apiClient } from '@/server/http/client';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { MINUTE, storeSession, tokenFor } from '@/testing/launchApp';
import { type SentRequest, transportTo } from '@/testing/transport';
import { adjustStock } from './changes';
import { materialsQuery, readStock } from './materials';
import { parseUsageReport, USAGE } from './useUsage';
import './writeKinds';

afterAll(() => AuthSessionManager.stopWatchdog());

test('after an adjustment the stock is what the server says, and the whole list is not read for it', async () => {
  const client = new QueryClient({ defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY } } });
  attachQueryClient(client);
  const log: SentRequest[] = [];
  const books = { _id: 'm1', name: 'Paneer', unit: 'kg', currentStock: 4, updatedAt: '2027-01-01T10:00:00Z' };
  apiClient.defaults.adapter = transportTo(({ method, path }) => {
    if (path === '/raw-materials/m1') return { body: { data: { ...books } } };
    // A sale has taken 1 kg meanwhile.
    if (method === 'POST') Object.assign(books, { currentStock: 8, updatedAt: '2027-01-01T11:00:00Z' });
    return { body: { data: method === 'POST' ? books : [{ ...books }] } };
  }, log);
  const user = { _id: 'owner', name: 'Imran', restaurant_id: 'r1' };
  storeSession({ accessToken: tokenFor(15 * MINUTE), refreshToken: 'r1', generation: 1, user });
  showWaitingChanges();
  AuthSessionManager.markConsumersBound();
  await AuthSessionManager.hydrate();
  const list = new QueryObserver(client, materialsQuery('r1'));
  const stop = list.subscribe(() => undefined);
  await list.refetch();
  const stock = () =>
    list.getCurrentResult().data?.map(({ currentStock, unit }) => `${currentStock} ${unit}`);
  expect(stock()).toEqual(['4 kg']);

  client.setQueryData(USAGE, {});
  log.length = 0;
  await adjustStock('m1', { quantity: 5, type: 'add' }, 'k1');
  expect(stock()).toEqual(['8 kg']);
  // It counts as usage or waste.
  expect(client.getQueryState(USAGE)?.isInvalidated).toBe(true);
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(log.map(({ method, path }) => `${method} ${path}`)).toEqual(['POST /raw-materials/m1/adjust-stock']);

  // Another device has counted it, in grams from now on.
  Object.assign(books, { currentStock: 2_000, unit: 'grams', updatedAt: '2027-01-01T12:00:00Z' });
  await readStock('m1');
  expect(stock()).toEqual(['2000 grams']);
  stop();
  client.clear();
});

test('usage is read however the server wraps it', () => {
  const rows = [{ rawMaterial: { _id: 'm1' }, totalUsed: 3, wastage: 1 }];
  const bodies = [
    { usage: rows },
    { data: { usage: rows } },
    { data: { data: { usage: rows } } },
    { data: { data: rows } },
  ];
  for (const body of [rows, { data: rows }, ...bodies]) {
    expect(parseUsageReport(body)).toEqual({ totalUsed: 3, totalWastage: 1, usedById: { m1: 3 } });
  }
});
