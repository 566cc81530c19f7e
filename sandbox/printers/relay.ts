import { createConnection } from 'node:net';
import { parseTcpPrinterAddress } from '@/platform/printer/address';
import { PRINTER_LIMITS } from '@/platform/printer/limits';
import { PrinterError } from '@/platform/printer/printerError';
import { sendOverTcp, type TcpLibrary } from '@/platform/printer/tcp';
import type { PrinterDevice } from '@/platform/printer/types';
import type { Printers } from './printers';
import type { ReceiptPrinter } from './receiptPrinter';

/*
 * A browser can't open sockets: the app's browser build sends its tickets here. Only the sandbox's own printers are within
 * reach, so that the relay is of no use to anybody else.
 */

interface BluetoothPrinter extends PrinterDevice {
  port: number;
}

const bluetoothPrinter = (
  name: string,
  address: string,
  bonded: boolean,
  port: number,
): BluetoothPrinter => ({
  name,
  address,
  id: address,
  bonded,
  port,
});

const BLUETOOTH_PRINTERS: BluetoothPrinter[] = [
  bluetoothPrinter('Billing BT', '00:11:22:33:91:00', true, 9100),
  bluetoothPrinter('Kitchen BT', '00:11:22:33:91:01', true, 9101),
  bluetoothPrinter('Bar BT', '00:11:22:33:91:02', false, 9102),
];

/** What devices find when they look for Bluetooth printers, for a test of the screens that list them. */
export interface BluetoothSearch {
  /** In place of the sandbox's printers. Only those can be reached. */
  devices?: (Pick<PrinterDevice, 'name'> & Partial<PrinterDevice>)[];
  /** Why the search for those nearby fails; paired ones are known without it. */
  failure?: string;
}

export const bluetoothReport = ({ devices = BLUETOOTH_PRINTERS, failure }: BluetoothSearch) => ({
  enabled: true,
  available: true,
  devices: devices.map(({ name, address = '', bonded = true }) => ({ name, address, id: address, bonded })),
  failure,
});

function findPrinter(printers: Printers, address: string): ReceiptPrinter | undefined {
  const target = parseTcpPrinterAddress(address);
  if (target) return target.host === '127.0.0.1' ? printers.find(target.port) : undefined;
  const bluetooth = BLUETOOTH_PRINTERS.find((device) => device.address === address.trim().toUpperCase());
  return bluetooth && printers.find(bluetooth.port);
}

/** Rejects with the reason when the printer didn't take everything. Without bytes it only asks whether it is there. */
export async function relay(
  printers: Printers,
  address: string,
  bytes: Uint8Array = new Uint8Array(),
): Promise<void> {
  const printer = findPrinter(printers, address);
  if (!printer) throw new PrinterError('No route to printer', true);
  // A printer that is off takes no connections, so it can't count these attempts itself.
  if (printer.mode === 'off') {
    await printer.countConnection();
    throw new PrinterError('The printer refuses the connection', true);
  }
  await sendOverTcp({ createConnection } as unknown as TcpLibrary, printer.address, bytes, PRINTER_LIMITS);
}
