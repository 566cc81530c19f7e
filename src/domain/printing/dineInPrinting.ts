import type { PosOrderItem } from '@/domain/orders/types';
import { isNativeAvailable } from '@/domain/printers/bridge';
import { paperWidthCharsOf, printersForKitchen, resolveBillingAddress } from '@/domain/printers/choice';
import { printerConnection } from '@/domain/printers/connection';
import { checkPermission, ensurePermission } from '@/domain/printers/permission';
import { addressOfPrinter } from '@/domain/printers/printerPrefsStore';
import type { PrintItem } from '@/domain/printers/types';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { isTcpPrinterAddress } from '@/platform/printer/address';
import { useAuthStore } from '@/server/session/authStore';
import { buildBillPrintParams } from './billPrintParams';
import { executeKotOnly, printBill, printWhenIdle, tellNotPrinted } from './printFlow';
import { kotPrintParams, lastCharacters, linesToPrintItems, withQuantity } from './printItems';
import { MultiPrinterService, type SplitKotJob } from './splitKotQueue';

/**
 * "default": lines were sent from a table. "manual": somebody asked for the ticket. "serverPush": a guest's ticket that
 * prints by itself.
 */
export type KotTrigger = 'default' | 'manual' | 'serverPush' | 'acceptAuto';

export interface DineInKotRequest {
  /** Of a cart, an order or a ticket; each may name its kitchen. */
  lines: readonly PosOrderItem[];
  tableName?: string;
  /** Printed as the order's number. */
  orderLabel: string;
  /** The kitchen of all lines that name none. */
  kitchenId?: string;
  kitchenName?: string;
  customerName?: string;
  customerNotes?: string;
  extensionNo?: number;
  copies?: number;
  kotTrigger?: KotTrigger;
}

const DONE = { success: true };
const FAILED = { success: false };
const SKIPPED = { success: true, skipped: true };

interface Share {
  /** Null: the lines belong to no kitchen. */
  kitchenId: string | null;
  kitchenName?: string;
  lines: PosOrderItem[];
}

function shareByKitchen({ lines, kitchenId, kitchenName }: DineInKotRequest): Share[] {
  const shares = new Map<string, Share>();
  for (const line of lines) {
    if (!(Number(line.quantity) > 0)) continue;
    const kitchen = (line.kitchenId || kitchenId || '').trim();
    const id = kitchen === 'default' ? '' : kitchen;
    const share = shares.get(id) ?? { kitchenId: id || null, kitchenName, lines: [] };
    share.kitchenName ||= line.kitchenName;
    share.lines.push(line);
    shares.set(id, share);
  }
  return [...shares.values()];
}

const mayPrint = (trigger: KotTrigger) => (trigger === 'serverPush' ? checkPermission() : ensurePermission());

/** Prints a kitchen ticket, one for each kitchen that has a part in it. Never fails. */
export async function printDineInKotAsync(request: DineInKotRequest): Promise<{ success: boolean }> {
  const { kotTrigger = 'default' } = request;
  const { kotEnabled, printKotOnOrderSave } = usePosSettingsStore.getState();
  // Who asked for the ticket must hear that there is none; what prints by itself is simply switched off.
  if (!kotEnabled) return kotTrigger === 'serverPush' || kotTrigger === 'manual' ? FAILED : DONE;
  if (kotTrigger === 'default' && !printKotOnOrderSave) return DONE;
  if (!isNativeAvailable()) return FAILED;

  const [share, ...others] = shareByKitchen(request);
  if (!share) return DONE;
  return others.length > 0
    ? printShares(request, [share, ...others], kotTrigger)
    : printOneTicket(request, share, kotTrigger);
}

async function printShares(
  request: DineInKotRequest,
  shares: Share[],
  trigger: KotTrigger,
): Promise<{ success: boolean }> {
  const needsPermission = ({ kitchenId }: Share) => {
    const addresses = printersForKitchen(kitchenId).map(addressOfPrinter);
    return addresses.length > 0 && !addresses.some(isTcpPrinterAddress);
  };
  const isPermitted = !shares.some(needsPermission) || (await mayPrint(trigger));
  const printable = isPermitted ? shares : shares.filter((share) => !needsPermission(share));

  const { tableName, orderLabel, customerName, customerNotes, extensionNo, copies } = request;
  const jobs = printable.map(
    (share): SplitKotJob => ({
      ...share,
      id: `${orderLabel}:${share.kitchenId ?? 'default'}:${Date.now()}`,
      tableName,
      orderLabel,
      customerName,
      customerNotes,
      extensionNo,
      copies,
    }),
  );
  const { success } = await MultiPrinterService.printSplitKot(jobs);
  return { success: success && isPermitted };
}

async function printOneTicket(
  request: DineInKotRequest,
  { kitchenId, lines }: Share,
  trigger: KotTrigger,
): Promise<{ success: boolean }> {
  const [printer] = printersForKitchen(kitchenId);
  const address = addressOfPrinter(printer);
  if (!isTcpPrinterAddress(address) && !(await mayPrint(trigger))) return FAILED;
  if (!address || !(await printerConnection.ensureConnected(address))) return FAILED;

  const { kitchenName: _, ...ticket } = request;
  const paperWidth = paperWidthCharsOf(printer);
  const items = linesToPrintItems(lines);
  const success = await executeKotOnly(kotPrintParams({ ...ticket, address, paperWidth, items }), {
    copies: request.copies,
    interactive: false,
  });
  return { success };
}

export interface DineInBillRequest {
  orderId: string;
  tableName: string;
  totalAmount: number;
  lines: readonly PosOrderItem[];
  customerName?: string;
  customerPhone?: string;
  /** "generate": the table asked for its bill. "payment": it is being paid, which prints only by the settings. */
  when?: 'payment' | 'generate';
}

const REPEAT_GUARD_MS = 60_000;

/** When the bill of an order last came out; infinitely far ahead while it is being printed. */
const printedAt = new Map<string, number>();

/** Prints a table's bill, once a minute at most. Never fails; `skipped` when it was not to be printed. */
export async function printDineInBillAsync(
  request: DineInBillRequest,
): Promise<{ success: boolean; skipped?: boolean }> {
  const { when = 'payment' } = request;
  const { autoPrintBill, printOnPayment } = usePosSettingsStore.getState();
  if (when !== 'generate' && !(autoPrintBill && printOnPayment)) return SKIPPED;

  const orderId = request.orderId.trim();
  for (const [id, at] of printedAt) if (Date.now() - at >= REPEAT_GUARD_MS) printedAt.delete(id);
  if (printedAt.has(orderId)) return SKIPPED;

  const address = resolveBillingAddress();
  const items = withQuantity(linesToPrintItems(request.lines));
  if (!isNativeAvailable() || !address || items.length === 0) return FAILED;

  if (orderId) printedAt.set(orderId, Number.POSITIVE_INFINITY);
  const success = await printTableBill(request, address, items).catch(() => false);
  if (!success) printedAt.delete(orderId);
  else if (orderId) printedAt.set(orderId, Date.now());
  return { success };
}

async function printTableBill(
  request: DineInBillRequest,
  address: string,
  items: PrintItem[],
): Promise<boolean> {
  // First, for without the permission a Bluetooth printer can't be reached.
  if (!isTcpPrinterAddress(address) && !(await ensurePermission())) return false;
  if (!(await printerConnection.ensureConnected(address))) {
    tellNotPrinted('Bill');
    return false;
  }
  const { orderId, tableName, totalAmount, customerName, customerPhone } = request;
  const bill = await buildBillPrintParams({
    user: useAuthStore.getState().user,
    address,
    orderNumber: lastCharacters(orderId.trim()) || 'ORDER',
    orderType: 'dine-in',
    totalAmount,
    items,
    tableName,
    orderMongoId: orderId,
    customerName,
    customerPhone,
  });
  const outcome = await printWhenIdle(() => printBill(bill, true));
  if (outcome === 'failed') tellNotPrinted('Bill');
  return outcome === 'printed';
}
