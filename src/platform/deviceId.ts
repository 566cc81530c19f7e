import { storage } from '@/platform/storage';

const DEVICE_ID_KEY = 'tavolex-native-print-device-id-v1';

let deviceId: Promise<string> | null = null;

/** The id of this installation: no secret, made once. Callers that ask together get the same one. */
export function getNativeDeviceId(): Promise<string> {
  deviceId ??= readOrCreate().catch((error) => {
    deviceId = null;
    throw error;
  });
  return deviceId;
}

async function readOrCreate(): Promise<string> {
  const stored = (await storage.getItem(DEVICE_ID_KEY))?.trim();
  if (stored) return stored;
  const created = `native-${Date.now().toString(36)}-${randomBase36(8)}`;
  await storage.setItem(DEVICE_ID_KEY, created);
  return created;
}

function randomBase36(length: number): string {
  return Array.from({ length }, () => Math.floor(Math.random() * 36).toString(36)).join('');
}
