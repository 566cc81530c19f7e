import { QueryClient } from '@tanstack/react-query';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { isAuthHttpError, isAuthSessionEndedError } from '@/server/http/errors';

function shouldRetry(failures: number, error: unknown): boolean {
  if (isAuthSessionEndedError(error)) return false;
  return failures < (isAuthHttpError(error) ? 2 : 1);
}

/** If the session had run out, it is being renewed: try again soon. */
const retryDelay = (failures: number, error: unknown): number =>
  isAuthHttpError(error) ? 500 + 500 * failures : Math.min(1000 * 2 ** failures, 4000);

/**
 * The app's cache of server data. `networkMode: 'always'` because the HTTP client and its offline queue handle a
 * missing network. In a browser the query library would otherwise hold requests back by itself.
 */
export const queryClient = new QueryClient({
  defaultOptions: {
    queries: { staleTime: 30_000, retry: shouldRetry, retryDelay, networkMode: 'always' },
    mutations: { networkMode: 'always' },
  },
});

attachQueryClient(queryClient);
