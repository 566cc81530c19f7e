/*
 * Turns the server's printer rows into printer settings and keeps them in the preferences store.
 * The refresh fetches the rows, converts them and then replaces the stored kitchen list as a
 * whole, so a printer that a usable reply no longer names is dropped.
 */
import { isTcpPrinterAddress } from '@/platform/printer/address';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { isRecord, textOf, unwrapList } from '@/utils/serverValues';
import { kitchenAPI } from './api';
import { usePrinterPrefsStore } from './printerPrefsStore';
import type { PrinterConfig } from './types';

/** Rows without a kitchen or an address are left out. */
export function kitchenPrintersFromRows(rows: readonly unknown[]): PrinterConfig[] {
  return rows.filter(isRecord).flatMap((row) => {
    // The kitchen comes either as a record with its own _id and name or as a bare id; only the
    // record gives a kitchenName.
    const kitchen = isRecord(row.kitchenId) ? row.kitchenId : null;
    const kitchenId = textOf(kitchen ? kitchen._id : row.kitchenId);
    const address = textOf(row.printerMac);
    if (!kitchenId || !address) return [];
    const isInNetwork = textOf(row.printerType).toLowerCase() === 'network' || isTcpPrinterAddress(address);
    return {
      id: address,
      address,
      name: textOf(row.printerName) || 'Kitchen printer',
      kitchenId,
      ...(kitchen && { kitchenName: textOf(kitchen.name) }),
      copies: Number(row.copies) || 1,
      paperWidth: Number(row.paperWidth) === 58 ? (58 as const) : (80 as const),
      isDefault: row.isDefault === true,
      isBackup: row.isBackup === true,
      connectionType: isInNetwork ? ('lan' as const) : ('bluetooth' as const),
    };
  });
}

/** Takes over the printers that the server assigns to the kitchens. Without an answer the known ones stay. */
export async function refreshKitchenPrinters(): Promise<void> {
  const sessionId = AuthSessionManager.getSessionId();
  const reply = await kitchenAPI.getPrinters().catch(() => null);
  const printers = kitchenPrintersFromRows(unwrapList(reply?.data));
  // The session is compared again because it may have changed during the wait, and one session's
  // printers mustn't land in another's list.
  if (printers.length === 0 || AuthSessionManager.getSessionId() !== sessionId) return;
  usePrinterPrefsStore.getState().setKitchenPrinters(printers);
}
