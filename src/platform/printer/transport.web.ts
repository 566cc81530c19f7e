import { appInfo } from '@/platform/appInfo';
import { appState } from '@/platform/appState';
import { events } from '@/platform/events';
import { isTcpPrinterAddress } from '@/platform/printer/address';
import { sandbox } from '@/platform/sandbox';
import { PRINTER_LIMITS } from './limits';
import { PrinterError } from './printerError';
import { Reconnector } from './reconnector';
import type { PrinterDevice, Transport } from './types';

/*
 * A browser can't open sockets, so the sandbox back-end passes the bytes on to its printers. A Bluetooth printer there is
 * one that the relay knows by a hardware address.
 */

interface BluetoothReport {
  enabled: boolean;
  available: boolean;
  devices: PrinterDevice[];
  /** Why the search for printers nearby fails. */
  failure?: string;
}

/** The relay's own limits come first; this one is for a relay that is gone. */
const GRACE_MS = 2_000;
const RECONNECT_DELAYS_MS = [500];

const relayUrl = (path: string) => new URL(`/__sandbox/relay/${path}`, appInfo.apiUrl);

async function callRelay(
  path: 'connect' | 'print',
  address: string,
  bytes?: Uint8Array<ArrayBuffer>,
): Promise<void> {
  const url = relayUrl(path);
  url.searchParams.set('address', address);
  const limitMs = PRINTER_LIMITS.connectMs + PRINTER_LIMITS.sendMs(bytes?.length ?? 0) + GRACE_MS;
  const response = await fetch(url, {
    method: 'POST',
    body: bytes,
    headers: bytes && { 'Content-Type': 'application/octet-stream' },
    signal: AbortSignal.timeout(limitMs),
  }).catch((error: Error) => {
    throw new PrinterError(error.message, false);
  });
  if (response.ok) return;
  const { message, nothingSent } = await response
    .json()
    .catch(() => ({ message: `HTTP ${response.status}` }));
  throw new PrinterError(message, nothingSent === true);
}

async function bluetoothReport(): Promise<BluetoothReport> {
  const response = await fetch(relayUrl('bluetooth'));
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  const { data }: { data: BluetoothReport } = await response.json();
  return { ...data, enabled: data.enabled && sandbox.read('printer.bluetoothEnabled', true) };
}

const openLinks = new Set<string>();

const reconnector = new Reconnector({
  reach: async (address) => {
    await callRelay('connect', address);
    openLinks.add(address);
  },
  isAppInFront: () => appState.current() === 'active',
  onFound: (address) => events.emit('bt_printer_reconnected', { address }),
  delaysMs: RECONNECT_DELAYS_MS,
});

/** Plays the links that a device keeps open to its Bluetooth printers; here a link shows only in use that it broke. */
async function overLink(address: string, work: () => Promise<void>): Promise<void> {
  if (isTcpPrinterAddress(address)) return work();
  try {
    await work();
    openLinks.add(address);
    reconnector.found(address);
  } catch (error) {
    if (openLinks.delete(address)) reconnector.lost(address);
    throw error;
  }
}

export const transport: Transport = {
  async bluetoothState() {
    const { enabled, available } = await bluetoothReport();
    return { enabled, available };
  },
  async openBluetoothSettings() {
    sandbox.record('printer.openBluetoothSettings');
  },
  pairedDevices: async () => (await bluetoothReport()).devices.filter((device) => device.bonded),
  async nearbyDevices() {
    const { devices, failure } = await bluetoothReport();
    if (failure) throw new Error(failure);
    return devices;
  },
  connect: (address) => overLink(address, () => callRelay('connect', address)),
  async disconnect(address) {
    if (address === null) reconnector.forgetAll();
    for (const each of address === null ? [...openLinks] : [address]) {
      reconnector.forget(each);
      openLinks.delete(each);
    }
  },
  send: (address, bytes) => overLink(address, () => callRelay('print', address, new Uint8Array(bytes))),
  openLinks: () => [...openLinks],
};
