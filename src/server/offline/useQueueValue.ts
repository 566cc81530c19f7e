import { useEffect, useState } from 'react';
import { events } from '@/platform/events';
import { shareById } from '@/utils/shareById';
import { OFFLINE_MUTATION_QUEUE_CHANGED } from './mutationStore';

/**
 * What `read` makes of the writes that wait on the device, or were refused; read again after each change of them. A failed
 * read changes nothing. Give a function that stays the same.
 */
export function useQueueValue<T>(read: () => Promise<T>, initial: T): T {
  const [value, setValue] = useState(initial);
  useEffect(() => {
    let isMounted = true;
    const refresh = () =>
      read().then(
        (next) => {
          if (isMounted) setValue((before) => shareById(before, next));
        },
        () => undefined,
      );
    void refresh();
    const subscription = events.on(OFFLINE_MUTATION_QUEUE_CHANGED, refresh);
    return () => {
      isMounted = false;
      subscription.remove();
    };
  }, [read]);
  return value;
}
