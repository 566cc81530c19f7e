import { fetchOrderBillNumber } from '@/domain/checkout/billNumbers';
import { showToastDone, showToastFailure, showToastSuccess } from '@/domain/notifications/toastStore';
import { mergedDineInTotal } from '@/domain/orders/rules/cartLines';
import { STAND_IN_NAMES } from '@/domain/orders/rules/printableNames';
import { lastCharacters } from '@/domain/orders/rules/ticketNames';
import { extractCreateOrderError } from '@/domain/orders/stockErrors';
import type { PaymentMethod } from '@/domain/orders/types';
import { isNativeAvailable } from '@/domain/printers/bridge';
import { resolveBillingAddress } from '@/domain/printers/choice';
import { printDineInBillAsync } from '@/domain/printing/dineInPrinting';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { resolveBillOrderId } from '@/domain/tables/billingPreparation';
import { type ClosingOutcome, type Collection, collectOrder } from '@/domain/tables/dineIn/dineInActions';
import { scheduleDineInBackgroundSync } from '@/domain/tables/dineIn/dineInBackgroundSync';
import { normalizeTableOrderRow, useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import type { TableOrderRow } from '@/domain/tables/dineIn/dineInTypes';
import { addedByGuests } from '@/domain/tables/guestAdditions';
import { withPatience } from '@/domain/tables/patience';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { dialogs } from '@/platform/dialogs';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { userConfirms } from '@/platform/userConfirms';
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

/** The one name and phone for bill, card and receipt: what was typed, else what is stored. */
export function guestOf(row: TableOrderRow, typed: Guest): Guest {
  const name = typed.name.trim() || row.customerName.trim();
  return {
    name: STAND_IN_NAMES.includes(name.toLowerCase()) ? '' : name,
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
  // Without lines the bill itself says that it could not be loaded.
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
  { tableId, tableName }: BilledTable,
  guest: Guest,
  when: 'generate' | 'again' = 'generate',
): Promise<void> {
  const { orderId, sentItems } = rowOf(tableId);
  if (!orderId || sentItems.length === 0) return;
  const result = await printBill({ tableId, tableName }, rowOf(tableId), guest, when);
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
  /** As the server numbers the bill. While it can't be asked, as the printed one does. */
  invoiceNumber: string;
  amount: number;
  paymentMethod: PaymentMethod;
  guest: Guest;
}

export interface Collecting extends BilledTable {
  /** What the button said that was tapped, and so what the guest has given. */
  amount: number;
  paymentMethod: PaymentMethod;
  printsBill: boolean;
  guest: Guest;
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
  const { tableId, tableName, amount, paymentMethod, guest, printsBill, receipt } = request;
  if (!(await isReceiptReady(receipt)) || !(await mayGoWithoutBill(printsBill))) return;
  if (!(await mayRefuseAdditions(tableId))) return;
  // Last, for other devices work at the table while a question is open here.
  if (!(await isBillReady(request))) return;

  const collecting: Promise<Collection | null> = collectOrder(tableId, paymentMethod, async (order) => {
    onCollected();
    const subtitle = `${formatRupees(amount)} · ${tableName || 'Table'}`;
    showToastDone({ title: 'Collection complete', subtitle });
    const printing = printsBill && printPaidBill(request, order);
    if (!receipt) return;
    const answer = await briefly(collecting);
    // It comes about all the same when staff try again.
    if (answer?.outcome === 'failed' && !(await isTaken)) return;
    const orderId = order.orderId ?? '';
    // The server numbers a bill when it is paid.
    const isNumbered = answer && answer.outcome !== 'queued';
    const invoiceNumber = isNumbered && (await briefly(fetchOrderBillNumber(orderId)));
    // WhatsApp puts the app behind it, where a bill may stop in the middle.
    await printing;
    const number = invoiceNumber || lastCharacters(orderId);
    receipt.send({ orderId, invoiceNumber: number, amount, paymentMethod, guest });
  });
  const isTaken = collecting.then((result) => !!result?.isCollected && tellOutcome(result));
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

/** Null when it takes too long for guests who wait. */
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

/** Paying refuses what guests have added and nobody has accepted. More can come while staff are asked. */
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

/** False when the server refused the payment and staff left it at that. */
async function tellOutcome(first: ClosingOutcome): Promise<boolean> {
  const t = currentTexts();
  for (let result = first; result.outcome !== 'saved'; ) {
    if (result.outcome === 'queued') {
      // It takes the place of the toast that told the collection a moment ago.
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
