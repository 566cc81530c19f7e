import { useQuery } from '@tanstack/react-query';
import { orderAPI } from '@/domain/orders/api';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { isOfflineQueuedError } from '@/server/http';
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

/** On the screen at once, and back again when the server refuses. True when the server has it. */
export async function saveNameOnlyDineIn(isOn: boolean): Promise<true> {
  const client = getQueryClient();
  // A reply on its way would bring the old value back.
  await client?.cancelQueries({ queryKey });
  const show = (value: boolean) =>
    client?.setQueryData<NameOnlyDineIn>(queryKey, (known) => ({ isOffered: true, ...known, isOn: value }));
  show(isOn);
  try {
    await orderAPI.patchOnlineOrderingSettings({ allowDineInWithoutTable: isOn });
    return true;
  } catch (error) {
    if (!isOfflineQueuedError(error)) show(!isOn);
    throw error;
  }
}
