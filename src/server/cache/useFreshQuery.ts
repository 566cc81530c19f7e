import { type UseQueryOptions, useQuery } from '@tanstack/react-query';

/**
 * For a form, and whatever else begins with what the server has now: nothing is kept for the next visit. An older copy would
 * show, and save, what others have changed since.
 */
export const useFreshQuery = <Data>(options: UseQueryOptions<Data>) => useQuery({ ...options, gcTime: 0 });
