import type { StoreApi } from 'zustand';
import { openTill, putInTill } from '@/platform/till';
import { currentAccountStamp, isSameRestaurant, type RestaurantStamp } from '@/server/session/accountStamp';
import { useAuthStore } from '@/server/session/authStore';
import { parseJson } from '@/utils/parseJson';
import { isRecord } from '@/utils/serverValues';

interface Kept<Fields> {
  key: string;
  fields: readonly (keyof Fields)[];
  /** Lays what the device keeps under what has changed since the start. */
  merge(stored: Partial<Fields>, now: Fields): Partial<Fields>;
  /** How a field's value is stored; by default as it is. */
  toStored?(fields: Fields): object;
}

/**
 * Keeps fields of a store on the device, with the restaurant they belong to. When another restaurant signs in, the fields
 * are reset before a screen can show them.
 */
export function keepForRestaurant<Fields extends object>(
  store: Pick<StoreApi<Fields>, 'getState' | 'setState' | 'getInitialState' | 'subscribe'>,
  { key, fields, merge, toStored = (kept) => kept }: Kept<Fields>,
): void {
  const ownerKey = `${key}/restaurant`;
  let owner: RestaurantStamp | null = null;

  const pick = (from: Fields) =>
    Object.fromEntries(fields.map((field) => [field, from[field]])) as unknown as Fields;
  const isChanged = (a: Fields, b: Fields) => fields.some((field) => a[field] !== b[field]);

  const put = () => {
    putInTill(key, () => JSON.stringify({ state: toStored(pick(store.getState())), version: 0 }));
    putInTill(ownerKey, () => JSON.stringify(owner));
  };

  const follow = () => {
    const account = currentAccountStamp();
    if (!account?.restaurantId || isSameRestaurant(owner, account)) return;
    const isTakenOver = owner !== null;
    owner = { restaurantId: account.restaurantId, apiBase: account.apiBase };
    if (isTakenOver) store.setState(pick(store.getInitialState()));
    put();
  };

  store.subscribe((state, before) => {
    if (isChanged(state, before)) put();
  });
  useAuthStore.subscribe((state, before) => {
    if (state.user !== before.user) follow();
  });

  openTill({
    prefix: key,
    restore(texts) {
      follow();
      const storedOwner = parse(texts.get(ownerKey)) as RestaurantStamp | null;
      if (storedOwner && owner && !isSameRestaurant(storedOwner, owner)) return put();
      owner ??= storedOwner;
      const stored = parse(texts.get(key))?.state;
      if (isRecord(stored)) store.setState(merge(stored as Partial<Fields>, store.getState()));
    },
  });
}

function parse(text: string | undefined): Record<string, unknown> | null {
  const value = parseJson(text);
  return isRecord(value) ? value : null;
}
