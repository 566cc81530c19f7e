/*
 * Runs the session store, the crew and restaurant saves, the offline queue and the query cache
 * together against a small server held in `books`. `serve` answers the HTTP client through its
 * adapter, and `log` keeps the requests. With `isAway` set, writes are lost and wait in the queue
 * while reads still answer, so a screen can show a new value only if the waiting change is laid
 * over the old answer. `flushQueuedMutations` then sends what waits. Records and flags start
 * afresh before each test, but the session and the adapter are set up once.
 */
import '@/app/startup/connectParts';
import { notifyManager, QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { sandbox } from '@/platform/sandbox';
import { paymentFormOf } from '@/screens/settings/profile/paymentForm';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { showWaitingChanges } from '@/server/cache/waitingChanges';
import { apiClient } from '@/server/http/client';
import { listPendingMutations } from '@/server/offline/mutationStore';
import { flushQueuedMutations } from '@/server/offline/offlineMutationQueue';
import { listRefusedMutations } from '@/server/offline/refusedMutations';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { authAPI } from '@/server/session/api';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantOf } from '@/server/session/authUser';
import { MINUTE, storeSession, tokenFor } from '@/testing/launchApp';
import { type SentRequest, transportTo } from '@/testing/transport';
import type { UnknownRecord } from '@/utils/serverValues';
import { saveCrewMember } from './crew/changes';
import { formFromCrew } from './crew/form';
import { readCrewMember } from './crew/readCrewMember';
import { useFreshCrewMember } from './crew/useCrew';
import { saveRestaurant } from './restaurant/profile';
import { readRestaurant } from './restaurant/readRestaurant';
import { useRestaurantRecord } from './restaurant/useRestaurantRecord';
import { changeWords } from './sync/rowTexts';

// Cache notifications make hooks render, so they run inside `act`: the renders are then done
// before the next expectation.
notifyManager.setNotifyFunction((notify) => act(notify));

/**
 * Without garbage collection an entry stays even while no hook watches it. Without retries a
 * failed read shows at once.
 */
const client = new QueryClient({
  defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY, retry: false } },
});
const Cache = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);

const USER = { _id: 'u1', name: 'Imran', role: 'owner', restaurant_id: 'r1' };
const COOK = { _id: '7', name: 'Tara', permissions: ['crew.print.kot', 'crew.reprint.kot'], settings: {} };
/**
 * The cook as a form got him when it opened. Saves are given this older copy, whatever `books`
 * holds by then.
 */
const COOK_SHOWN = readCrewMember(COOK);
const RESTAURANT = { _id: 'r1', name: 'Amber', upiId: 'old@okaxis', location: { coordinates: [73.8, 18.5] } };

/** What the server has, by address. */
let books: Record<string, UnknownRecord>;
const log: SentRequest[] = [];
let isAway: boolean;

/** Sets what is sent, as the server does. */
function serve({ method, path, body }: SentRequest) {
  // Only writes get lost. Reads go on returning the old record, which is what puts the overlay to
  // the test.
  if (isAway && method !== 'GET') return 'lost' as const;
  // The profile is written at one address and read at another; both must lead to the same record.
  const record = path === '/auth/profile' ? '/auth/me' : path;
  // `status` is not stored under its own name: 'active' becomes `isActive: true`, another value
  // false. A read has no change to apply.
  const { status, ...change } = method === 'GET' ? {} : (body as UnknownRecord);
  // Builds a new object instead of changing the old one, because `books` starts out with the
  // shared constants `COOK` and `RESTAURANT`.
  books[record] = {
    ...books[record],
    ...change,
    ...(status !== undefined && { isActive: status === 'active' }),
  };
  return { body: { data: books[record] } };
}

// The adapter and the stored session have to be in place before `checkAuth` runs, since the tests
// take the signed-in user from the store.
beforeAll(async () => {
  attachQueryClient(client);
  apiClient.defaults.adapter = transportTo(serve, log);
  storeSession({ accessToken: tokenFor(15 * MINUTE), refreshToken: 'r1', generation: 1, user: USER });
  showWaitingChanges();
  AuthSessionManager.markConsumersBound();
  await useAuthStore.getState().checkAuth();
});

afterAll(() => AuthSessionManager.stopWatchdog());

beforeEach(() => {
  // Emptied in place: `transportTo` was given this very array, so a new one would stay empty.
  log.length = 0;
  isAway = false;
  books = {
    '/auth/me': { ...USER, restaurant: RESTAURANT },
    '/restaurant': RESTAURANT,
    '/crew/7': COOK,
  };
});
// Otherwise the next test could be shown answers cached from the former `books`.
afterEach(() => client.clear());

const sent = () => log.filter(({ method }) => method !== 'GET').map(({ body }) => body);
/**
 * A save without a network rejects with this code although its change is kept, so the rejection is
 * the expected outcome here.
 */
const late = (save: Promise<unknown>) =>
  act(() => expect(save).rejects.toMatchObject({ code: 'ERR_OFFLINE' }));

test('a profile, a cook’s card and the payment form show what waits, and the server gets it', async () => {
  isAway = true;
  const { user, refreshUser } = useAuthStore.getState();
  await late(authAPI.updateProfile({ name: 'Imran Shaikh' }, { __seen: user! }));
  await late(saveCrewMember(COOK_SHOWN, { name: 'Tara Joshi' }));
  const payment = {
    upiId: 'new@okaxis',
    latitude: '18.6',
    longitude: '73.9',
    settings: { allowOfflinePayment: false },
  };
  await late(saveRestaurant(payment, { __seen: readRestaurant(RESTAURANT) }));

  // The changes are listed in the order of the saves, each with the name seen before the edit and
  // then the new values. The switch set to false reads as "off".
  expect((await listPendingMutations()).map(changeWords)).toEqual([
    'Imran · Imran Shaikh',
    'Tara · Tara Joshi',
    'Amber · new@okaxis · 18.6 · 73.9 · Allow offline payment: off',
  ]);

  const { result, unmount } = renderHook(
    () => ({ cook: useFreshCrewMember('7').data, restaurant: useRestaurantRecord().data }),
    { wrapper: Cache },
  );
  // The server still answers "Tara" and "old@okaxis" here, so both expected values can come only
  // from the queue.
  await waitFor(() =>
    expect([result.current.cook?.name, result.current.restaurant?.upiId]).toEqual([
      'Tara Joshi',
      'new@okaxis',
    ]),
  );
  // The form shows six decimals: the waiting '18.6' becomes '18.600000'.
  expect(paymentFormOf(result.current.restaurant!)).toMatchObject({
    latitude: '18.600000',
    allowOfflinePayment: false,
  });
  // A fresh answer must not wipe out what waits. The restaurant inside the user record is covered
  // too, though its change was saved through another address.
  await act(refreshUser);
  const now = useAuthStore.getState().user;
  expect([now?.name, restaurantOf(now)?.upiId]).toEqual(['Imran Shaikh', 'new@okaxis']);

  isAway = false;
  await act(flushQueuedMutations);
  // An empty queue alone would prove little, as a refused change leaves it as well.
  expect(await listRefusedMutations()).toEqual([]);
  expect(books).toMatchObject({
    '/auth/me': { name: 'Imran Shaikh' },
    '/crew/7': { name: 'Tara Joshi' },
    '/restaurant': payment,
  });
  unmount();
});

test('an answer from before a save brings no old payment id back', async () => {
  const { adapter } = apiClient.defaults;
  let answer = () => {};
  const old = { ...USER, restaurant: { ...RESTAURANT, upiId: 'old@okaxis' } };
  // Holds the answer to the read until `answer` is called, so that the save can overtake it.
  apiClient.defaults.adapter = (config) =>
    new Promise((resolve) => {
      answer = () => resolve({ data: { data: old }, status: 200, statusText: '', headers: {}, config });
    });
  const reading = useAuthStore.getState().refreshUser();
  // Gives the request time to reach the holding adapter before the usual one is put back for the
  // save.
  await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
  apiClient.defaults.adapter = adapter;
  await act(() => saveRestaurant({ upiId: 'newest@okaxis' }));
  // The old answer arrives only now, after the save has finished.
  answer();
  await act(() => reading);
  expect(restaurantOf(useAuthStore.getState().user)?.upiId).toBe('newest@okaxis');
});

test('a right that was withdrawn here stays so while the network is bad', async () => {
  isAway = true;
  const permissions = ['crew.reprint.kot'];
  await late(saveCrewMember(COOK_SHOWN, { permissions }));
  isAway = false;
  const typed = [...permissions, 'crew.update.status'];
  // The first save still waits, so the server has both rights. This form was opened after the
  // withdrawal and adds one right; the result must hold that addition and still lack
  // 'crew.print.kot'.
  await act(() => saveCrewMember({ ...COOK_SHOWN, permissions }, { permissions: typed }));
  await act(flushQueuedMutations);
  expect(books['/crew/7']).toMatchObject({ permissions: typed });
});

test('an open form gives a cook no right back that was withdrawn meanwhile', async () => {
  books['/crew/7'] = { ...COOK, permissions: ['crew.reprint.kot'] };
  const typed = {
    permissions: [...COOK.permissions, 'crew.update.status'],
    settings: { ...formFromCrew(COOK_SHOWN).settings, sound: false },
  };
  // Only the difference between the form's start and its end is sent. The form added
  // 'crew.update.status' to two rights, and the server has just 'crew.reprint.kot' left, so the
  // result is those two. Of the settings only `sound` differs.
  await saveCrewMember(COOK_SHOWN, typed);
  const permissions = ['crew.reprint.kot', 'crew.update.status'];
  expect(sent()).toEqual([{ permissions, settings: { sound: false } }]);

  // Without a network nobody knows of it: the owner decides.
  sandbox.set('network.state', { isConnected: false });
  await late(saveCrewMember(COOK_SHOWN, typed));
  // The rights change on the server while the save waits, so the record is no longer the one the
  // save was based on.
  books['/crew/7'] = { ...COOK, permissions: [] };
  sandbox.set('network.state', { isConnected: true });
  await act(flushQueuedMutations);
  // The late change is not applied. It lands among the refused ones, with the server's present
  // rights under `now` for the owner to compare.
  expect(books['/crew/7']).toMatchObject({ permissions: [] });
  expect(await listRefusedMutations()).toMatchObject([{ now: { permissions: [] } }]);
});
