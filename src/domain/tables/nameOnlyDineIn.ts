import { useQuery } from '@tanstack/react-query';
import { orderAPI } from '@/domain/orders/api';
import { membersOf } from '@/utils/serverValues';

async function fetchSettings() {
  const { data: body } = await orderAPI.getOnlineOrderingDashboard();
  return { settings: membersOf(membersOf(membersOf(membersOf(body).data).store).settings) };
}

/**
 * Whether guests who scan the restaurant's own code may eat in without naming a table (`isOn`), and whether the restaurant
 * takes orders to eat in at all (`isOffered`). Asks anew each time that a screen with the switch opens.
 */
export const useNameOnlyDineIn = () =>
  useQuery({
    queryKey: ['online-ordering', 'name-only-dine-in'],
    queryFn: fetchSettings,
    select: ({ settings }) => ({
      isOn: settings.allowDineInWithoutTable === true,
      isOffered: settings.enableDineIn !== false,
    }),
    staleTime: 0,
    gcTime: Number.POSITIVE_INFINITY,
    retry: false,
  });

export const saveNameOnlyDineIn = (isOn: boolean) =>
  orderAPI.patchOnlineOrderingSettings({ allowDineInWithoutTable: isOn });
