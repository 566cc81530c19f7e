import { billingSettingsFromUser } from '@/domain/billing/billingSettings';
import { computeOrderBilling } from '@/domain/billing/orderBilling';
import { showToastSuccess } from '@/domain/notifications/toastStore';
import { lastCharacters } from '@/domain/orders/rules/ticketNames';
import type { PosOrderItem } from '@/domain/orders/types';
import { isNativeAvailable } from '@/domain/printers/bridge';
import { resolveBillingAddress } from '@/domain/printers/choice';
import { printerConnection } from '@/domain/printers/connection';
import { checkPermission, ensurePermission, needsPermission } from '@/domain/printers/permission';
import type { PrintItem } from '@/domain/printers/types';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { announceKotPrintFailed } from '@/domain/voice/kotPrintFailed';
import type { PaperDetail } from '@/paper/types';
import { useAuthStore } from '@/server/session/authStore';
import { msSince } from '@/utils/msSince';
import type { TimeValue } from '@/utils/timeFormatter';
import { buildBillPrintParams } from './billPrintParams';
import { type KitchenPrintOptions, type KitchenTicket, printKitchenTicket } from './kitchenTicket';
import { printBill, tellNotPrinted } from './printFlow';
import { linesToPrintItems, withQuantity } from './printItems';
import { isKotPrintingOn } from './tickets/deviceRules';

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
  /** See `KnownTicket`: by these a ticket is recognised when it is printed again. */
  orderKey?: string;
  ticketKey?: string;
  isFirst?: boolean;
  ordered?: readonly PosOrderItem[];
  /** The kitchen of all lines that name none. */
  kitchenId?: string;
  kitchenName?: string;
  /** The number that the guest holds. */
  tokenNumber?: string;
  customerName?: string;
  orderedAt?: TimeValue;
  dueAt?: string;
  destination?: readonly PaperDetail[];
  /** Its dishes are not to be prepared any more. */
  isCancelled?: boolean;
  customerNotes?: string;
  /** As `KitchenTicket` has it. */
  isNoteNew?: boolean;
  /** Warns the kitchen, unless the ticket is cancelled or was printed before: then it says that. */
  notice?: string;
  extensionNo?: number;
  copies?: number;
  kotTrigger?: KotTrigger;
  /** Also ask the server whether another device has printed it. If it isn't said, only for a ticket that staff ask for. */
  asksOthers?: boolean;
  /** Asked again when the printer is free, for the ticket may have become needless. */
  isWanted?: () => boolean;
  /** As `KitchenPrintOptions` has it. If it isn't said, the dishes are staff's. */
  isReprint?: boolean;
  /** A try has broken off: some of the ticket may be on paper, or all. */
  onTorn?: () => void;
}

const DONE = { success: true };
const FAILED = { success: false };
const SKIPPED = { success: true, skipped: true };

/** One ticket for each kitchen that has a part in the order. */
function ticketsByKitchen(request: DineInKotRequest): KitchenTicket[] {
  const {
    lines,
    kitchenId,
    kitchenName,
    kotTrigger,
    isWanted,
    onTorn,
    asksOthers,
    isReprint,
    ordered,
    ...rest
  } = request;
  const common = { ...rest, ordered: ordered && linesToPrintItems(ordered) };
  const tickets = new Map<string, KitchenTicket>();
  for (const line of lines) {
    if (!(Number(line.quantity) > 0)) continue;
    const kitchen = (line.kitchenId || kitchenId || '').trim();
    const id = kitchen === 'default' ? '' : kitchen;
    const own = { kitchenId: id || null, kitchen: id || 'main', kitchenName };
    const ticket = tickets.get(id) ?? { ...common, ...own, items: [] };
    ticket.kitchenName ||= line.kitchenName;
    ticket.items.push(...linesToPrintItems([line]));
    tickets.set(id, ticket);
  }
  return [...tickets.values()];
}

/** The pauses between the rounds in which a kitchen's printers are tried. */
function pausesOf(trigger: KotTrigger, isSplit: boolean): readonly number[] {
  // Enough for a printer that was busy. After that the print queue tries the ticket again.
  if (trigger === 'serverPush') return [500, 1_000];
  // After a tap on a button, staff see the failure and tap again. But when an order went to several kitchens, another tap
  // would print all of their tickets once more: here only the failed one is tried again.
  return isSplit && trigger !== 'manual' ? [5_000, 15_000, 30_000, 60_000] : [];
}

/**
 * Prints a kitchen ticket, one for each kitchen that has a part in it. Never fails. What the settings keep from printing is a
 * success, too, but isn't on paper.
 */
export async function printDineInKotAsync(
  request: DineInKotRequest,
): Promise<{ success: boolean; isOnPaper?: boolean }> {
  const { kotTrigger = 'default', isWanted = () => true } = request;
  const { printKotOnOrderSave, kotCopies } = usePosSettingsStore.getState();
  const printsByItself = kotTrigger === 'serverPush';
  // Whoever asked for the ticket must hear that there is none; what prints by itself is simply switched off.
  if (!isKotPrintingOn()) return printsByItself || kotTrigger === 'manual' ? FAILED : DONE;
  if (kotTrigger === 'default' && !printKotOnOrderSave) return DONE;
  if (!isNativeAvailable()) return FAILED;

  const shares = ticketsByKitchen(request);
  if (shares.length === 0) return DONE;
  const isSplit = shares.length > 1;
  const ofWhole = { kitchen: '', kitchenName: undefined, copies: request.copies ?? kotCopies };
  const tickets = isSplit ? shares : shares.map((whole) => ({ ...whole, ...ofWhole }));

  let permission: Promise<boolean> | undefined;
  const options: KitchenPrintOptions = {
    pausesMs: pausesOf(kotTrigger, isSplit),
    askPermission() {
      permission ??= printsByItself ? checkPermission() : ensurePermission();
      return permission;
    },
    isWanted,
    onTorn: request.onTorn,
    isReprint: request.isReprint ?? (kotTrigger === 'manual' && printKotOnOrderSave),
    asksOthers: request.asksOthers ?? kotTrigger === 'manual',
    onRoundFailed() {
      // For tickets that print by themselves, `warnQrKotNotPrinted` tells staff.
      if (!printsByItself) void announceKotPrintFailed();
    },
  };
  const printed = await Promise.all(tickets.map((ticket) => printKitchenTicket(ticket, options)));
  if (!printed.every(Boolean)) return FAILED;
  showToastSuccess({ title: 'KOT sent to kitchen' });
  return { success: true, isOnPaper: true };
}

export interface DineInBillRequest {
  orderId: string;
  /** The till's id of the order: a bill that was printed before the server had the order is recognised by it. */
  orderKey?: string;
  tableName: string;
  totalAmount: number;
  lines: readonly PosOrderItem[];
  customerName?: string;
  customerPhone?: string;
  /**
   * "generate": the table asked for its bill. "again": staff ask for a paper, printed before or not. "payment": it is being
   * paid, which prints only by the settings.
   */
  when?: 'payment' | 'generate' | 'again';
}

const REPEAT_GUARD_MS = 60_000;

const PRINTING = Number.POSITIVE_INFINITY;
/** When the bill of an order with this amount last came out, or `PRINTING`. */
const printedAt = new Map<string, number>();

/** Prints a table's bill, by itself the same one once a minute at most. Never fails; `skipped` when it was not to be printed. */
export async function printDineInBillAsync(
  request: DineInBillRequest,
): Promise<{ success: boolean; skipped?: boolean }> {
  const { when = 'payment' } = request;
  const { autoPrintBill, printOnPayment } = usePosSettingsStore.getState();
  if (when === 'payment' && !(autoPrintBill && printOnPayment)) return SKIPPED;

  const orderId = request.orderId.trim();
  // The amount belongs to the key: after another dish it is a new bill, and the guests must not pay by the old one.
  const key = `${request.orderKey ?? orderId}:${request.totalAmount}`;
  for (const [bill, at] of printedAt) {
    if (at !== PRINTING && msSince(at) >= REPEAT_GUARD_MS) printedAt.delete(bill);
  }
  const lastAt = printedAt.get(key);
  // Two taps at once print one bill.
  if (lastAt !== undefined && (when !== 'again' || lastAt === PRINTING)) return SKIPPED;

  const address = resolveBillingAddress();
  const items = withQuantity(linesToPrintItems(request.lines));
  if (!isNativeAvailable() || !address || items.length === 0) return FAILED;

  if (orderId) printedAt.set(key, PRINTING);
  const success = await printTableBill(request, address, items).catch(() => false);
  if (!success) printedAt.delete(key);
  else if (orderId) printedAt.set(key, Date.now());
  return { success };
}

async function printTableBill(
  request: DineInBillRequest,
  address: string,
  items: PrintItem[],
): Promise<boolean> {
  // First, for without the permission a Bluetooth printer can't be reached.
  if (needsPermission(address) && !(await ensurePermission())) return false;
  if (!(await printerConnection.ensureConnected(address))) {
    tellNotPrinted('Bill');
    return false;
  }
  const { orderId, tableName, totalAmount, customerName, customerPhone } = request;
  const { user } = useAuthStore.getState();
  const bill = await buildBillPrintParams({
    user,
    // A table's order carries no tax in the books, so its bill is no tax invoice.
    billing: computeOrderBilling(totalAmount, billingSettingsFromUser(user), false),
    address,
    orderNumber: lastCharacters(orderId.trim()) || 'ORDER',
    orderType: 'dine-in',
    items,
    tableName,
    orderMongoId: orderId,
    customerName,
    customerPhone,
  });
  const outcome = await printBill(bill, true);
  if (outcome === 'failed') tellNotPrinted('Bill');
  return outcome === 'printed';
}
