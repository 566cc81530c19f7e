/*
 * Fills, checks and saves the form for a printer reached over the network. Saving runs in a fixed
 * order: check the address, connect, store the printer as billing or kitchen printer, then print a
 * test page. A failure before the store is written leaves the preferences as they were; a failed
 * test page doesn't undo the save.
 */
import { showToastDone } from '@/domain/notifications/toastStore';
import { dialogs } from '@/platform/dialogs';
import { buildTcpPrinterAddress, parseTcpPrinterAddress } from '@/platform/printer/address';
import { describeError } from '@/server/http/errors';
import { PrinterBridge } from './bridge';
import { paperWidthChars } from './choice';
import { printerConnection } from './connection';
import { usePrinterPrefsStore } from './printerPrefsStore';
import type { PrinterConfig } from './types';

/** As it is typed. */
export interface NetworkPrinterForm {
  name: string;
  host: string;
  port: string;
  use: 'billing' | 'kitchen';
}

const MAX_NAME_LENGTH = 80;

export function isValidIPv4(text: string): boolean {
  const parts = text.split('.');
  return parts.length === 4 && parts.every((part) => /^\d{1,3}$/.test(part) && Number(part) <= 255);
}

/** Shows the billing printer where that one is in the network. */
export function networkFormOf(
  billingPrinter: PrinterConfig | null,
): Pick<NetworkPrinterForm, 'name' | 'host' | 'port'> | null {
  const target = parseTcpPrinterAddress(billingPrinter?.address);
  if (!target) return null;
  return { name: billingPrinter?.name || 'Network printer', host: target.host, port: String(target.port) };
}

/** Saves the printer once it has answered, and prints a test page. What goes wrong is told in alerts. */
export async function saveNetworkPrinter({ name, host, port, use }: NetworkPrinterForm): Promise<void> {
  const ip = host.trim();
  if (!isValidIPv4(ip)) {
    await dialogs.alert('Invalid IP', 'Enter a valid IPv4 address (example: 192.168.1.50).');
    return;
  }
  // The port isn't checked here: text without a leading number becomes NaN and is handed on like
  // that.
  const address = buildTcpPrinterAddress(ip, Number.parseInt(port, 10));
  const printer: PrinterConfig = {
    id: address,
    address,
    name: (name.trim() || `LAN ${ip}`).slice(0, MAX_NAME_LENGTH),
    connectionType: 'lan',
  };
  try {
    await printerConnection.connect(address);
  } catch (error) {
    await dialogs.alert('Network connect failed', describeError(error));
    return;
  }
  // Reached only after a successful connect, so an unreachable printer never replaces the one
  // saved before.
  const { setBillingPrinter, setKitchenPrinter } = usePrinterPrefsStore.getState();
  (use === 'kitchen' ? setKitchenPrinter : setBillingPrinter)(printer);
  const { success } = await PrinterBridge.printSimpleTest({ address, paperWidth: paperWidthChars() });
  if (success) {
    showToastDone({ title: 'Network printer saved', subtitle: `${printer.name} · ${address}` });
  } else {
    await dialogs.alert(
      'Connected, but test print failed',
      'Printer is saved. Check that port 9100 is open and the printer is on the same Wi‑Fi/LAN.',
    );
  }
}
