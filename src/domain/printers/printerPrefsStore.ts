import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { fieldsLike, keptFields } from '@/platform/deviceStorage';
import { isTcpPrinterAddress } from '@/platform/printer/address';
import { isRecord, listOf } from '@/utils/serverValues';
import type { PrinterConfig, PrinterConnectionType } from './types';

interface PrinterPrefs {
  /** Prints bills. */
  billingPrinter: PrinterConfig | null;
  /** Prints the tickets of every kitchen that has no printer of its own. */
  kitchenPrinter: PrinterConfig | null;
  /** The printers of single kitchens, as the server lists them. */
  kitchenPrinters: PrinterConfig[];
  /** A kitchen's device prints the tickets of its station by itself. */
  kitchenAutoPrint: boolean;
  /** Kitchen staff hear new orders announced. */
  kitchenVoiceNotification: boolean;
}

interface Actions {
  setBillingPrinter(printer: PrinterConfig | null): void;
  setKitchenPrinter(printer: PrinterConfig | null): void;
  setKitchenPrinters(printers: PrinterConfig[]): void;
  /** Takes the place of the printer with the same kitchen and address. */
  upsertKitchenPrinter(printer: PrinterConfig): void;
  /** Removes all printers of the kitchen, or only the one with this id or address. */
  removeKitchenPrinter(kitchenId: string, idOrAddress?: string): void;
  getPrintersForKitchen(kitchenId: string | null | undefined): PrinterConfig[];
  setKitchenAutoPrint(value: boolean): void;
  setKitchenVoiceNotification(value: boolean): void;
}

const DEFAULTS: PrinterPrefs = {
  billingPrinter: null,
  kitchenPrinter: null,
  kitchenPrinters: [],
  kitchenAutoPrint: true,
  kitchenVoiceNotification: true,
};

/** What a saved printer is reached at; '' when it has neither address nor id. */
export const addressOfPrinter = (printer: PrinterConfig | null | undefined): string =>
  String(printer?.address || printer?.id || '').trim();

const kitchenOf = (printer: PrinterConfig) => String(printer.kitchenId ?? '').trim();

const isSamePrinter = (a: PrinterConfig, b: PrinterConfig) =>
  kitchenOf(a) === kitchenOf(b) && addressOfPrinter(a) === addressOfPrinter(b);

export const usePrinterPrefsStore = create<PrinterPrefs & Actions>()(
  persist(
    (set, get) => ({
      ...DEFAULTS,

      setBillingPrinter: (billingPrinter) => set({ billingPrinter }),
      setKitchenPrinter: (kitchenPrinter) => set({ kitchenPrinter }),
      setKitchenPrinters: (kitchenPrinters) => set({ kitchenPrinters }),
      upsertKitchenPrinter: (printer) =>
        set(({ kitchenPrinters }) => ({
          kitchenPrinters: [...kitchenPrinters.filter((known) => !isSamePrinter(known, printer)), printer],
        })),
      removeKitchenPrinter: (kitchenId, idOrAddress) =>
        set(({ kitchenPrinters }) => ({
          kitchenPrinters: kitchenPrinters.filter(
            (known) =>
              kitchenOf(known) !== String(kitchenId).trim() ||
              (idOrAddress && known.id !== idOrAddress && known.address !== idOrAddress),
          ),
        })),
      getPrintersForKitchen: (kitchenId) =>
        get().kitchenPrinters.filter((known) => kitchenOf(known) === String(kitchenId ?? '').trim()),
      setKitchenAutoPrint: (kitchenAutoPrint) => set({ kitchenAutoPrint }),
      setKitchenVoiceNotification: (kitchenVoiceNotification) => set({ kitchenVoiceNotification }),
    }),
    {
      ...keptFields<PrinterPrefs & Actions, PrinterPrefs>('tavolex-printer-prefs-v1', DEFAULTS),
      merge(stored, state) {
        const { billingPrinter, kitchenPrinter, kitchenPrinters, ...rest } = fieldsLike(stored, DEFAULTS);
        return {
          ...state,
          ...rest,
          billingPrinter: isRecord(billingPrinter) ? billingPrinter : null,
          kitchenPrinter: isRecord(kitchenPrinter) ? kitchenPrinter : null,
          kitchenPrinters: listOf<PrinterConfig>(kitchenPrinters).filter(isRecord),
        };
      },
    },
  ),
);

/** Printers saved before the type was kept are told by their address. */
export function resolvePrinterConnectionType(
  printer: PrinterConfig | null | undefined,
): PrinterConnectionType {
  const type = printer?.connectionType;
  if (type === 'wifi' || type === 'lan' || type === 'bluetooth') return type;
  return isTcpPrinterAddress(printer?.address) ? 'lan' : 'bluetooth';
}
