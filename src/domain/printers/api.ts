/*
 * Sends the requests for kitchens and their printers through the shared client and returns its
 * promises unchanged. Only the status change sets `__skipOfflineQueue`.
 */
import { apiClient } from '@/server/http/client';
import { apiPath } from '@/server/http/path';

type Fields = Record<string, unknown>;

export const kitchenAPI = {
  getKitchens: () => apiClient.get('/kitchens'),
  getPrinters: (params?: Fields) => apiClient.get('/kitchen-printers', { params }),
  createPrinter: (body: Fields) => apiClient.post('/kitchen-printers', body),
  updatePrinter: (id: string, body: Fields) => apiClient.patch(apiPath`/kitchen-printers/${id}`, body),
  updatePrinterStatus: (id: string, body: Fields) =>
    apiClient.patch(apiPath`/kitchen-printers/${id}/status`, body, { __skipOfflineQueue: true }),
};
