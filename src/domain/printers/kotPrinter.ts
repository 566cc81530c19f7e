import { uniformPrinterAddress } from '@/platform/printer/address';
import { isNativeAvailable } from './bridge';
import { resolveKitchenAddress } from './choice';

/*
 * A till and a cook's device may print on the same printer. Whoever sends dishes prints their ticket and names the printer in
 * the order, so that the cook's device doesn't print it there once more.
 */

/** Of every printer that is built into a device. */
const BUILT_IN = '00:11:22:33:44:55';

/** By what other devices know a printer; '' for one that they can't have. */
export function commonPrinterName(address: string | null | undefined): string {
  const name = uniformPrinterAddress(address ?? '');
  return name === BUILT_IN ? '' : name;
}

/** The printer of this device's kitchen tickets; '' when there is none, or only a built-in one. */
export const kotPrinter = (): string =>
  isNativeAvailable() ? commonPrinterName(resolveKitchenAddress()) : '';

/** What an order that still waits for the server says of its ticket once that is out, or has failed. */
export const noteOfTicket = (isPrinted: boolean): { kotPrinted?: true; kotPrinter?: string } =>
  isPrinted ? { kotPrinted: true, kotPrinter: kotPrinter() || undefined } : { kotPrinter: undefined };
