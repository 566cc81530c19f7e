import { notifyManager, QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { enqueueMutation, listPendingMutations, removeMutation } from '@/server/offline/mutationStore';
import { setCachedUserJson } from '@/server/session/cachedUser';
import { crmAPI } from './api';
import { deleteCustomer, saveCustomer, setCustomerTag } from './changes';
import { useCustomer, useCustomers } from './useCustomers';

notifyManager.setNotifyFunction((notify) => act(notify));

const client = new QueryClient({ defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY } } });
attachQueryClient(client);
const Cache = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);

/** What the server knows; older records lack most of it. */
let books = { id: 'c1', name: 'Asha', phone: '9000000301', tags: ['vip', 'Family'], totalSpent: '120.5' };
const reply = (data: unknown) => async () => ({ data: { data } }) as never;
jest.spyOn(crmAPI, 'getCustomer').mockImplementation(() => reply(books)());
jest.spyOn(crmAPI, 'listCustomers').mockImplementation(() => reply([books])());
const updateCustomer = jest.spyOn(crmAPI, 'updateCustomer');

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

afterEach(() => client.clear());

test('what waits on the device is shown until the server has it, also after a restart', async () => {
  setCachedUserJson(JSON.stringify({ _id: 'owner', name: 'Imran', restaurant_id: 'r1' }));
  const wait = (method: string, url: string, data?: object) => enqueueMutation({ method, url, data });
  await wait('PUT', '/crm/customer/c1', { name: 'Asha Kelkar', allergies: 'Peanuts' });
  await wait('POST', '/crm/customer/c1/notes', { text: 'Comes with a pram' });
  await wait('POST', '/crm/customer/c1/tags', { tags: ['No onion'] });
  await wait('DELETE', '/crm/customer/c1/tags/VIP');
  await wait('PUT', '/crm/customer/c2', { name: 'Somebody else' });

  const { customer, names, unmount } = open();
  await waitFor(() => expect(names()).toEqual(['Asha Kelkar']));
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
  await waitFor(() => expect(customer()).toMatchObject({ name: 'Asha', notes: [], tags: books.tags }));
  await waitFor(() => expect(names()).toEqual(['Asha']));
  unmount();
});

test('a change is shown everywhere at once, and goes back where the server refuses it', async () => {
  const { customer, names, unmount } = open();
  await waitFor(() => expect(names()).toEqual(['Asha']));
  let refuse = (_error: unknown) => {};
  updateCustomer.mockReturnValueOnce(new Promise((_, reject) => (refuse = reject)));
  let saving: Promise<void>;
  act(() => {
    saving = saveCustomer('c1', { name: 'Rohit' }, 'k1');
  });
  await waitFor(() => expect([customer()?.name, names()]).toEqual(['Rohit', ['Rohit']]));
  refuse(new Error('This number belongs to somebody.'));
  await act(() => expect(saving).rejects.toThrow('belongs to'));
  await waitFor(() => expect([customer()?.name, names()]).toEqual(['Asha', ['Asha']]));

  const removeTag = jest.spyOn(crmAPI, 'removeTag').mockImplementation(reply({}));
  books = { ...books, tags: ['Family'] };
  await act(() => setCustomerTag('c1', 'VIP', false, 'k2'));
  expect(removeTag).toHaveBeenCalledWith('c1', 'VIP', 'k2');
  await waitFor(() => expect(customer()?.tags).toEqual(['Family']));

  // Another device has deleted him a moment ago.
  const gone = Object.assign(new Error('Not found'), { response: { status: 404 } });
  jest.spyOn(crmAPI, 'deleteCustomer').mockRejectedValueOnce(gone);
  jest.mocked(crmAPI.listCustomers).mockImplementation(reply([]));
  await act(() => deleteCustomer('c1', 'k3'));
  await waitFor(() => expect(names()).toEqual([]));
  unmount();
});
