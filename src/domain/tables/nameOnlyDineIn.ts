import { useQuery } from '@tanstack/react-query';
import { orderAPI } from '@/domain/orders/api';
import { showWhileSaving } from '@/server/cache/showWhileSaving';
import { isRecord } from '@/utils/serverValues';

/** Guests who scan the restaurant's own code may eat in without naming a table. */
interface NameOnlyDineIn {
  isOn: boolean;
  /** The restaurant takes orders to eat in at all. */
  isOffered: boolean;
}

const queryKey = ['online-ordering', 'name-only-dine-in'];

async function fetchNameOnlyDineIn(): Promise<NameOnlyDineIn> {
  const { data: body } = await orderAPI.getOnlineOrderingDashboard();
  const inner = (record: unknown, name: string) => (isRecord(record) ? record[name] : undefined);
  const settings = inner(inner(inner(body, 'data'), 'store'), 'settings');
  return {
    isOn: inner(settings, 'allowDineInWithoutTable') === true,
    isOffered: inner(settings, 'enableDineIn') !== false,
  };
}

/** Asks anew each time that a screen with the switch opens. */
export const useNameOnlyDineIn = () =>
  useQuery({
    queryKey,
    queryFn: fetchNameOnlyDineIn,
    staleTime: 0,
    gcTime: Number.POSITIVE_INFINITY,
    retry: false,
  });

/** On the screen at once, and back again when the server refuses. */
export const saveNameOnlyDineIn = (isOn: boolean) =>
  showWhileSaving(
    queryKey,
    (known: NameOnlyDineIn) => ({ ...known, isOn }),
    () => orderAPI.patchOnlineOrderingSettings({ allowDineInWithoutTable: isOn }),
  );
