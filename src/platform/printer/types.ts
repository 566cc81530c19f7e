import type { Bitmap } from '@/paper/bitmap';
import type { QrNotificationAction } from '@/platform/types';

export interface PrintItem {
  name: string;
  quantity: number;
  /** Rupees for one. Kitchen tickets may carry 0. */
  price: number;
  notes?: string;
}

export interface KotPrintParams {
  /** A Bluetooth hardware address or a network address such as "tcp://192.168.1.50:9100". */
  address: string;
  /** Characters per line: 32 or 42. */
  paperWidth: number;
  orderNumber: string;
  tableName: string;
  tokenNumber: string;
  customerName?: string;
  /** What the kitchen must know about the whole order. */
  customerNotes?: string;
  /** The number of an add-on ticket. */
  extensionNo?: number;
  kitchenName?: string;
  items: PrintItem[];
}

export interface GstBreakdown {
  taxable: number;
  cgst: number;
  sgst: number;
  igst: number;
  totalGst: number;
  gstPercent: number;
}

export interface BillPrintParams {
  address: string;
  paperWidth: number;
  restaurantName: string;
  shopName: string;
  orderNumber: string;
  billNumber: string;
  invoiceNumber: string;
  orderType: string;
  tableName?: string;
  totalAmount: number;
  items: PrintItem[];
  gstNumber?: string;
  fssaiNumber?: string;
  address_line?: string;
  phone?: string;
  dateTime?: string;
  kotNumber?: string;
  cashierName?: string;
  customerName?: string;
  customerPhone?: string;
  isReprint?: boolean;
  reprintLabel?: string;
  /** An absolute address. */
  logoUrl?: string;
  logoMaxWidthDots?: number;
  includeGST?: boolean;
  gstBreakdown?: GstBreakdown | null;
  gstPercent?: number;
  receiptType?: 'tax_invoice' | 'customer_receipt';
  /** After the discount and without the tax. */
  subtotal?: number;
  /** Printed so that the items add up to the total. */
  discountAmount?: number;
  taxAmount?: number;
  /** Lines are separated by line breaks. */
  welcomeMessage?: string;
  thankYouMessage?: string;
  reviewQrUrl?: string;
  reviewQrModuleSize?: number;
}

type Preview<Params extends { items: PrintItem[] }> = Partial<Omit<Params, 'address' | 'items'>> &
  Pick<Params, 'items'>;
export type KotPreviewParams = Preview<KotPrintParams>;
export type BillPreviewParams = Preview<BillPrintParams>;

/** A text that begins at a character column. */
export interface TextPart {
  column: number;
  text: string;
}

export interface TextRow {
  kind: 'text';
  parts: TextPart[];
  bold: boolean;
  /** Twice as high. */
  tall: boolean;
}

/** What a ticket consists of, from top to bottom. Pictures are centred. */
export type Line = TextRow | { kind: 'picture'; bitmap: Bitmap };

export interface PrintResult {
  success: boolean;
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

/** The road to the printers, one for each platform. Operations that reach none reject. */
export interface Transport {
  bluetoothState(): Promise<{ enabled: boolean; available: boolean }>;
  openBluetoothSettings(): Promise<void>;
  pairedDevices(): Promise<PrinterDevice[]>;
  /** Takes about 12 s. */
  nearbyDevices(): Promise<PrinterDevice[]>;
  connect(address: string): Promise<void>;
  /** Null lets go of all printers. */
  disconnect(address: string | null): Promise<void>;
  send(address: string, bytes: Uint8Array): Promise<void>;
  /** Addresses of the Bluetooth printers whose link is open. */
  openLinks(): string[];
}

/** What the background print worker must know while no screen is there to ask. */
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
  /** Taps while the script runs. */
  onTap(listener: (tap: NotificationTap) => void): void;
  /** What the system hands over of a tap; null when it belongs to another notification. */
  readTap(response: unknown): NotificationTap | null;
  /** The tap that opened the app, once. */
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
  /** Null lets go of all printers. */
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
