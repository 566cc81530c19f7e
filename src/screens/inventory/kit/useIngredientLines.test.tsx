/*
 * Checks when the hook calls an ingredient deleted, with a cached list that is 30 or 90 seconds
 * old. The cache knows only `paneer`, the server's answer adds `new`, and the form starts with
 * `new`, `gone` and `paneer`. Nothing may count as deleted before the answer arrives, and
 * afterwards only `gone`.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { materialsQuery } from '@/domain/inventory/materials';
import { readMaterial } from '@/domain/inventory/readMaterial';
import { apiClient } from '@/server/http';
import { useAuthStore } from '@/server/session/authStore';
import { useIngredientLines } from './useIngredientLines';

/**
 * An infinite time schedules no clean-up timer, which could otherwise keep Jest from exiting.
 */
const client = new QueryClient({ defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY } } });
const Cache = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);
afterEach(() => {
  client.clear();
  jest.restoreAllMocks();
});

// After a minute the list is read anew in any case: not twice.
test.each([30, 90])('an ingredient counts as deleted only by a newer list (%i s old)', async (seconds) => {
  useAuthStore.setState({ user: { _id: 'u1', restaurant: { _id: 'r1' } } });
  const paneer = { _id: 'paneer', name: 'Paneer', unit: 'kg' };
  client.setQueryData(materialsQuery('r1').queryKey, [readMaterial(paneer)], {
    updatedAt: Date.now() - seconds * 1_000,
  });
  const read = jest
    .spyOn(apiClient, 'get')
    .mockResolvedValue({ data: { data: [paneer, { ...paneer, _id: 'new', name: 'Khoya' }] } });
  // A line is the bare id here, so `isDeleted` can be used directly as the filter below.
  const kind = { idOf: (id: string) => id, lineOf: ({ _id }: { _id: string }) => _id };
  const { result } = renderHook(() => useIngredientLines(kind, () => ['new', 'gone', 'paneer']), {
    wrapper: Cache,
  });
  const deleted = () => result.current.lines.filter(result.current.isDeleted);
  expect(deleted()).toEqual([]);
  await waitFor(() => expect(deleted()).toEqual(['gone']));
  expect(read).toHaveBeenCalledTimes(1);
});
