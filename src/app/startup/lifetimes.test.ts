/*
 * Checks that one user's data doesn't reach the next. The test finds the zustand stores by
 * scanning the source, writes the mark 'left' into their data fields, signs in other people and
 * compares the stores that still hold the mark with the two lists of permitted ones. A new store
 * that keeps its mark therefore fails the test until it is cleared or listed.
 */
import { readdirSync, readFileSync } from 'node:fs';
import type { StoreApi } from 'zustand';
import { useAuthStore } from '@/server/session/authStore';
import { forgetAfter } from '@/server/session/lifetimes';
import { connectParts } from './connectParts';

type Store = StoreApi<Record<string, unknown>>;

/** What a colleague finds as it was. */
const OF_THE_RESTAURANT = [
  'useBusinessDayStore',
  'useCartStore',
  'useDineInStore',
  'useHoldOrderStore',
  'useNextBillNumberStore',
  'usePosUiStore',
  'useWhatsAppEntitlementsStore',
];

/**
 * What is nobody's, names the owner of each entry, or is emptied by the screen or the work that fills it. Any other store
 * needs a `forgetAfter`.
 */
const OF_THE_DEVICE = [
  'useAppLockStore',
  'useAppUpdateStore',
  'useDeliveryStore',
  'useKitchenBoard',
  'useKitchenTab',
  'useOfflineStore',
  'useRest',
  'useSalePrintStore',
  'useToastStore',
];
/**
 * Fields with these names are neither marked nor checked, whichever store they are in.
 */
const TELL_NOTHING = ['lastFetchedAt', 'lastSyncError', 'loading', 'syncStatus', 'taps'];

/**
 * A zustand hook is a function that also carries `getInitialState`. The auth store is left out
 * because `signIn` itself sets it.
 */
const isStore = (entry: [string, unknown]): entry is [string, Store] =>
  typeof entry[1] === 'function' && 'getInitialState' in entry[1] && entry[1] !== useAuthStore;

/** All stores of the app, but for settings, which stay on the device. */
const stores = readdirSync('src', { recursive: true, encoding: 'utf8' })
  .filter((file) => /\.tsx?$/.test(file) && !file.includes('.test.'))
  .filter((file) => readFileSync(`src/${file}`, 'utf8').includes("from 'zustand'"))
  .flatMap((file) => Object.entries(require(`@/${file.replace(/\.tsx?$/, '')}`)).filter(isStore))
  .filter(([, store]) => !('persist' in store));

/**
 * Functions are skipped because they are the store's actions: overwritten with 'left', they could
 * no longer be called by a clean-up.
 */
const fieldsOf = (store: Store) =>
  Object.entries(store.getInitialState()).flatMap(([field, value]) =>
    typeof value === 'function' || TELL_NOTHING.includes(field) ? [] : [field],
  );

const leftIn = (store: Store) => fieldsOf(store).filter((field) => store.getState()[field] === 'left');
const notEmpty = () => stores.flatMap(([name, store]) => (leftIn(store).length > 0 ? [name] : [])).sort();

/**
 * Goes through signed out first, so that the old session ends before the new one begins. The user
 * is set before `isAuthenticated`, so whoever follows that flag finds the new user.
 */
function signIn(_id: string, restaurantId: string): void {
  useAuthStore.setState({ isAuthenticated: false, user: null });
  useAuthStore.getState().setUser({ _id, role: 'owner', restaurantId });
  useAuthStore.setState({ isAuthenticated: true });
}

// Registered before the test calls `connectParts`, so that a clean-up that throws comes ahead of
// those added there and must not keep them from running.
forgetAfter('session', () => {
  throw new Error('One that fails');
});

test('whoever signs in finds nothing in the app that somebody else has left there', () => {
  jest.useFakeTimers();
  connectParts();
  signIn('u1', 'r1');
  for (const [, store] of stores) {
    store.setState(Object.fromEntries(fieldsOf(store).map((field) => [field, 'left'])));
  }
  signIn('u2', 'r1');
  expect(notEmpty()).toEqual([...OF_THE_RESTAURANT, ...OF_THE_DEVICE].sort());
  // A colleague in the same restaurant finds this one field of the store as it was; its other
  // marked fields must be cleared.
  expect(leftIn(new Map(stores).get('usePosUiStore')!)).toEqual(['pendingQrOrdersNav']);
  signIn('u3', 'r2');
  // With another restaurant, the restaurant's stores must be empty too. `notEmpty` sorts its names
  // and this list isn't sorted here, so `OF_THE_DEVICE` has to stay in alphabetical order.
  expect(notEmpty()).toEqual(OF_THE_DEVICE);
});
