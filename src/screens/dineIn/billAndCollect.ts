import { fetchOrderBillNumber } from '@/domain/checkout/billNumbers';
import { warnUnlessStored } from '@/domain/checkout/saleEnd';
import { showToastDone, showToastFailure, showToastSuccess } from '@/domain/notifications/toastStore';
import { mergedDineInTotal } from '@/domain/orders/rules/cartLines';
import type { PaymentMethod } from '@/domain/orders/rules/payment';
import { givenName } from '@/domain/orders/rules/printableNames';
import { lastCharacters } from '@/domain/orders/rules/ticketNames';
import { extractCreateOrderError } from '@/domain/orders/stockErrors';
import { isNativeAvailable } from '@/domain/printers/bridge';
import { resolveBillingAddress } from '@/domain/printers/choice';
import { printDineInBillAsync } from '@/domain/printing/dineInPrinting';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { resolveBillOrderId } from '@/domain/tables/billingPreparation';
import { type ClosingOutcome, type Collection, collectOrder } from '@/domain/tables/dineIn/dineInActions';
import { scheduleDineInBackgroundSync } from '@/domain/tables/dineIn/dineInBackgroundSync';
import { areTablesStored } from '@/domain/tables/dineIn/dineInStorage';
import { normalizeTableOrderRow, useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import type { TableOrderRow } from '@/domain/tables/dineIn/dineInTypes';
import { addedByGuests } from '@/domain/tables/guestAdditions';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { dialogs } from '@/platform/dialogs';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { userConfirms } from '@/platform/userConfirms';
import { withPatience } from '@/server/offline/patience';
import { formatRupees } from '@/utils/money';

/* A table's bill and its payment. If another table becomes active meanwhile, all here is still about the first one. */

interface BilledTable {
  tableId: string;
  /** '' without one. */
  tableName: string;
  businessDate?: string | null;
}

export interface Guest {
  name: string;
  phone: string;
}

/** Name and phone of the guest for bill, card and receipt: as typed, or else as stored. */
export function guestOf(row: TableOrderRow, typed: Guest): Guest {
  return {
    name: givenName(typed.name.trim() || row.customerName),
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
 * "ready": the bill holds everything that the server knows, and may be printed. "queued": the server can't be asked, and what
 * this device knows counts. "none": the table has no open order. "unsent": lines have to be sent first, so the order belongs
 * into view.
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
  // If there are no lines, the sheet shows in place of the bill that it could not be loaded.
  const hasLines = rowOf(tableId).sentItems.length > 0;
  if (result.outcome === 'queued') {
    if (hasLines) tellQueued();
    return 'queued';
  }
  if (hasLines) await dialogs.alert('Sync', extractCreateOrderError(result.error));
  return 'failed';
}

/** Prints the bill that is in view. "again": staff ask for a paper, printed before or not. */
export async function printTableBill(
  table: BilledTable,
  guest: Guest,
  when: 'generate' | 'again' = 'generate',
): Promise<void> {
  const order = rowOf(table.tableId);
  if (!order.orderId || order.sentItems.length === 0) return;
  const result = await printBill(table, order, guest, when);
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
  when: 'generate' | 'again' | 'payment',
) =>
  printDineInBillAsync({
    orderId: order.orderId ?? '',
    orderKey: order.ticketNames?.orderKey,
    tableName: tableName || 'Table',
    totalAmount: totalOf(order),
    lines: order.sentItems,
    customerName: name || undefined,
    customerPhone: phone || undefined,
    when,
  });

export interface CollectedOrder {
  orderId: string;
  /** The bill's number from the server, or the one on the printed bill if the server can't be asked. */
  invoiceNumber: string;
  amount: number;
  paymentMethod: PaymentMethod;
  guest: Guest;
}

export interface Collecting extends BilledTable {
  /** The amount on the button that was tapped, which is what the guest has paid. */
  amount: number;
  paymentMethod: PaymentMethod;
  printsBill: boolean;
  guest: Guest;
  /** Null if no receipt is wanted. */
  receipt: {
    isPhoneValid: boolean;
    editPhone(): void;
    send(order: CollectedOrder): void;
  } | null;
}

/**
 * Collects the payment for a table. `onCollected` is called as soon as the payment is stored on the device, so that
 * the sheet can close. The promise resolves when the server has answered.
 */
export async function collectTablePayment(request: Collecting, onCollected: () => void): Promise<void> {
  void triggerHaptic('medium');
  const { tableId, tableName, amount, paymentMethod, guest, printsBill, receipt } = request;
  if (!(await isReceiptReady(receipt)) || !(await mayGoWithoutBill(printsBill))) return;
  if (!(await mayRefuseAdditions(tableId))) return;
  // Checked last: while the questions above were open, other devices may have changed the order.
  if (!(await isBillReady(request))) return;

  const collecting: Promise<Collection | null> = collectOrder(tableId, paymentMethod, async (order) => {
    onCollected();
    const subtitle = `${formatRupees(amount)} · ${tableName || 'Table'}`;
    showToastDone({ title: 'Collection complete', subtitle });
    const printing = printsBill && printPaidBill(request, order);
    if (!receipt) return;
    const answer = await briefly(collecting);
    // The server has refused the payment. If staff try again and it is taken, the receipt is sent after all.
    if (answer?.outcome === 'failed' && !(await isTaken)) return;
    const orderId = order.orderId ?? '';
    // The server gives the bill its number when it is paid.
    const isNumbered = answer && answer.outcome !== 'queued';
    const invoiceNumber = isNumbered && (await briefly(fetchOrderBillNumber(orderId)));
    // Opening WhatsApp sends this app to the background, where printing could stop in the middle of the bill.
    await printing;
    const number = invoiceNumber || lastCharacters(orderId);
    receipt.send({ orderId, invoiceNumber: number, amount, paymentMethod, guest });
  });
  const isTaken = collecting.then((result) => !!result?.isCollected && tellOutcome(result, amount));
  const result = await collecting;
  if (result?.isCollected) await isTaken;
  else if (result?.outcome === 'failed') await dialogs.alert('Sync', extractCreateOrderError(result.error));
  else if (result?.value) await dialogs.alert('Bill', currentTexts().dineBillConfirmedNow);
  else if (result) await tellNoOrder();
}

const tellNoOrder = () =>
  dialogs.alert(
    'Bill',
    'No open order found for this table — it may already be settled. Close and pick the table again, or accept a pending QR order first.',
  );

/** The result, or null if it takes longer than a guest would wait. */
const briefly = <Result>(work: Promise<Result>): Promise<Result | null> =>
  withPatience(work).catch(() => null);

async function isBillReady({ tableId, amount }: Collecting): Promise<boolean> {
  const row = rowOf(tableId);
  const t = currentTexts();
  if (row.items.length > 0) await dialogs.alert('Bill not ready', t.dineSendFirst);
  else if (row.sentItems.length === 0) await tellNoOrder();
  else if (totalOf(row) !== amount) await dialogs.alert('Bill', t.dineBillChanged);
  else return true;
  return false;
}

/**
 * Collecting the payment refuses dishes that guests have added and nobody has accepted, so ask staff first. Ask again
 * if more dishes come while the question is open.
 */
async function mayRefuseAdditions(tableId: string): Promise<boolean> {
  const t = currentTexts();
  const answers = { cancel: t.cancel, confirm: t.dineWaitingCollectWithout };
  let known = '';
  for (let dishes = addedByGuests(rowOf(tableId)); dishes !== known; dishes = addedByGuests(rowOf(tableId))) {
    if (dishes === '') return true;
    const question = formatMsg(t.dineWaitingCollectBody, { dishes });
    if (!(await userConfirms(t.dineWaitingTitle, question, answers))) return false;
    known = dishes;
  }
  return true;
}

async function isReceiptReady(receipt: Collecting['receipt']): Promise<boolean> {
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
  return userConfirms(
    'Printer not connected',
    'Bill will not print — no billing printer is connected. Connect one in Settings → Printing and billing.',
    { cancel: 'Cancel', confirm: 'Collect anyway' },
  );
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

/** False if the server refused the payment and staff didn't try again. */
async function tellOutcome(first: ClosingOutcome, amount: number): Promise<boolean> {
  const t = currentTexts();
  for (let result = first; result.outcome !== 'saved'; ) {
    if (result.outcome === 'queued') {
      if (await warnUnlessStored(amount, areTablesStored)) return true;
      // Replaces the toast of a moment ago.
      const subtitle = `${t.preordersPaymentQueued} · ${t.preordersPaymentQueuedSub}`;
      showToastDone({ title: 'Collection complete', subtitle });
      return true;
    }
    const answers = { cancel: t.cancel, confirm: t.dineTryAgain };
    if (!(await userConfirms('Payment', extractCreateOrderError(result.error), answers))) {
      showToastFailure({ title: t.dinePaymentOpenTitle, subtitle: t.dinePaymentOpenBody });
      return false;
    }
    result = await result.tryAgain();
  }
  return true;
}
