/*
 * Runs the customer hooks and changes against the real cache, session and queue of waiting writes,
 * with only the transport replaced. `books` is what the server knows and `answerWrite` how it
 * replies to a write; tests reassign both. The second test leaves `books` empty, so the first has
 * to run before it. The import of `writeKinds` is needed for its effect alone.
 */
import { notifyManager, QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { showWaitingChanges } from '@/server/cache/waitingChanges';
import { apiClient } from '@/server/http/client';
import { enqueueMutation, listPendingMutations, removeMutation } from '@/server/offline/mutationStore';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { MINUTE, storeSession, tokenFor } from '@/testing/launchApp';
import { type Reply, type SentRequest, transportTo } from '@/testing/transport';
import { deleteCustomer, saveCustomer, setCustomerTag } from './changes';
import { useCustomer, useCustomers } from './useCustomers';
import './writeKinds';

// Cache updates reach the components inside `act`, so React applies them before the next check.
notifyManager.setNotifyFunction((notify) => act(notify));

/**
 * Without retries a failed read shows at once, and with an endless `gcTime` no clean-up timer is
 * left running.
 */
const client = new QueryClient({
  defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY, retry: false } },
});
// The hooks get this client from the provider, while changes made outside of React need it
// attached here. Both must be the same one.
attachQueryClient(client);
const Cache = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);

/** What the server knows; older records lack most of it. */
let books = [{ id: 'c1', name: 'Asha', phone: '9000000301', tags: ['vip', 'Family'], totalSpent: '120.5' }];
let answerWrite: (request: SentRequest) => Reply | Promise<Reply> = () => ({});
// Looks at `books` on each request, so a test changes what the next read finds by reassigning it.
apiClient.defaults.adapter = transportTo((request) => {
  if (request.method !== 'GET') return answerWrite(request);
  const isList = request.path.startsWith('/crm/customers');
  return { body: { data: isList ? books : books[0] } };
});

// The user's name matters: a note that is still waiting is shown with the signed-in user as its
// author. The session is stored before `hydrate` is called.
beforeAll(async () => {
  const user = { _id: 'owner', name: 'Imran', restaurant_id: 'r1' };
  storeSession({ accessToken: tokenFor(15 * MINUTE), refreshToken: 'r1', generation: 1, user });
  showWaitingChanges();
  AuthSessionManager.markConsumersBound();
  await AuthSessionManager.hydrate();
});

afterAll(() => AuthSessionManager.stopWatchdog());

/**
 * Mounts the page and the list together, so a test sees whether one change reaches both. The
 * getters read `result.current` when called; a value taken once would go stale.
 */
function open() {
  const view = renderHook(() => ({ page: useCustomer('c1'), list: useCustomers('', 'all') }), {
    wrapper: Cache,
  });
  return {
    customer: () => view.result.current.page.data,
    names: () => view.result.current.list.data?.rows.map(({ name }) => name),
    unmount: view.unmount,
  };
}

// All tests share the client, so what one has cached must not answer the next.
afterEach(() => client.clear());

test('what waits on the device is shown until the server has it, also after a restart', async () => {
  // Puts writes straight into the queue before anything is mounted, as if an earlier run of the
  // app had left them.
  const wait = (method: string, url: string, data?: object) => enqueueMutation({ method, url, data });
  await wait('PUT', '/crm/customer/c1', { name: 'Asha Kelkar', allergies: 'Peanuts' });
  await wait('POST', '/crm/customer/c1/notes', { text: 'Comes with a pram' });
  await wait('POST', '/crm/customer/c1/tags', { tags: ['No onion'] });
  // The record has the tag as 'vip': taking 'VIP' off must remove it all the same.
  await wait('DELETE', '/crm/customer/c1/tags/VIP');
  // Belongs to another customer and must leave Asha as she is.
  await wait('PUT', '/crm/customer/c2', { name: 'Somebody else' });

  const { customer, names, unmount } = open();
  await waitFor(() => expect(names()).toEqual(['Asha Kelkar']));
  // The waiting writes are laid over the server's record: 'vip' is gone, 'No onion' stands last
  // and the note is there. `lifetimeValue` comes from `totalSpent`, as the record has none.
  expect(customer()).toMatchObject({
    name: 'Asha Kelkar',
    allergies: 'Peanuts',
    notes: [{ text: 'Comes with a pram', createdByName: 'Imran' }],
    tags: ['Family', 'No onion'],
    lifetimeValue: 120.5,
    daysSinceLastVisit: null,
  });

  // The server has refused all of it: what holds is read anew.
  for (const { id } of await listPendingMutations()) await act(() => removeMutation(id));
  await waitFor(() => expect(customer()).toMatchObject({ name: 'Asha', notes: [], tags: ['vip', 'Family'] }));
  await waitFor(() => expect(names()).toEqual(['Asha']));
  unmount();
});

test('a change is shown everywhere at once, and goes back where the server refuses it', async () => {
  const { customer, names, unmount } = open();
  await waitFor(() => expect([customer()?.name, names()]).toEqual(['Asha', ['Asha']]));
  let refuse = (_reply: Reply) => {};
  // Keeps the request open until `refuse` is called, so the new name can be seen before the server
  // has answered. `refuse` does nothing until the request has arrived, hence the wait for 'Rohit'
  // before it is used.
  answerWrite = () => new Promise((resolve) => (refuse = resolve));
  let saving: Promise<void>;
  act(() => {
    saving = saveCustomer('c1', { name: 'Rohit' }, 'k1', customer()!);
  });
  await waitFor(() => expect([customer()?.name, names()]).toEqual(['Rohit', ['Rohit']]));
  refuse({ status: 409, body: { message: 'This number belongs to somebody.' } });
  // The refusal reaches the caller too, and the old name returns on the page and in the list.
  await act(() => expect(saving).rejects.toMatchObject({ response: { status: 409 } }));
  await waitFor(() => expect([customer()?.name, names()]).toEqual(['Asha', ['Asha']]));

  const sent: string[] = [];
  answerWrite = ({ method, path }) => {
    sent.push(`${method} ${path}`);
    // The server's own record changes as well, so a later read agrees with what is shown.
    books = [{ ...books[0]!, tags: ['Family'] }];
    return {};
  };
  await act(() => setCustomerTag('c1', 'VIP', false, 'k2'));
  // The tag is sent as the caller wrote it, not as the record has it.
  expect(sent).toEqual(['DELETE /crm/customer/c1/tags/VIP']);
  await waitFor(() => expect(customer()?.tags).toEqual(['Family']));

  // Another device has deleted him a moment ago.
  answerWrite = () => {
    books = [];
    return { status: 404 };
  };
  // Would throw if the 404 were passed on: `deleteCustomer` takes a customer who is gone already
  // as deleted.
  await act(() => deleteCustomer('c1', 'k3'));
  await waitFor(() => expect(names()).toEqual([]));
  unmount();
});
