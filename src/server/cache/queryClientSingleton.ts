import type { QueryClient } from '@tanstack/react-query';

let queryClient: QueryClient | null = null;

/** The root component registers the one cache of server data, so that code outside screens can reach it. */
export function attachQueryClient(client: QueryClient): void {
  queryClient = client;
}

/** Null until the root component's module has loaded: readers then do nothing. */
export function getQueryClient(): QueryClient | null {
  return queryClient;
}
