import type { BillPreviewParams, BillPrintParams, KotPreviewParams, KotPrintParams } from '@/paper/types';
import type { QrNotificationAction } from '@/platform/types';

export type {
  BillPreviewParams,
  BillPrintParams,
  GstBreakdown,
  KotPreviewParams,
  KotPrintParams,
  Line,
  PrintItem,
  TextPart,
  TextRow,
} from '@/paper/types';

export interface PrintResult {
  success: boolean;
  /** It broke off after it had begun: a part of the paper may be out. */
  isTorn?: boolean;
}

export interface MultiKotResult extends PrintResult {
  total: number;
  succeeded: number;
  failed: number;
}

export interface PreviewResult {
  pngBase64: string;
  width: number;
  height: number;
  renderMs: number;
}

export interface PrinterDevice {
  name: string;
  address: string;
  id: string;
  /** Paired with this device. */
  bonded: boolean;
}

export interface PoolStatus {
  /** Addresses of the Bluetooth printers whose link is open. */
  connections: string[];
  poolSize: number;
  queueOutstanding: number;
  queueBusy: boolean;
}

/**
 * How bytes get to the printers, with one implementation for each platform. An operation rejects when it reaches no
 * printer.
 */
export interface Transport {
  bluetoothState(): Promise<{ enabled: boolean; available: boolean }>;
  openBluetoothSettings(): Promise<void>;
  pairedDevices(): Promise<PrinterDevice[]>;
  /** Takes about 12 s. */
  nearbyDevices(): Promise<PrinterDevice[]>;
  connect(address: string): Promise<void>;
  /** Null disconnects all printers. */
  disconnect(address: string | null): Promise<void>;
  send(address: string, bytes: Uint8Array): Promise<void>;
  /** Addresses of the Bluetooth printers whose link is open. */
  openLinks(): string[];
}

/**
 * What the background print worker is told. It only reads whether to print and how to alert: what tickets look like and where
 * they come out, it has from the app's own stores.
 */
export interface PrintWorkerConfig {
  apiBaseUrl: string;
  accessToken: string;
  sessionGeneration: number;
  sessionId: string;
  printerAddress: string;
  paperWidth: number;
  enabled: boolean;
  qrVoiceMuted: boolean;
  /** End of a timed mute in ms since the epoch; 0 when there is none. */
  muteUntil: number;
  soundAlerts: boolean;
  vibrationsEnabled: boolean;
  qrVoiceAnnouncements: boolean;
  repeatQrVoiceOnce: boolean;
  deviceId: string;
}

/** A tap on a notification or on its button. */
export interface NotificationTap {
  notificationId: string;
  action: QrNotificationAction;
}

export interface GuestOrderNotification {
  title: string;
  body: string;
  /** Handed back with a tap. */
  order: Omit<QrNotificationAction, 'action'>;
  hasSound: boolean;
  hasVibration: boolean;
}

/** Notifications of guest orders while the app is not in front. */
export interface GuestOrderNotifier {
  show(notification: GuestOrderNotification): Promise<void>;
  /** Hears taps while the script runs. */
  onTap(listener: (tap: NotificationTap) => void): void;
  /** Reads a tap as the system reports it; null when it belongs to another notification. */
  readTap(response: unknown): NotificationTap | null;
  /** The tap that opened the app. It is handed out once. */
  takeLastTap(): NotificationTap | null;
}

export interface NotificationKotRequest {
  orderId: string;
  printJobId: string;
  /** The ticket as JSON text. */
  kotPayload: string;
  reason: string;
}

export interface PrintWorkerOperations {
  saveQrKotNativeConfig(config: PrintWorkerConfig): Promise<PrintResult>;
  /** While the app is in front it prints and alerts by itself. */
  setAppForeground(isInFront: boolean): Promise<void>;
  startNotificationKotPrint(request: NotificationKotRequest): Promise<PrintResult>;
  /** An action on a notification that nobody has taken yet; it is handed over once. */
  consumePendingQrNotificationAction(): Promise<QrNotificationAction | null>;
}

/** Operations reject when they fail. */
export interface PrinterModule extends PrintWorkerOperations {
  isBluetoothEnabled(): Promise<{ enabled: boolean; available: boolean }>;
  openBluetoothSettings(): Promise<{ opened: boolean }>;
  getPairedDevices(): Promise<{ devices: PrinterDevice[] }>;
  discoverDevices(): Promise<{ devices: PrinterDevice[] }>;
  connect(address: string): Promise<void>;
  /** Null disconnects all printers. */
  disconnect(address: string | null): Promise<void>;
  getPoolStatus(): Promise<PoolStatus>;
  printSimpleTest(target: { address: string; paperWidth?: number }): Promise<PrintResult>;
  printBill(bill: BillPrintParams): Promise<PrintResult>;
  printKOT(kot: KotPrintParams): Promise<PrintResult>;
  /** A ticket that fails doesn't keep the next ones from printing. */
  printMultiKOT(request: { jobs: readonly KotPrintParams[] }): Promise<MultiKotResult>;
  previewBill(bill: BillPreviewParams): Promise<PreviewResult>;
  previewKOT(kot: KotPreviewParams): Promise<PreviewResult>;
}
