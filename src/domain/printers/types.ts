export type {
  BillPrintParams,
  GstBreakdown,
  KotPrintParams,
  MultiKotResult,
  PrintItem,
  PrintWorkerConfig as QrKotNativeConfig,
} from '@/platform/printer/types';

/** Found by a scan, or paired with this device. One that tells only its address or its id has that as both. */
export interface PrinterDevice {
  name: string;
  address: string;
  id: string;
  /** Paired with this device; unknown when missing. */
  bonded?: boolean;
}

export type PrinterConnectionType = 'bluetooth' | 'wifi' | 'lan';

/** A printer that this device prints to. */
export interface PrinterConfig {
  id: string;
  /** What the printer module is given: a Bluetooth hardware address or "tcp://host:port". */
  address: string;
  name: string;
  connectionType?: PrinterConnectionType;

  // Only printers that the server assigns to a kitchen have these:
  kitchenId?: string;
  kitchenName?: string;
  /** Of each ticket. */
  copies?: number;
  /** Millimetres. */
  paperWidth?: 58 | 80;
  isDefault?: boolean;
  /** Tried after the others of its kitchen. */
  isBackup?: boolean;
}
