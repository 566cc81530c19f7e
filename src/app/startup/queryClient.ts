import { QueryClient } from '@tanstack/react-query';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { isAuthHttpError, isAuthSessionEndedError } from '@/server/http/errors';

function shouldRetry(failures: number, error: unknown): boolean {
  if (isAuthSessionEndedError(error)) return false;
  return failures < (isAuthHttpError(error) ? 2 : 1);
}

/** A session that is being renewed is soon there again. */
const retryDelay = (failures: number, error: unknown): number =>
  isAuthHttpError(error) ? 500 + 500 * failures : Math.min(1000 * 2 ** failures, 4000);

/**
 * The app's cache of server data. Requests always start: the HTTP client and its offline queue know what to do without a
 * network, and the cache would hold them back, in a browser only.
 */
export const queryClient = new QueryClient({
  defaultOptions: {
    queries: { staleTime: 30_000, retry: shouldRetry, retryDelay, networkMode: 'always' },
    mutations: { networkMode: 'always' },
  },
});

attachQueryClient(queryClient);
