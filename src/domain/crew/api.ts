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

/** Never kept on the device: a password has no place there, and hours later a test only disturbs the kitchen. */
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
  /** Nobody expects an account to be switched on hours later; off, it may wait. */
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
