import { soldSize } from '@/domain/orders/rules/printableNames';
import type { PosOrderItem } from '@/domain/orders/types';
import { isNativeAvailable, PrinterBridge } from '@/domain/printers/bridge';
import { paperWidthCharsOf, printersForKitchen } from '@/domain/printers/choice';
import { printerConnection } from '@/domain/printers/connection';
import { addressOfPrinter } from '@/domain/printers/printerPrefsStore';
import type { PrinterConfig, PrintItem } from '@/domain/printers/types';
import { apiClient } from '@/server/http/client';
import { isRecord } from '@/utils/serverValues';
import { workQueues } from '@/utils/workQueues';
import { kotPrintParams, printItem, withQuantity } from './printItems';

/** One kitchen's share of a ticket. */
export interface SplitKotJob {
  id: string;
  /** Null for lines that belong to no kitchen. */
  kitchenId: string | null;
  kitchenName?: string;
  tableName?: string;
  orderLabel: string;
  customerName?: string;
  customerNotes?: string;
  extensionNo?: number;
  /** Win over the printer's. */
  copies?: number;
  paperWidth?: PrinterConfig['paperWidth'];
  lines: readonly PosOrderItem[];
}

export interface SplitKotResult {
  success: boolean;
  /** The address of the printer that took the ticket. */
  printerMac?: string;
}

/** Between one pass over a kitchen's printers and the next. */
const WAITS_MS = [5_000, 15_000, 30_000, 60_000];

const pause = (delayMs: number) => new Promise<void>((resolve) => setTimeout(resolve, delayMs));

/** A name in Latin letters comes first: each kitchen's printer may know other scripts. */
function ticketName({ nameRoman, menuItem, name, snapshotName, customName }: PosOrderItem): string {
  const item = isRecord(menuItem) ? menuItem : {};
  const names = [nameRoman, item.nameRoman, name, item.name, snapshotName, customName];
  const found = names.map((text) => String(text ?? '').trim()).find(Boolean) ?? 'Item';
  return found + soldSize(found, snapshotName);
}

async function printOn(printer: PrinterConfig, job: SplitKotJob, items: PrintItem[]): Promise<boolean> {
  const address = addressOfPrinter(printer);
  // Only to wake it: the ticket is tried in any case.
  await printerConnection.ensureConnected(address);
  const ticket = kotPrintParams({
    ...job,
    address,
    paperWidth: paperWidthCharsOf({ ...printer, paperWidth: job.paperWidth ?? printer.paperWidth }),
    kitchenName: job.kitchenName ?? printer.kitchenName,
    items,
  });
  const copies = Math.max(1, Math.floor(Number(job.copies ?? printer.copies)) || 1);
  if (copies === 1) return (await PrinterBridge.printKOT(ticket)).success;
  const { succeeded } = await PrinterBridge.printMultiKOT(Array.from({ length: copies }, () => ticket));
  return succeeded === copies;
}

async function process(job: SplitKotJob): Promise<SplitKotResult> {
  const printers = printersForKitchen(job.kitchenId);
  if (!isNativeAvailable() || printers.length === 0) return { success: false };
  const items = withQuantity(job.lines.map((line) => printItem(line, ticketName(line))));
  if (items.length === 0) return { success: true };

  for (const waitMs of [...WAITS_MS, null]) {
    for (const printer of printers) {
      if (await printOn(printer, job, items)) {
        return { success: true, printerMac: addressOfPrinter(printer) };
      }
    }
    if (waitMs !== null) await pause(waitMs);
  }
  return { success: false };
}

const inKitchensTurn = workQueues();

/** Prints the tickets of orders that several kitchens cook. A kitchen whose printers are off holds up no other. */
export const MultiPrinterService = {
  /** Resolves when the ticket is on paper or all tries have failed, which takes minutes. */
  enqueue: (job: SplitKotJob): Promise<SplitKotResult> =>
    inKitchensTurn(job.kitchenId ?? '', () => process(job)),

  async printSplitKot(jobs: readonly SplitKotJob[]): Promise<{ success: boolean; failed: SplitKotJob[] }> {
    const results = await Promise.all(jobs.map((job) => MultiPrinterService.enqueue(job)));
    const failed = jobs.filter((_, index) => !results[index]?.success);
    return { success: failed.length === 0, failed };
  },
};

export interface RemotePrintRequest {
  orderId: string;
  kotType?: string;
  reason?: string;
  items?: readonly unknown[];
  version?: number;
}

/** Asks the server to have another device print the ticket; true when it has taken the job. */
export async function requestRemotePrintFallback(request: RemotePrintRequest): Promise<boolean> {
  const { orderId, kotType = 'NEW', reason = 'remote_print_fallback', items = [], version } = request;
  if (!orderId) return false;
  const body = { orderId, kotType, reason, ...(items.length > 0 && { items }), ...(version && { version }) };
  const options = { timeout: 15_000, __skipOfflineQueue: true };
  const reply = await apiClient.post('/print-jobs/enqueue-fallback', body, options).catch(() => null);
  return reply?.data?.success === true;
}
