import type { QueryClient } from '@tanstack/react-query';

let queryClient: QueryClient | null = null;
const listeners: ((client: QueryClient) => void)[] = [];

/** The root component registers the one cache of server data, so that code outside screens can reach it. */
export function attachQueryClient(client: QueryClient): void {
  queryClient = client;
  for (const tell of listeners) tell(client);
}

/** Null until the root component's module has loaded: readers then do nothing. */
export function getQueryClient(): QueryClient | null {
  return queryClient;
}

/** Calls once there is a cache; at once if there is one. */
export function onQueryClient(listener: (client: QueryClient) => void): void {
  listeners.push(listener);
  if (queryClient) listener(queryClient);
}
