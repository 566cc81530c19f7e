import { apiClient } from '@/server/http/client';
import { asWrite } from '@/server/http/idempotency';
import { apiPath } from '@/server/http/path';
import { listOf } from '@/utils/serverValues';
import { readCrewMember, readDevice, readPerformance, readRights } from './readCrewMember';
import type { CrewDevice, CrewMember, CrewPerformance, CrewSaveBody } from './types';

interface ListParams {
  search?: string;
  status?: 'active' | 'inactive';
  deviceStatus?: 'online' | 'offline';
}

/**
 * For requests that are sent now or fail. The queue for later would store a password on the device, and a test print that
 * comes hours later only disturbs the kitchen.
 */
const atOnce = (key: string | undefined, timeout: number) =>
  asWrite(key, { timeout, __skipOfflineQueue: true });

/** The accounts of the kitchen staff. */
export const crewApi = {
  permissions: async (): Promise<string[]> =>
    readRights((await apiClient.get('/crew/permissions', { timeout: 10_000 })).data?.data),
  list: async (params: ListParams = {}): Promise<CrewMember[]> =>
    listOf((await apiClient.get('/crew', { params, timeout: 15_000 })).data?.data).map(readCrewMember),
  get: async (id: string): Promise<CrewMember> =>
    readCrewMember((await apiClient.get(apiPath`/crew/${id}`, { timeout: 10_000 })).data?.data),
  create: async (body: CrewSaveBody, key?: string): Promise<CrewMember> =>
    readCrewMember((await apiClient.post('/crew', body, atOnce(key, 15_000))).data?.data),
  /**
   * Without a network, switching an account off waits and is sent later. Switching it on fails: nobody expects that to
   * happen hours later. So does a new password, which may not be stored.
   */
  update: async (id: string, body: CrewSaveBody, key?: string, seen?: CrewMember): Promise<CrewMember> => {
    const isForNow = Boolean(body.password) || body.status === 'active';
    const options = isForNow ? atOnce(key, 15_000) : asWrite(key, { timeout: 15_000, __seen: seen });
    return readCrewMember((await apiClient.patch(apiPath`/crew/${id}`, body, options)).data?.data);
  },
  remove: async (id: string, key?: string): Promise<unknown> =>
    (await apiClient.delete(apiPath`/crew/${id}`, asWrite(key, { timeout: 12_000 }))).data,
  devices: async (id: string): Promise<CrewDevice[]> =>
    listOf((await apiClient.get(apiPath`/crew/${id}/device`, { timeout: 10_000 })).data?.data).map(
      readDevice,
    ),
  performance: async (id: string): Promise<CrewPerformance> =>
    readPerformance((await apiClient.get(apiPath`/crew/${id}/performance`, { timeout: 10_000 })).data?.data),
  resetPassword: async (id: string, password: string, key?: string): Promise<unknown> =>
    (await apiClient.post(apiPath`/crew/${id}/reset-password`, { password }, atOnce(key, 12_000))).data,
  forceLogout: async (id: string, key?: string): Promise<unknown> =>
    (await apiClient.post(apiPath`/crew/${id}/force-logout`, {}, atOnce(key, 12_000))).data,
  sendTestNotification: async (id: string, key?: string): Promise<unknown> =>
    (await apiClient.post(apiPath`/crew/${id}/send-test-notification`, {}, atOnce(key, 12_000))).data,
  testPrint: async (id: string, key?: string): Promise<unknown> =>
    (await apiClient.post(apiPath`/crew/${id}/test-print`, {}, atOnce(key, 12_000))).data,
};
