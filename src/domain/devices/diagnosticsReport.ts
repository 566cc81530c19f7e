import { appInfo } from '@/platform/appInfo';
import { formatAgo, formatDuration, formatRelative } from '@/utils/timeFormatter';
import type { RestaurantDeviceStatus, StuckPrintJob } from './printProblems';

/** The road from an order to its ticket, as the screen shows it and as support reads it. */
export interface DiagnosticsReportInput {
  userName: string;
  userEmail: string;
  restaurantName: string;
  deviceId: string;
  nativeReady: boolean;
  printerConnected: boolean;
  kitchenPrinterName: string;
  kitchenPrinterAddress: string;
  /** In milliseconds, as the other times. */
  lastPrintedAt: number | null;
  kotEnabled: boolean;
  autoPrintKot: boolean;
  qrAutoPrint: boolean;
  kotCopies: number;
  pollingActive: boolean;
  heartbeatActive: boolean;
  queueOutstanding: number;
  queueBusy: boolean;
  fcmLocal: boolean;
  lastHeartbeatAt: number | null;
  lastHeartbeatOk: boolean;
  internetOnline: boolean;
  btEnabled: boolean;
  /** Missing when the server didn't tell, like the two lists. */
  pendingCount?: number;
  failedCount?: number;
  stuck?: readonly StuckPrintJob[];
  /** For the owner. */
  fleet?: readonly RestaurantDeviceStatus[];
}

export const fmtAgo = (time: number | null | undefined, now = Date.now()): string =>
  (Number.isFinite(time) && formatAgo(time, now)) || 'never';

export const fmtAgoSeconds = (seconds: number | undefined): string =>
  (seconds !== undefined && Number.isFinite(seconds) && formatRelative(Date.now() - seconds * 1000)) || '—';

export const fmtWaiting = (seconds: number | undefined): string =>
  seconds === undefined ? '' : formatDuration(seconds * 1000);

const yn = (value: boolean) => (value ? 'YES' : 'NO');
const orDash = (value: string | number | undefined) => (value === undefined || value === '' ? '—' : value);

/** In English whatever the app's language, for support reads it. */
export function buildDiagnosticsReport(input: DiagnosticsReportInput): string {
  const { stuck = [], fleet = [], lastHeartbeatAt } = input;
  return [
    'Tavolex — KOT & Printer Diagnostics',
    `Generated: ${new Date().toISOString()}`,
    `App: ${appInfo.version || 'unknown'} (build ${appInfo.versionCode || 'unknown'}) · android`,
    '',
    '--- ACCOUNT ---',
    `User: ${orDash(input.userName)} (${orDash(input.userEmail)})`,
    `Restaurant: ${orDash(input.restaurantName)}`,
    `Device ID: ${orDash(input.deviceId)}`,
    '',
    '--- PRINTER STATUS ---',
    `Kitchen printer: ${input.printerConnected ? 'CONNECTED' : 'DISCONNECTED'}`,
    `Printer name: ${orDash(input.kitchenPrinterName)}`,
    `Address: ${orDash(input.kitchenPrinterAddress)}`,
    `Last print: ${fmtAgo(input.lastPrintedAt)}`,
    `Print service: ${input.nativeReady ? 'READY' : 'NOT LINKED'}`,
    '',
    '--- KOT AUTOMATION ---',
    `KOT enabled: ${yn(input.kotEnabled)}`,
    `Auto print: ${yn(input.autoPrintKot && input.qrAutoPrint)}`,
    `Copies: ${input.kotCopies}`,
    `Polling (30s): ${input.pollingActive ? 'ACTIVE' : 'STOPPED'}`,
    `Heartbeat (60s): ${input.heartbeatActive ? 'ACTIVE' : 'STOPPED'}`,
    '',
    '--- PRINT QUEUE ---',
    `Outstanding jobs: ${input.queueOutstanding}`,
    `Currently printing: ${yn(input.queueBusy)}`,
    '',
    '--- DEVICE HEALTH ---',
    `FCM registered: ${yn(input.fcmLocal)}`,
    `Last heartbeat: ${fmtAgo(lastHeartbeatAt)} (${input.lastHeartbeatOk ? 'ok' : 'failed'})`,
    `Internet: ${input.internetOnline ? 'ONLINE' : 'OFFLINE'}`,
    `Bluetooth: ${input.btEnabled ? 'ENABLED' : 'DISABLED'}`,
    '',
    '--- PRINT PROBLEMS ---',
    `Pending: ${orDash(input.pendingCount)}`,
    `Failed: ${orDash(input.failedCount)}`,
    `Stuck (>60s): ${orDash(input.stuck?.length)}`,
    ...(stuck.length > 0 ? ['Stuck jobs:', ...stuck.map(stuckLine)] : []),
    ...(fleet.length > 0 ? ['', '--- RESTAURANT DEVICES ---', ...fleet.map(deviceLine)] : []),
  ].join('\n');
}

const stuckLine = ({ tableName, orderNumber, waitingSeconds, status }: StuckPrintJob) =>
  `  · ${tableName || 'Table'}${orderNumber && ` #${orderNumber}`} — waiting ${fmtWaiting(waitingSeconds)} (${status})`;

const deviceLine = (device: RestaurantDeviceStatus) =>
  [
    `  · ${device.platform} ${device.deviceId.slice(-8)} — ${device.online ? 'ONLINE' : 'OFFLINE'}`,
    `printer=${yn(device.printerConnected)}`,
    `fcm=${yn(device.fcmRegistered)}`,
    `seen ${fmtAgoSeconds(device.secondsSinceLastSeen)}`,
  ].join(' · ');
