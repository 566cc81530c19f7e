import { useCartStore } from '@/domain/cart/cartStore';
import { deleteHoldOnServer } from '@/domain/holds/serverCopy';
import { showToastDone } from '@/domain/notifications/toastStore';
import { orderAPI } from '@/domain/orders/api';
import { readOrder } from '@/domain/orders/replies';
import type { PosOrder } from '@/domain/orders/types';
import { promptCreateAnotherPreOrder } from '@/domain/preorders/drafts';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { dialogs } from '@/platform/dialogs';
import { isTillStored } from '@/platform/till';
import { userConfirms } from '@/platform/userConfirms';
import { useAuthStore } from '@/server/session/authStore';
import type { AuthUser } from '@/server/session/user';
import { entityId } from '@/utils/ids';
import { formatRupees } from '@/utils/money';
import { fetchOrderBillNumber, refreshNextBillNumber, resolveOrderBillNumber } from './billNumbers';
import {
  isSaleConfirmed,
  noteSaleTicket,
  notifyWhenOfflineOrderSynced,
  useOfflineStore,
} from './offlineStore';
import { printSale, type SaleNumbers } from './salePapers';
import { sendSaleReceipt } from './saleReceipt';
import { isOwnSale } from './saleRequests';
import type { SalePaper, UnfinishedSale } from './types';

/* What follows when a sale is made: its papers are printed, then staff are told how it went. */

/** Always shows, even if the sale before had the very same message. */
const tell = (title: string, subtitle?: string) =>
  showToastDone({ title, subtitle, category: 'billing_events' });

const amountOf = ({ billing }: UnfinishedSale) => formatRupees(billing.grandTotal);

const changeUnfinished = (change: (sales: readonly UnfinishedSale[]) => readonly UnfinishedSale[]) =>
  useOfflineStore.setState(({ unfinished }) => ({ unfinished: change(unfinished) }));

const forget = (id: string) => changeUnfinished((sales) => sales.filter((sale) => sale.id !== id));

/** Prints what was chosen. The kitchen's ticket doesn't wait for the bill's number. */
async function print(sale: UnfinishedSale, order: PosOrder | null, user: AuthUser | null) {
  const invoiceNumber = invoiceNumberOf(sale, order);
  const printed = await printSale(sale, { order, invoiceNumber }, user, (paper) => {
    changeUnfinished((sales) =>
      sales.map((one) => (one.id === sale.id ? { ...one, printed: [...one.printed, paper] } : one)),
    );
    if (paper === 'KOT') noteSaleTicket(sale.id, { isPrinted: true });
  });
  if (sale.choices.printKot && !printed.includes('KOT')) noteSaleTicket(sale.id, { isPrinted: false });
  const numbers: SaleNumbers = { order, invoiceNumber: await invoiceNumber };
  return { printed, numbers };
}

async function invoiceNumberOf({ choices }: UnfinishedSale, order: PosOrder | null): Promise<string | null> {
  const known = resolveOrderBillNumber(order);
  const orderId = entityId(order);
  return !known && orderId && choices.printBill ? fetchOrderBillNumber(orderId) : known;
}

/** Alerts staff when the device can't store a sale, or its payment. True when it did. */
export async function warnUnlessStored(rupees: number, isStored = isTillStored): Promise<boolean> {
  if (await isStored()) return false;
  const t = currentTexts();
  const amount = formatRupees(rupees);
  void dialogs.alert(t.saleNotStoredTitle, formatMsg(t.saleNotStoredBody, { amount }));
  return true;
}

/** `booked` is null while the server doesn't have the sale, or can't tell. */
export async function finishSale(
  sale: UnfinishedSale,
  booked: { order: PosOrder | null } | null,
  user: AuthUser | null,
): Promise<void> {
  if (!booked) await warnUnlessStored(sale.billing.grandTotal);
  const { printed, numbers } = await print(sale, booked?.order ?? null, user);
  if (isOwnSale(sale)) {
    if (booked) tellBooked(sale, numbers, printed);
    const isMade = booked || (await tellWaiting(sale, printed));
    if (isMade) sendSaleReceipt(sale, numbers, user);
    if (booked) void offerNextPreOrder(sale);
  }
  forget(sale.id);
}

function tellBooked(
  { choices }: UnfinishedSale,
  { invoiceNumber }: SaleNumbers,
  printed: readonly SalePaper[],
): void {
  const isPaidLater = choices.paymentMethod === 'pay_later';
  if (isPaidLater) tell('Bill created', 'Payment pending · collect later');
  else if (invoiceNumber && printed.includes('Bill')) tell(`Invoice ${invoiceNumber}`, 'Printed on bill');
  else tell(titleOf(printed), invoiceNumber ? `Invoice ${invoiceNumber}` : undefined);
  if (invoiceNumber) void refreshNextBillNumber();
}

async function offerNextPreOrder({ orderType, choices }: UnfinishedSale): Promise<void> {
  // The next guest may be served by now.
  if (orderType !== 'pre-order' || useCartStore.getState().items.length > 0) return;
  await promptCreateAnotherPreOrder(choices.paymentMethod === 'pay_later');
}

function titleOf(printed: readonly SalePaper[]): string {
  if (printed.length === 2) return 'Bill & KOT generated';
  if (printed.includes('KOT')) return 'KOT sent to kitchen';
  return printed.includes('Bill') ? 'Bill generated' : 'Order placed';
}

/**
 * Tells staff that the sale waits for the server. While its papers were printed, it may have been sent already, or staff may
 * have given it up. False when it won't reach the server by itself.
 */
async function tellWaiting({ id }: UnfinishedSale, printed: readonly SalePaper[]): Promise<boolean> {
  const isStored = await isTillStored();
  const entry = useOfflineStore.getState().offlineOrders.find((one) => one.id === id);
  if (entry?.status === 'pending' && isStored) {
    const title = printed.includes('Bill') ? 'Bill printed · syncing' : 'Order queued · syncing';
    tell(title, 'Will reach the server automatically in the background');
  }
  if (!entry && !isSaleConfirmed(id)) return false;
  notifyWhenOfflineOrderSynced(id, () => tell('Order confirmed by server', 'Final invoice number assigned'));
  return entry?.status !== 'failed';
}

// ------------------------------------------------------------------------------------------------------- after a start

let isAsking = false;

/**
 * Asks about sales that were left over because the app ended while they printed, or before. Nobody knows which papers came
 * out, so staff of the restaurant that made them are asked about each sale once.
 */
export async function askAboutLeftSales(): Promise<void> {
  if (isAsking) return;
  isAsking = true;
  try {
    await isTillStored();
    for (;;) {
      const { unfinished, left } = useOfflineStore.getState();
      const sale = unfinished.find((one) => left.has(one.id) && isOwnSale(one));
      if (!sale || !(await askAbout(sale))) return;
      forget(sale.id);
    }
  } finally {
    isAsking = false;
  }
}

/** False when the session ended before an answer. */
async function askAbout(sale: UnfinishedSale): Promise<boolean> {
  if (sale.holdId) deleteHoldOnServer(sale.holdId);
  const { printBill, printKot } = sale.choices;
  const isMissing = (paper: SalePaper) => !sale.printed.includes(paper);
  if (!(printBill && isMissing('Bill')) && !(printKot && isMissing('KOT'))) return true;
  const t = currentTexts();
  const message = formatMsg(t.saleLeftBody, { amount: amountOf(sale) });
  const answers = { cancel: t.saleLeftSkip, confirm: t.saleLeftPrint };
  const isWanted = await userConfirms(t.saleLeftTitle, message, answers);
  // When the session ends, the question closes as if it was cancelled. That is no answer: it is asked again later.
  if (!useAuthStore.getState().isAuthenticated || !isOwnSale(sale)) return false;
  if (isWanted) {
    await print(sale, await findOrder(sale), useAuthStore.getState().user);
  }
  return true;
}

/** Null while the server doesn't have the sale, or can't be asked. */
async function findOrder({ id }: UnfinishedSale): Promise<PosOrder | null> {
  if (useOfflineStore.getState().offlineOrders.some((entry) => entry.id === id)) return null;
  const reply = await orderAPI.resolveOrderByClientId(id).catch(() => null);
  return reply && readOrder(reply.data);
}
