/*
 * Holds the HTTP calls about customers. Reads set their own timeouts, while writes go through
 * `asWrite` with the key the caller may give. Replies come back as the client gives them, so
 * callers unwrap the data themselves.
 */
import { apiClient } from '@/server/http/client';
import { asWrite } from '@/server/http/idempotency';
import { apiPath } from '@/server/http/path';
import type { CrmCustomer, CrmListParams, CustomerChange, NewCustomer } from './types';

/** The restaurant's customers. Writes wait on the device while there is no network. */
export const crmAPI = {
  getDashboard: () => apiClient.get('/crm/dashboard', { timeout: 10_000 }),
  listCustomers: (params: CrmListParams = {}) => apiClient.get('/crm/customers', { params, timeout: 10_000 }),
  getCustomer: (id: string) => apiClient.get(apiPath`/crm/customer/${id}`, { timeout: 12_000 }),
  /** While a guest waits at the till, so it gives up at once. */
  getCustomerByPhone: (phone: string) =>
    apiClient.get(apiPath`/crm/customer-by-phone/${phone}`, { timeout: 500, __goesAtOnce: true }),
  createCustomer: (body: NewCustomer, key?: string) => apiClient.post('/crm/customer', body, asWrite(key)),
  // `seen` travels in the request's options as `__seen` and not in the body, so the body holds the
  // changes alone.
  updateCustomer: (id: string, body: CustomerChange, key?: string, seen?: CrmCustomer) =>
    apiClient.put(apiPath`/crm/customer/${id}`, body, asWrite(key, { __seen: seen })),
  deleteCustomer: (id: string, key?: string) => apiClient.delete(apiPath`/crm/customer/${id}`, asWrite(key)),
  addNote: (id: string, text: string, key?: string) =>
    apiClient.post(apiPath`/crm/customer/${id}/notes`, { text }, asWrite(key)),
  addTags: (id: string, tags: string[], key?: string) =>
    apiClient.post(apiPath`/crm/customer/${id}/tags`, { tags }, asWrite(key)),
  // Takes one tag, as part of the path, where `addTags` sends a list in the body.
  removeTag: (id: string, tag: string, key?: string) =>
    apiClient.delete(apiPath`/crm/customer/${id}/tags/${tag}`, asWrite(key)),
  // Both ids are plain strings, so the compiler won't notice when they are swapped: the target
  // comes first.
  mergeCustomers: (targetId: string, sourceId: string, key?: string) =>
    apiClient.post('/crm/customers/merge', { targetId, sourceId }, asWrite(key)),
};
