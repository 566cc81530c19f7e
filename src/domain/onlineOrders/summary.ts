import { useQuery } from '@tanstack/react-query';
import { formatDecimal, isRecord, unwrapData } from '@/utils/serverValues';
import { onlineOrdersAPI } from './api';

const COUNTS = ['total', 'new', 'cooking', 'packed', 'cancelled'] as const;
const TODAY = ['orders', 'revenue', 'averageTicket'] as const;

/** Figures of the orders that guests placed themselves. */
export interface OnlineOrdersSummary {
  hoursAgo: number;
  /** "new" holds also those that wait to be accepted. */
  counts: Record<(typeof COUNTS)[number], number>;
  /** Since midnight; money in whole rupees. */
  today: Record<(typeof TODAY)[number], number>;
}

const readFigures = <Name extends string>(source: unknown, names: readonly Name[]) =>
  Object.fromEntries(
    names.map((name) => [name, isRecord(source) ? formatDecimal(source[name]) : 0]),
  ) as Record<Name, number>;

async function fetchSummary(hoursAgo: number): Promise<OnlineOrdersSummary> {
  const { data: body } = await onlineOrdersAPI.getSummary({ hoursAgo });
  const summary = unwrapData<Record<string, unknown> | null>(body);
  return {
    hoursAgo,
    counts: readFigures(summary?.counts, COUNTS),
    today: readFigures(summary?.today, TODAY),
  };
}

/** One cache entry for all screens that ask for the same hours. */
export const useOnlineOrdersSummary = (hoursAgo = 24) =>
  useQuery({
    queryKey: ['online-orders', 'summary', hoursAgo],
    queryFn: () => fetchSummary(hoursAgo),
    refetchInterval: 30_000,
    staleTime: 10_000,
  });
