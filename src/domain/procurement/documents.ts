/*
 * Turns a purchase order or a bill into the HTML of a paper. `inventoryPdfLabelsFromT` makes the
 * labels from the translations, and each builder takes them together with the record and the user.
 * A builder formats quantities, amounts and dates as text, arranges them in cards, columns and
 * rows, and hands them to `documentHtml`, which escapes them. The texts of a row must stand in the
 * same order as the columns, because only their place ties them together.
 */
import { exactNumber } from '@/domain/inventory/quantities';
import type { TranslationTable } from '@/i18n';
import type { AuthUser } from '@/server/session/user';
import {
  formatInr,
  formatUnitPrice,
  poItemIngredientName,
  poItemRemaining,
  poReceivedAmount,
  poTotalAmount,
  purchaseEntryGrandTotal,
} from './amounts';
import { formatPoDate, formatPoTime, formatTypedDate } from './dates';
import { documentHtml } from './documentPage';
import { orderWords, purchaseOrderShortId } from './orderLabels';
import type { PurchaseOrder, PurchaseOrderItem, SavedPurchaseEntry } from './types';
import { restaurantDisplayName, vendorDisplayName } from './vendorNames';

/* The papers that vendors and accountants get. */

export const inventoryPdfLabelsFromT = (t: TranslationTable) => ({
  purchaseOrder: t.poDownloadPdf,
  receivedItems: t.poDownloadReceivedPdf,
  purchaseBill: t.peDownloadBillPdf,
  vendor: t.poVendorLabel,
  supplier: t.poVendorLabel,
  poRef: 'PO',
  invoice: 'Invoice',
  date: 'Date',
  status: 'Status',
  item: 'Item',
  ordered: t.poOrdered,
  received: t.poReceived,
  pending: t.poPending,
  qty: t.peQtyLabel,
  unit: 'Unit',
  pricePerUnit: t.pePriceLabel,
  amount: 'Amount',
  gst: t.peGstLabel,
  taxable: t.peTaxable,
  cgst: t.peCgst,
  sgst: t.peSgst,
  igst: t.peIgst,
  grandTotal: t.peGrandTotal,
  paid: t.pePaidAmount,
  balance: t.peBalanceDue,
  paymentStatus: t.pePaymentStatus,
  noInvoice: t.peNoInvoice,
  total: 'Total',
});

/**
 * Derived from the function, so a label that is added or renamed there changes this type with it.
 */
export type InventoryPdfLabels = ReturnType<typeof inventoryPdfLabelsFromT>;

const money = (amount: number) => `₹${formatInr(amount)}`;
/**
 * For amounts in a row: 0 prints as a dash, so a line without a price doesn't look as if it were
 * free. Totals use `money` instead.
 */
const moneyOrNone = (amount: number) => (amount > 0 ? money(amount) : '—');
const priceOrNone = (price: number) => (price > 0 ? formatUnitPrice(price) : '—');
/**
 * Makes a column whose heading and cells are aligned right.
 */
const number = (caption: string) => ({ caption, isNumber: true });

/**
 * Takes the wording for papers where there is one and the label from the list otherwise:
 * `partially_received` gives "Partially received" rather than "Partial", and `sent` gives "Sent".
 */
function statusWords(status: string): string {
  const { paper, list } = orderWords(status);
  return paper ?? list[0];
}

/**
 * What both papers of an order have in common. `vendorName` isn't part of the page: the builders
 * take it out for the vendor's card and spread the rest.
 */
const headOf = ({ _id, vendor }: PurchaseOrder, user: AuthUser | null, caption: string, poRef: string) => ({
  title: `${caption} #${purchaseOrderShortId(_id)}`,
  restaurantName: restaurantDisplayName(user),
  caption,
  reference: `${poRef} #${purchaseOrderShortId(_id)}`,
  vendorName: vendorDisplayName(vendor),
});

/**
 * Lists all lines of the order with their ordered quantities, whatever has been received. A line
 * of 12 at a price of 40 has the amount 480, and one without a price shows dashes for both price
 * and amount.
 */
export function buildPurchaseOrderPdfHtml(
  order: PurchaseOrder,
  user: AuthUser | null,
  labels: InventoryPdfLabels,
): string {
  // `vendor` may be null. Its phone, tax number and address are then undefined, and the card
  // leaves such lines out.
  const { vendor, status, items, createdAt } = order;
  const { vendorName, ...head } = headOf(order, user, labels.purchaseOrder, labels.poRef);
  // Made once because it is printed twice, in the status card and at the foot of the table.
  const total = money(poTotalAmount(order));
  return documentHtml({
    ...head,
    date: `${labels.date}: ${formatPoDate(createdAt)}`,
    cards: [
      {
        caption: labels.vendor,
        main: vendorName,
        lines: [vendor?.phone, vendor?.gstin && `GSTIN: ${vendor.gstin}`, vendor?.address],
      },
      { caption: labels.status, main: statusWords(status), lines: [`${labels.total}: ${total}`] },
    ],
    table: {
      columns: [
        { caption: labels.item },
        number(labels.ordered),
        { caption: labels.unit },
        number(labels.pricePerUnit),
        number(labels.amount),
      ],
      rows: items.map((item) => [
        poItemIngredientName(item),
        exactNumber(item.orderedQuantity),
        item.ingredient.unit,
        priceOrNone(item.purchasePricePerUnit),
        moneyOrNone(item.orderedQuantity * item.purchasePricePerUnit),
      ]),
      total: [labels.grandTotal, total],
    },
  });
}

/**
 * Shared by `hasReceivedItems` and the paper of received goods: when the first is true, the paper
 * has at least one row.
 */
const isReceived = ({ receivedQuantity }: PurchaseOrderItem) => receivedQuantity > 0;

export const hasReceivedItems = ({ items }: PurchaseOrder): boolean => items.some(isReceived);

/**
 * Differs from the order's own paper in that it has only lines of which something has come, and
 * that amounts are reckoned from the received quantity. With 5 of 12 received at a price of 40,
 * the amount is 200.
 */
export function buildReceivedItemsPdfHtml(
  order: PurchaseOrder,
  user: AuthUser | null,
  labels: InventoryPdfLabels,
): string {
  const { vendor, status, createdAt, updatedAt } = order;
  const { vendorName, ...head } = headOf(order, user, labels.receivedItems, labels.poRef);
  // Filtered before the rows are numbered, so the numbers have no gaps. Received quantities of 0,
  // 5 and 2 give rows 1 and 2, and the card says "2 item(s)".
  const items = order.items.filter(isReceived);
  // Unless this is above 0, the table gets no total row at all.
  const total = poReceivedAmount(order);
  return documentHtml({
    ...head,
    date: `${labels.date}: ${formatPoTime(updatedAt || createdAt)}`,
    cards: [
      { caption: labels.vendor, main: vendorName, lines: [vendor?.phone] },
      { caption: labels.status, main: statusWords(status), lines: [`${items.length} item(s)`] },
    ],
    table: {
      columns: [
        { caption: labels.item },
        number(labels.ordered),
        number(labels.received),
        number(labels.pending),
        { caption: labels.unit },
        number(labels.pricePerUnit),
        number(labels.amount),
      ],
      rows: items.map((item) => [
        poItemIngredientName(item),
        exactNumber(item.orderedQuantity),
        exactNumber(item.receivedQuantity),
        exactNumber(poItemRemaining(item)),
        item.ingredient.unit,
        priceOrNone(item.purchasePricePerUnit),
        moneyOrNone(item.receivedQuantity * item.purchasePricePerUnit),
      ]),
      total: total > 0 ? [labels.total, money(total)] : undefined,
    },
  });
}

export function buildPurchaseEntryPdfHtml(
  entry: SavedPurchaseEntry,
  user: AuthUser | null,
  labels: InventoryPdfLabels,
): string {
  // `invoiceNumber` is undefined when the bill has none. The title then uses the last eight
  // characters of the id, and the reference says that there is no invoice.
  const { _id, invoiceNumber, invoiceDate, createdAt, summary } = entry;
  // The amounts stay numbers until the filter below has compared them with 0, and only then become
  // text. Taxable value and grand total are always shown. With 90 each of CGST and SGST and an
  // IGST of 0, the IGST row is left out, and so is the balance when it is 0.
  const sums = [
    { caption: labels.taxable, amount: summary.taxable, isAlways: true },
    { caption: labels.cgst, amount: summary.cgst },
    { caption: labels.sgst, amount: summary.sgst },
    { caption: labels.igst, amount: summary.igst },
    {
      caption: labels.grandTotal,
      amount: purchaseEntryGrandTotal(entry),
      isAlways: true,
      isTotal: true,
    },
    { caption: labels.paid, amount: summary.paidAmount },
    { caption: labels.balance, amount: summary.balanceAmount },
  ];
  return documentHtml({
    title: `${labels.purchaseBill} ${invoiceNumber ?? _id.slice(-8)}`,
    restaurantName: restaurantDisplayName(user),
    caption: labels.purchaseBill,
    reference: invoiceNumber ? `${labels.invoice} #${invoiceNumber}` : labels.noInvoice,
    date: `${labels.date}: ${formatTypedDate(invoiceDate || createdAt)}`,
    cards: [
      {
        caption: labels.supplier,
        main: entry.supplierName,
        lines: [entry.gstin && `GSTIN: ${entry.gstin}`],
      },
      { caption: labels.paymentStatus, main: entry.paymentStatus, lines: [entry.purchaseType] },
    ],
    table: {
      columns: [
        { caption: labels.item },
        number(labels.qty),
        { caption: labels.unit },
        number(labels.pricePerUnit),
        number(labels.gst),
        number(labels.amount),
      ],
      rows: entry.items.map((line) => [
        line.itemName,
        exactNumber(line.qty),
        line.unit,
        formatUnitPrice(line.purchasePrice),
        line.gstPct ? `${exactNumber(line.gstPct)}%` : '—',
        money(line.total),
      ]),
    },
    sums: sums
      .filter(({ amount, isAlways }) => isAlways || amount > 0)
      .map((sum) => ({ ...sum, amount: money(sum.amount) })),
  });
}
