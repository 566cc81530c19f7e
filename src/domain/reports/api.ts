import type { AxiosRequestConfig } from 'axios';
import { apiClient } from '@/server/http/client';

type Fields = Record<string, unknown>;

export const reportAPI = {
  getDashboard: (params: Fields, options?: AxiosRequestConfig) =>
    apiClient.get('/reports/dashboard', { params, ...options }),
  getDashboardRange: (params: Fields, options?: AxiosRequestConfig) =>
    apiClient.get('/reports/dashboard-range', { params, ...options }),
  /** The reply's body is the bytes of a PDF or a spreadsheet. */
  downloadReport: (params?: Fields) =>
    apiClient.get<ArrayBuffer>('/reports/download', {
      params,
      responseType: 'arraybuffer',
      timeout: 60_000,
    }),
};
