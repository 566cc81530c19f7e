import { showToastFailure, showToastSuccess } from '@/domain/notifications/toastStore';
import { mergedDineInTotal } from '@/domain/orders/rules/cartLines';
import { extractCreateOrderError } from '@/domain/orders/stockErrors';
import type { PaymentMethod } from '@/domain/orders/types';
import { isNativeAvailable } from '@/domain/printers/bridge';
import { resolveBillingAddress } from '@/domain/printers/choice';
import { printDineInBillAsync } from '@/domain/printing/dineInPrinting';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { resolveBillOrderId } from '@/domain/tables/billingPreparation';
import { type ClosingOutcome, collectOrder } from '@/domain/tables/dineInActions';
import { scheduleDineInBackgroundSync } from '@/domain/tables/dineInBackgroundSync';
import { normalizeTableOrderRow, useDineInStore } from '@/domain/tables/dineInStore';
import type { TableOrderRow } from '@/domain/tables/dineInTypes';
import { currentTexts } from '@/i18n/currentTexts';
import { dialogs } from '@/platform/dialogs';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { formatRupees } from '@/utils/money';

/* The bill of a table and its payment. All of it is about the table of the tap, whichever is the active one by then. */

export interface BilledTable {
  tableId: string;
  /** '' without one. */
  tableName: string;
  businessDate?: string | null;
}

export interface Guest {
  name: string;
  phone: string;
}

const NOBODY = /^(dine[- ]in|counter|takeaway|parcel|walk[- ]in)$/i;

/** The one name and phone for bill, card and receipt: what was typed, else what is stored. */
export function guestOf(row: TableOrderRow, typed: Guest): Guest {
  const name = typed.name.trim() || row.customerName.trim();
  return {
    name: NOBODY.test(name) ? '' : name,
    phone: typed.phone.trim() || row.customerPhone.trim(),
  };
}

const rowOf = (tableId: string) => normalizeTableOrderRow(useDineInStore.getState().tableOrders[tableId]);

function tellQueued(): void {
  const t = currentTexts();
  showToastSuccess({ title: t.dineQueuedTitle, subtitle: t.dineQueuedSubtitle, priority: 'high' });
  scheduleDineInBackgroundSync(200);
}

/**
 * "ready": the bill holds everything that the server knows, and may be printed. "none": the table has no open order.
 * "unsent": lines have to be sent first, so the order belongs into view.
 */
export type BillState = 'ready' | 'queued' | 'failed' | 'none' | 'unsent';

/**
 * Locks the table's lines and sees to it that its bill is complete; takes 4 s at most. Call it whenever the bill comes into
 * view, and again when the user retries.
 */
export async function generateTableBill(table: BilledTable): Promise<BillState> {
  const { tableId, tableName } = table;
  const { markBillGenerated } = useDineInStore.getState();
  const { items, sentItems } = rowOf(tableId);
  if (items.length > 0) return 'unsent';
  if (sentItems.length > 0) markBillGenerated(tableId);
  const result = await resolveBillOrderId({ ...table, tableName: tableName || 'Table' });
  if (result.outcome === 'saved') {
    if (result.value) markBillGenerated(tableId);
    return result.value ? 'ready' : 'none';
  }
  if (result.outcome === 'queued') {
    tellQueued();
    return 'queued';
  }
  // Without lines the bill itself says that it could not be loaded.
  if (rowOf(tableId).sentItems.length > 0) await dialogs.alert('Sync', extractCreateOrderError(result.error));
  return 'failed';
}

/** Prints the bill that is in view. */
export async function printTableBill({ tableId, tableName }: BilledTable, guest: Guest): Promise<void> {
  const { orderId, sentItems } = rowOf(tableId);
  if (!orderId || orderId.startsWith('local:') || sentItems.length === 0) return;
  const result = await printBill({ tableId, tableName }, rowOf(tableId), guest, 'generate');
  const { autoPrintBill, printerWarnings } = usePosSettingsStore.getState();
  if (result.success || result.skipped || !autoPrintBill || !printerWarnings) return;
  await dialogs.alert(
    'Print bill',
    'Bill could not print. Check the billing printer in Settings → Printing and billing.',
  );
}

const totalOf = ({ sentItems }: TableOrderRow) => mergedDineInTotal(sentItems, []);

const printBill = (
  { tableName }: BilledTable,
  order: TableOrderRow,
  { name, phone }: Guest,
  when: 'generate' | 'payment',
) =>
  printDineInBillAsync({
    orderId: order.orderId ?? '',
    tableName: tableName || 'Table',
    totalAmount: totalOf(order),
    lines: order.sentItems,
    customerName: name || undefined,
    customerPhone: phone || undefined,
    when,
  });

export interface CollectedOrder {
  orderId: string;
  amount: number;
  paymentMethod: PaymentMethod;
  guest: Guest;
}

export interface Collecting extends BilledTable {
  paymentMethod: PaymentMethod;
  printsBill: boolean;
  guest: Guest;
  /** The bill is still being completed. */
  isLoading: boolean;
  /** Null: no receipt is sent. */
  receipt: {
    isPhoneValid: boolean;
    editPhone(): void;
    send(order: CollectedOrder): void;
  } | null;
}

/**
 * Collects the bill of a table. `onCollected` runs as soon as the payment is safe on the device: the sheet closes. Resolves
 * when the server has answered.
 */
export async function collectTablePayment(request: Collecting, onCollected: () => void): Promise<void> {
  void triggerHaptic('medium');
  const { tableId, tableName, paymentMethod, guest, printsBill, receipt } = request;
  if (!(await isBillReady(request)) || !(await mayGoWithoutBill(printsBill))) return;

  const result = await collectOrder(tableId, paymentMethod, (order) => {
    onCollected();
    const amount = totalOf(order);
    const subtitle = `${formatRupees(amount)} · ${tableName || 'Table'}`;
    showToastSuccess({ title: 'Collection complete', subtitle, priority: 'high' });
    if (printsBill) void printPaidBill(request, order);
    receipt?.send({ orderId: order.orderId ?? '', amount, paymentMethod, guest });
  });
  if (result?.isCollected) await tellOutcome(result);
  else if (result?.outcome === 'queued') tellQueued();
  else if (result?.outcome === 'failed') await dialogs.alert('Sync', extractCreateOrderError(result.error));
  else if (result?.value) await dialogs.alert('Bill', currentTexts().dineBillConfirmedNow);
  else if (result) {
    await dialogs.alert(
      'Bill',
      'No open order found for this table — it may already be settled. Close and pick the table again, or accept a pending QR order first.',
    );
  }
}

async function isBillReady({ tableId, isLoading, receipt }: Collecting): Promise<boolean> {
  const row = rowOf(tableId);
  if (row.items.length > 0) {
    await dialogs.alert('Bill not ready', currentTexts().dineSendFirst);
    return false;
  }
  if (row.sentItems.length === 0 || totalOf(row) <= 0) {
    await dialogs.alert(
      'Bill not ready',
      isLoading
        ? 'Still loading items for this table. Wait a moment, then try Collect again.'
        : 'No bill items loaded for this table. Tap Retry on the bill, or reopen Generate bill.',
    );
    return false;
  }
  if (!receipt || receipt.isPhoneValid) return true;
  const answer = await dialogs.choose(
    'WhatsApp receipt',
    'Enter a valid 10-digit customer mobile number to send the WhatsApp receipt, or turn off Send via WhatsApp.',
    [{ text: 'Edit phone' }, { text: 'Cancel', style: 'cancel' }],
  );
  if (answer === 0) receipt.editPhone();
  return false;
}

async function mayGoWithoutBill(printsBill: boolean): Promise<boolean> {
  const { printerWarnings, autoPrintBill, printOnPayment } = usePosSettingsStore.getState();
  const isExpected = printsBill && printerWarnings && autoPrintBill && printOnPayment;
  if (!isExpected || (isNativeAvailable() && resolveBillingAddress())) return true;
  const answer = await dialogs.choose(
    'Printer not connected',
    'Bill will not print — no billing printer is connected. Connect one in Settings → Printing and billing.',
    [{ text: 'Cancel', style: 'cancel' }, { text: 'Collect anyway' }],
  );
  return answer === 1;
}

async function printPaidBill(request: Collecting, order: TableOrderRow): Promise<void> {
  const { success, skipped } = await printBill(request, order, request.guest, 'payment');
  const { printerWarnings, autoPrintBill, printOnPayment } = usePosSettingsStore.getState();
  const isExpected = isNativeAvailable() && printerWarnings && autoPrintBill && printOnPayment;
  if (success || skipped || !isExpected) return;
  await dialogs.alert(
    'Printer not connected',
    'Bill may not have printed. Check the billing printer connection in Settings → Printing and billing.',
  );
}

async function tellOutcome(first: ClosingOutcome): Promise<void> {
  const t = currentTexts();
  for (let result = first; result.outcome !== 'saved'; ) {
    if (result.outcome === 'queued') {
      // It takes the place of the toast that told the collection a moment ago.
      showToastSuccess({ title: 'Collection complete', subtitle: t.writeQueued, priority: 'high' });
      return;
    }
    const buttons = [{ text: t.cancel, style: 'cancel' }, { text: t.dineTryAgain }] as const;
    const answer = await dialogs.choose('Payment', extractCreateOrderError(result.error), buttons);
    if (answer !== 1) {
      showToastFailure({ title: t.dinePaymentOpenTitle, subtitle: t.dinePaymentOpenBody });
      return;
    }
    result = await result.tryAgain();
  }
}
