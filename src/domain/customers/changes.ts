import { refetchLists } from '@/server/cache/refetchLists';
import { showWhileSaving } from '@/server/cache/showWhileSaving';
import { getHttpStatus } from '@/server/http/errors';
import { useAuthStore } from '@/server/session/authStore';
import { entityId } from '@/utils/ids';
import { isRecord, textOf, unwrapData } from '@/utils/serverValues';
import { crmAPI } from './api';
import { type CustomerEdit, cachedWithEdit } from './edits';
import type { CustomerChange, NewCustomer } from './types';

/* What staff do to customers. Every screen shows it at once, also where it waits for the network. `key`: see `crmAPI`. */

const showEdit = <Reply>(id: string, edit: CustomerEdit, send: () => Promise<Reply>): Promise<Reply> =>
  showWhileSaving(['crm'], (data: unknown) => cachedWithEdit(data, id, edit), send);

async function edit(id: string, change: CustomerEdit, send: () => Promise<unknown>): Promise<void> {
  await showEdit(id, change, send);
  refetchLists('crm');
}

/** Resolves with the new customer's id; '' when the server didn't tell it. */
export async function addCustomer(customer: NewCustomer, key: string): Promise<string> {
  const { data } = await crmAPI.createCustomer(customer, key);
  refetchLists('crm');
  return entityId(unwrapData(data));
}

/** The customer who has the phone number already, if the server refused another one for that; else ''. */
export function ownerOfNumber(error: unknown): string {
  const response = isRecord(error) ? error.response : null;
  const body = isRecord(response) ? response.data : null;
  return isRecord(body) ? entityId(body.data) : '';
}

/** Sends what was changed alone: a colleague may have noted something else meanwhile. */
export const saveCustomer = (id: string, fields: CustomerChange, key: string): Promise<void> =>
  edit(id, { kind: 'fields', fields }, () => crmAPI.updateCustomer(id, fields, key));

export function addCustomerNote(id: string, text: string, key: string): Promise<void> {
  const createdByName = textOf(useAuthStore.getState().user?.name);
  const note = { _id: key, text, createdByName, createdAt: new Date().toISOString() };
  return edit(id, { kind: 'note', note }, () => crmAPI.addNote(id, text, key));
}

export const setCustomerTag = (id: string, tag: string, isOn: boolean, key: string): Promise<void> =>
  edit(id, { kind: 'tag', tag, isOn }, () =>
    isOn ? crmAPI.addTags(id, [tag], key) : crmAPI.removeTag(id, tag, key),
  );

/** One whom another device has deleted is gone too. */
export async function deleteCustomer(id: string, key: string): Promise<void> {
  await showEdit(id, { kind: 'deletion' }, () =>
    crmAPI.deleteCustomer(id, key).catch((error: unknown) => {
      if (getHttpStatus(error) !== 404) throw error;
    }),
  );
  // Not his own page, which is still there for a moment: the server doesn't know him any more.
  refetchLists(['crm', 'dashboard'], ['crm', 'customers']);
}
