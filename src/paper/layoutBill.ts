/*
 * Turns a bill into the lines of its paper: shop, details, items, totals, then thanks and the
 * review code. The parts append to one shared sheet, so the order of the calls is the order on
 * paper. Amounts are worked out as numbers and become text only when a row is added. The total
 * comes from the bill where it has one, and the rows above it are chosen to lead up to it.
 */
import { round2 } from '@/utils/money';
import { amountText, isAmount, quantityText } from './amounts';
import type { Bitmap } from './bitmap';
import { layoutDestination } from './destination';
import { type Column, type Letters, Sheet } from './sheet';
import { dishOnPaper, placeOnPaper, plain, plainLines, plainName, plainNote } from './text';
import type { BillPreviewParams, Line, PrintItem } from './types';

/**
 * Half a paisa of tolerance, because sums of decimals such as 0.1 + 0.2 rarely match exactly.
 */
const isSame = (left: number, right: number): boolean => Math.abs(left - right) < 0.005;
/**
 * Brings its own leading blank, so a missing or zero rate leaves the bare label: "CGST 2.5%" or
 * "CGST".
 */
const percentText = (percent: unknown): string =>
  isAmount(percent) && percent > 0 ? ` ${quantityText(percent)}%` : '';

/**
 * Whatever is negative, too large or no number counts as 0, and layoutTotals then leaves its row
 * out.
 */
const positive = (amount: unknown): number => (isAmount(amount) && amount > 0 ? amount : 0);

const itemAmount = ({ price, quantity }: PrintItem): number => price * quantity;

/** "DINE_IN" and "dine-in" both become "Dine-in". */
function orderTypeLabel(orderType: unknown): string {
  const text = plain(orderType).toLowerCase().replace(/_/g, '-');
  return text.charAt(0).toUpperCase() + text.slice(1);
}

/** Some numbers bring their own label, such as "KOT-88". */
function labelled(label: string, value: unknown): string {
  // An empty value stays empty, so that no label stands without its value.
  const text = plain(value);
  return !text || text.toLowerCase().startsWith(label.toLowerCase()) ? text : `${label} ${text}`;
}

function layoutShop(sheet: Sheet, bill: BillPreviewParams): void {
  sheet.centred(plain(bill.shopName || bill.restaurantName), { bold: true, tall: true });
  for (const line of plainLines(bill.address_line)) sheet.centred(line);
  sheet.centred(labelled('Phone', bill.phone));
  sheet.centred(labelled('GSTIN', bill.gstNumber));
  sheet.centred(labelled('FSSAI', bill.fssaiNumber));
  const welcome = plainLines(bill.welcomeMessage);
  if (welcome.length > 0) sheet.blank();
  for (const line of welcome) sheet.centred(line);
}

function layoutDetails(sheet: Sheet, bill: BillPreviewParams): void {
  sheet.rule();
  sheet.centred(bill.receiptType === 'tax_invoice' ? 'TAX INVOICE' : 'RECEIPT', { bold: true });
  sheet.centred(plain(bill.reprintLabel));
  const place = placeOnPaper(bill.tableName);
  // The first number that isn't empty is taken, and the label stays "Bill" whichever it is.
  sheet.pair(labelled('Bill', bill.billNumber || bill.invoiceNumber || bill.orderNumber), place, {
    bold: true,
  });
  const orderType = orderTypeLabel(bill.orderType);
  // For an order at a table, "Dine-in" says nothing new.
  const isPlaceNamed = place !== '' && [place, 'Dine-in'].includes(orderType);
  // Without a place, even "Dine-in" is printed, as nothing else on the bill says it.
  sheet.pair(plain(bill.dateTime), isPlaceNamed ? '' : orderType);
  sheet.pair(labelled('KOT', bill.kotNumber), labelled('Cashier', bill.cashierName));
  sheet.pair(labelled('Customer', plainName(bill.customerName)), plainName(bill.customerPhone));
  const dueAt = plain(bill.dueAt);
  if (dueAt) sheet.centred(`For ${dueAt}`, { bold: true, tall: true });
  layoutDestination(sheet, bill.destination);
}

function layoutItems(sheet: Sheet, items: readonly PrintItem[], printable: Letters['printable']): void {
  // The price of one is given only above a quantity of 1: 3 at 50 show 150.00 and, below the dish,
  // "@ 50.00".
  const rows = items.map((item) => ({
    name: dishOnPaper(item, printable),
    notes: plainNote(item.notes),
    quantity: quantityText(item.quantity),
    amount: amountText(itemAmount(item)),
    priceOfOne: item.quantity > 1 ? amountText(item.price) : '',
  }));
  const quantityWidth = Math.max('Qty'.length, ...rows.map(({ quantity }) => quantity.length));
  // One wider than the longest amount, which keeps a blank before it. On 32 columns, with a
  // quantity width of 3 and "1,250.00" as the longest amount, this is 9 and leaves 32 - 3 - 9 - 2
  // = 18 for the name.
  const amountWidth = Math.max('Amount'.length, ...rows.map(({ amount }) => amount.length)) + 1;
  const columns: Column[] = [
    { width: sheet.columns - quantityWidth - amountWidth - 2, align: 'left' },
    { width: quantityWidth, align: 'right' },
    { width: amountWidth, align: 'right' },
  ];
  sheet.rule();
  sheet.cells(columns, ['Item', 'Qty', 'Amount'], { bold: true });
  sheet.rule();
  for (const row of rows) {
    sheet.cells(columns, [row.name, row.quantity, row.amount]);
    if (row.priceOfOne) sheet.left(row.priceOfOne, undefined, '  @ ');
    for (const note of row.notes) sheet.marked(note, '  - ');
  }
  sheet.rule();
}

/**
 * Without a breakdown, a positive tax amount becomes a single GST row; otherwise the list is
 * empty, which layoutTotals uses to decide about the subtotal.
 */
function taxLines({ gstBreakdown, taxAmount }: BillPreviewParams): [string, number][] {
  if (!gstBreakdown) return isAmount(taxAmount) && taxAmount > 0 ? [['GST', taxAmount]] : [];
  const { cgst, sgst, igst, gstPercent, totalGst } = gstBreakdown;
  if (igst > 0) return [[`IGST${percentText(gstPercent)}`, igst]];
  // Old orders may hold only the sum of both taxes.
  if (cgst + sgst === 0) return [[`GST${percentText(gstPercent)}`, totalGst]];
  // The rate covers both taxes together: 5 becomes "CGST 2.5%" and "SGST 2.5%".
  const half = percentText(gstPercent / 2);
  return [
    [`CGST${half}`, cgst],
    [`SGST${half}`, sgst],
  ];
}

/** The steps from the items to the total, so that a guest can add them up. */
function layoutTotals(sheet: Sheet, bill: BillPreviewParams): void {
  // Each row is rounded before adding, so that the sum agrees with the printed amounts: three rows
  // of 33.333 come to 99.99, not 100.00.
  const itemsTotal = round2(bill.items.reduce((sum, item) => sum + round2(itemAmount(item)), 0));
  // The sum of the items stands in only where the total is missing; a total of 0 is kept.
  const total = bill.totalAmount ?? itemsTotal;
  const discount = positive(bill.discountAmount);
  const delivery = positive(bill.deliveryCharge);
  const taxes = taxLines(bill);
  const tax = taxes.reduce((sum, [, amount]) => sum + amount, 0);
  // Where the delivery is taxed too, the subtotal holds it. Some totals are rounded to whole rupees.
  const isDeliveryTaxed = delivery > 0 && total - (bill.subtotal ?? 0) - tax < delivery / 2;
  const steps: [string, number][] = [];
  if (discount || isDeliveryTaxed) steps.push(['Items total', itemsTotal]);
  if (discount) steps.push(['Discount', -discount]);
  // Items 200, delivery 40, subtotal 240, tax 12 and total 252 leave 252 - 240 - 12 = 0, less than
  // half the delivery, so it goes above the subtotal.
  if (isDeliveryTaxed) steps.push(['Delivery', delivery]);
  if (bill.subtotal !== undefined && (taxes.length > 0 || (!discount && !isSame(bill.subtotal, total)))) {
    // Where prices include the tax, this is less than what the items come to.
    const isItemsTotal = isSame(itemsTotal - discount, bill.subtotal);
    // Items of 105 with 5 of tax included have a subtotal of 100, which is printed as "Taxable
    // value".
    steps.push([isItemsTotal ? 'Subtotal' : 'Taxable value', bill.subtotal]);
  }
  steps.push(...taxes);
  // Items 200, subtotal 200, tax 10 and total 250 leave 40, the whole delivery, so it is added
  // after the taxes.
  if (delivery && !isDeliveryTaxed) steps.push(['Delivery', delivery]);
  for (const [label, amount] of steps) sheet.pair(label, amountText(amount));
  // With no steps, the rule that ends the items already stands above the total.
  if (steps.length > 0) sheet.rule('=');
  sheet.pair('TOTAL', `Rs.${amountText(total)}`, { bold: true, tall: true });
  sheet.rule('=');
  sheet.centred(plain(bill.state), { bold: true, tall: true });
}

export interface BillPictures {
  logo?: Bitmap | null;
  reviewQr?: Bitmap | null;
}

/**
 * The caller has to prepare the letters beforehand, since nothing here waits: measure goes to the
 * sheet for its widths, printable to the names of the dishes.
 */
export function layoutBill(
  bill: BillPreviewParams,
  columns: number,
  { measure, printable }: Letters,
  { logo, reviewQr }: BillPictures = {},
): Line[] {
  const sheet = new Sheet(columns, measure);
  if (logo) sheet.lines.push({ kind: 'picture', bitmap: logo });
  layoutShop(sheet, bill);
  layoutDetails(sheet, bill);
  layoutItems(sheet, bill.items, printable);
  layoutTotals(sheet, bill);
  const thanks = plainLines(bill.thankYouMessage);
  if (thanks.length > 0) sheet.blank();
  for (const line of thanks) sheet.centred(line);
  // The caption belongs to the code and is left out with it.
  if (reviewQr) {
    sheet.lines.push({ kind: 'picture', bitmap: reviewQr });
    sheet.centred('Scan to leave a review');
  }
  return sheet.lines;
}
