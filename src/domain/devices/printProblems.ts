import { useQuery } from '@tanstack/react-query';
import { apiClient } from '@/server/http/client';
import { entityId } from '@/utils/ids';
import { isRecord, listOf, membersOf, readText, textOf, type UnknownRecord } from '@/utils/serverValues';

/* What the server knows of the restaurant's tickets and devices, read anew while somebody looks for the fault. */

/** A ticket that has waited for more than a minute. */
export interface StuckPrintJob {
  id: string;
  tableName: string;
  orderNumber: string;
  waitingSeconds?: number;
  status: string;
  kotType: string;
}

export interface RestaurantDeviceStatus {
  deviceId: string;
  platform: string;
  online: boolean;
  printerConnected: boolean;
  fcmRegistered: boolean;
  kotAutoPrintEnabled: boolean;
  secondsSinceLastSeen?: number;
}

async function fetchRecords(path: string, member?: string): Promise<UnknownRecord[]> {
  const { data } = membersOf((await apiClient.get(path, { __skipOfflineQueue: true })).data);
  return listOf(member && isRecord(data) ? data[member] : data).filter(isRecord);
}

const readSeconds = (value: unknown) => (typeof value === 'number' ? value : undefined);

async function fetchStuck(): Promise<StuckPrintJob[]> {
  return (await fetchRecords('/print-jobs/stuck')).map((job) => ({
    id: entityId(job),
    tableName: textOf(job.tableName),
    orderNumber: textOf(job.orderNumber),
    waitingSeconds: readSeconds(job.waitingSeconds),
    status: textOf(job.status).toUpperCase(),
    kotType: textOf(job.kotType),
  }));
}

async function fetchUnprinted() {
  const statuses = (await fetchRecords('/print-jobs/unprinted')).map(({ status }) =>
    textOf(status).toUpperCase(),
  );
  return {
    pending: statuses.filter((status) => status === 'PENDING' || status === 'PROCESSING').length,
    failed: statuses.filter((status) => status === 'FAILED').length,
  };
}

async function fetchDevices(): Promise<RestaurantDeviceStatus[]> {
  return (await fetchRecords('/devices/status', 'devices')).map((device) => ({
    deviceId: readText(device.deviceId),
    platform: readText(device.platform) || 'device',
    online: device.online === true,
    printerConnected: device.printerConnected === true,
    fcmRegistered: device.fcmRegistered === true,
    kotAutoPrintEnabled: device.kotAutoPrintEnabled === true,
    secondsSinceLastSeen: readSeconds(device.secondsSinceLastSeen),
  }));
}

const WATCHED = { refetchInterval: 30_000, staleTime: 15_000 };

export const useStuckPrintJobs = () =>
  useQuery({ queryKey: ['diagnostics', 'stuck'], queryFn: fetchStuck, ...WATCHED });

export const useUnprintedCounts = () =>
  useQuery({ queryKey: ['diagnostics', 'unprinted'], queryFn: fetchUnprinted, ...WATCHED });

/** For the owner only: the server tells nobody else. */
export const useRestaurantDevices = (enabled: boolean) =>
  useQuery({ queryKey: ['diagnostics', 'device-status'], queryFn: fetchDevices, enabled, ...WATCHED });
