import { apiClient } from '@/server/http/client';

type Fields = Record<string, unknown>;

export const reportAPI = {
  getDashboard: (params?: Fields) => apiClient.get('/reports/dashboard', { params }),
  getDashboardRange: (params?: Fields) => apiClient.get('/reports/dashboard-range', { params }),
  /** The reply's body is the bytes of a PDF or a spreadsheet. */
  downloadReport: (params?: Fields) =>
    apiClient.get<ArrayBuffer>('/reports/download', {
      params,
      responseType: 'arraybuffer',
      timeout: 60_000,
    }),
};
