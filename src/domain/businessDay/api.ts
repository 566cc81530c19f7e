import type { AxiosRequestConfig } from 'axios';
import { apiClient } from '@/server/http/client';

type Fields = Record<string, unknown>;

export const businessDayAPI = {
  /** `isAwaited`: something is sent once the day is known. */
  getCurrentDay: ({ ensure = true, isAwaited = ensure }: { ensure?: boolean; isAwaited?: boolean } = {}) =>
    apiClient.get('/business-day/current', {
      params: ensure ? { ensure: 'true' } : undefined,
      timeout: 12_000,
      __goesAtOnce: isAwaited,
    }),
  previewClose: () => apiClient.get('/business-day/preview-close'),
  openDay: (notes = '') => apiClient.post('/business-day/open', { notes }),
  reopenDay: (notes = '') => apiClient.post('/business-day/reopen', { notes }),
  closeDay: (day: string | { notes?: string; closedReason?: string } = {}) => {
    const { notes = '', closedReason = 'END_OF_DAY' } = typeof day === 'string' ? { notes: day } : day;
    return apiClient.post('/business-day/close', { notes, closedReason });
  },
  endShift: (body: Fields) => apiClient.post('/business-day/shift/end', body),
  listBusinessDays: (params: Fields = {}, options?: AxiosRequestConfig) =>
    apiClient.get('/business-day', { params: { limit: 31, page: 1, ...params }, ...options }),
};
