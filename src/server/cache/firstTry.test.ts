/*
 * Fetches one query twice, each time failing once, and records the timeout given to each try.
 */
import { QueryClient } from '@tanstack/react-query';
import { shortAtFirst } from './firstTry';

test('only the first try is short, also when the same is asked for again later', async () => {
  const client = new QueryClient({ defaultOptions: { queries: { retry: 1, retryDelay: 0 } } });
  const limits: unknown[] = [];
  const ask = () =>
    client.fetchQuery({
      queryKey: ['reports'],
      async queryFn(context) {
        limits.push(shortAtFirst(context).timeout);
        // Calls 1 and 3 fail; their retries, 2 and 4, answer.
        if (limits.length % 2 === 1) throw new Error('Lost');
        return limits.length;
      },
    });
  await ask();
  // Without a `staleTime` this fetches again, its failure count back at zero.
  await ask();
  expect(limits).toEqual([13_000, undefined, 13_000, undefined]);
  client.clear();
});
