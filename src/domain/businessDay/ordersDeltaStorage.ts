import { storage } from '@/platform/storage';

const PREFIX = 'tavolex_orders_delta_v1_';

let isCleared = false;

/** Removes what older versions of the app kept of the order lists. Nothing writes these keys now, so once is enough. */
export function clearOrdersDeltaStorage(): void {
  if (isCleared) return;
  isCleared = true;
  storage
    .getAllKeys()
    .then((keys) => storage.multiRemove(keys.filter((key) => key.startsWith(PREFIX))))
    .catch(() => {
      isCleared = false;
    });
}
