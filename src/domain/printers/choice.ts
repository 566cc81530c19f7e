import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { normalizePaperWidthChars, type PaperChars, paperSizeLabelToChars } from '@/paper/width';
import { printerConnection } from './connection';
import { addressOfPrinter, usePrinterPrefsStore } from './printerPrefsStore';
import type { PrinterConfig } from './types';

/*
 * Which printer a paper comes out of. Every print asks here: a ticket goes to its kitchen's printer, else to the device's
 * kitchen printer, else where the bills go.
 */

/** The printer for bills. The connection's comes last: it may be the kitchen's. */
export function resolveBillingAddress(): string | null {
  return (
    addressOfPrinter(usePrinterPrefsStore.getState().billingPrinter) || printerConnection.getAddress() || null
  );
}

/** The printer for tickets, of one kitchen or of all. */
export const resolveKitchenAddress = (kitchenId?: string | null): string | null =>
  addressOfPrinter(printersForKitchen(kitchenId)[0]) || null;

/**
 * All printers that may print a kitchen's ticket, in the order in which they are tried. Where there is none, the printer
 * for bills serves.
 */
export function printersForKitchen(kitchenId: string | null | undefined): PrinterConfig[] {
  const { kitchenPrinter } = usePrinterPrefsStore.getState();
  const printers = new Map<string, PrinterConfig>();
  for (const printer of [...ownPrinters(kitchenId), kitchenPrinter]) {
    const address = addressOfPrinter(printer);
    if (printer && address && !printers.has(address)) printers.set(address, printer);
  }
  const address = printers.size === 0 ? resolveBillingAddress() : null;
  return address ? [{ id: address, address, name: '' }] : [...printers.values()];
}

/** The kitchen's preferred printers come first, its backups last. */
function ownPrinters(kitchenId: string | null | undefined): PrinterConfig[] {
  if (!kitchenId?.trim()) return [];
  return usePrinterPrefsStore
    .getState()
    .getPrintersForKitchen(kitchenId)
    .sort(
      (a, b) =>
        Number(b.isDefault === true) - Number(a.isDefault === true) ||
        Number(a.isBackup === true) - Number(b.isBackup === true) ||
        a.name.localeCompare(b.name),
    );
}

/** Characters in a line of the paper that this device is set to. */
export const paperWidthChars = (): PaperChars =>
  paperSizeLabelToChars(usePosSettingsStore.getState().paperSize);

/** The same for one printer: a kitchen's own can hold other paper. */
export const paperWidthCharsOf = (printer: PrinterConfig | undefined): PaperChars =>
  normalizePaperWidthChars(printer?.paperWidth, usePosSettingsStore.getState().paperSize);
