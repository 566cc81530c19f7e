import { useQuery } from '@tanstack/react-query';
import { businessDayAPI } from '@/domain/businessDay/api';
import { shortAtFirst } from '@/server/cache/firstTry';
import { entityId } from '@/utils/ids';
import { isRecord, readText, unwrapList } from '@/utils/serverValues';

export interface ListedDay {
  id: string;
  businessDate: string;
  isOpen: boolean;
}

/** The last month's trading days, the newest first. */
export function useRecentBusinessDays({ enabled }: { enabled: boolean }) {
  return useQuery({
    queryKey: ['businessDays', 'recent'],
    queryFn: async (context) => {
      const { data } = await businessDayAPI.listBusinessDays({ limit: 31 }, shortAtFirst(context));
      return unwrapList(data)
        .filter(isRecord)
        .map(
          (day): ListedDay => ({
            id: entityId(day),
            businessDate: readText(day.businessDate),
            isOpen: day.status === 'open',
          }),
        );
    },
    staleTime: 120_000,
    refetchOnWindowFocus: false,
    enabled,
  });
}
