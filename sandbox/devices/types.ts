import type { StoredRecord } from '../core/store';

/** The last heartbeat of a device. */
export interface Device extends StoredRecord {
  deviceId: string;
  platform: string;
  userId: string;
  fcmRegistered: boolean;
  fcmTokenPrefix: string;
  printerConnected: boolean;
  kotAutoPrintEnabled: boolean;
  lastSeenAt: string;
  /** How long this user's device was on, on the day of its last heartbeat. */
  onlineTodayMs?: number;
  /** Known of some devices only. */
  deviceName?: string;
  appVersion?: string;
  battery?: number;
  printerName?: string;
}

/** A push token belongs to one session; signing out unbinds it. */
export interface PushBinding extends StoredRecord {
  token: string;
  platform: string;
  userId: string;
  sessionId: string;
}
