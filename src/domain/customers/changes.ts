import { goneIsDone } from '@/server/http/errors';
import { entityId } from '@/utils/ids';
import { membersOf, unwrapData } from '@/utils/serverValues';
import { crmAPI } from './api';
import type { CrmCustomer, CustomerChange, NewCustomer } from './types';

/* What staff do to customers. `writeKinds.ts` tells where it shows. `key`: see `crmAPI`. */

/** Resolves with the new customer's id; '' when the server didn't tell it. */
export async function addCustomer(customer: NewCustomer, key: string): Promise<string> {
  const { data } = await crmAPI.createCustomer(customer, key);
  return entityId(unwrapData(data));
}

/** The customer who has the phone number already, if the server refused another one for that; else ''. */
export function ownerOfNumber(error: unknown): string {
  const response = membersOf(membersOf(error).response);
  return entityId(membersOf(response.data).data);
}

/** Sends what was changed alone: a colleague may have noted something else meanwhile. `seen`: as the form found him. */
export async function saveCustomer(
  id: string,
  fields: CustomerChange,
  key: string,
  seen: CrmCustomer,
): Promise<void> {
  await crmAPI.updateCustomer(id, fields, key, seen);
}

export async function addCustomerNote(id: string, text: string, key: string): Promise<void> {
  await crmAPI.addNote(id, text, key);
}

export async function setCustomerTag(id: string, tag: string, isOn: boolean, key: string): Promise<void> {
  await (isOn ? crmAPI.addTags(id, [tag], key) : crmAPI.removeTag(id, tag, key));
}

export const deleteCustomer = (id: string, key: string): Promise<void> =>
  goneIsDone(crmAPI.deleteCustomer(id, key));
