import { exactNumber } from '@/domain/inventory/quantities';
import type { RawMaterial } from '@/domain/inventory/types';
import {
  buildReceiveItemsFromPurchaseOrder,
  type ReceivingLine,
  receivedNow,
} from '@/domain/procurement/arrivingGoods';
import {
  type BillHead,
  billSummary,
  newBillHead,
  pricedLine,
  readAmount,
  readGst,
} from '@/domain/procurement/billForm';
import {
  type Counted,
  countedIn,
  type Delivery,
  haveGoodsCome,
  type NewDelivery,
} from '@/domain/procurement/deliveries';
import type { PurchaseEntry, PurchaseOrder } from '@/domain/procurement/types';
import { vendorGstin } from '@/domain/procurement/vendorNames';
import { formatMsg, type TranslationTable } from '@/i18n';

/* What is typed while goods are received, and what becomes of it. */

export type ReceiveMode = 'stock' | 'bill';

/** What the user can change of a line. Everything else comes from the order, each time that it is read. */
export type TypedLine = Partial<Pick<ReceivingLine, 'receivedQty' | 'price' | 'gstPct'>>;
export type TypedLines = Readonly<Record<string, TypedLine>>;

export interface Typed {
  lines: TypedLines;
  bill: BillHead;
  /** What had come before the user began to count; missing until then. */
  countedAt?: Counted;
}

/** Whether somebody else has received goods since the user began to count: they may be the same ones. */
export const haveOthersCome = ({ countedAt }: Typed, order: PurchaseOrder): boolean =>
  countedAt !== undefined && haveGoodsCome(order, countedAt);

/** The form begins with what was typed for a delivery that the server has refused. */
export function typedBefore(delivery: Delivery | undefined): Typed {
  if (!delivery) return { lines: {}, bill: newBillHead() };
  const { goods, bill } = delivery;
  const lines = goods.items.map(
    ({ ingredientId, receivedQuantity, purchasePricePerUnit }): [string, TypedLine] => {
      const billed = bill?.items.find(({ itemId }) => itemId === ingredientId);
      return [
        ingredientId,
        {
          receivedQty: exactNumber(receivedQuantity),
          price: exactNumber(purchasePricePerUnit),
          ...(billed && { gstPct: exactNumber(billed.gstPct) }),
        },
      ];
    },
  );
  const head = bill && {
    invoiceNumber: bill.invoiceNumber ?? '',
    invoiceDate: bill.invoiceDate,
    purchaseType: bill.purchaseType,
    paymentStatus: bill.paymentStatus,
    isInterState: bill.isInterState,
    paidAmount: exactNumber(bill.paidAmount),
  };
  return {
    lines: Object.fromEntries(lines),
    bill: head ?? newBillHead(),
    // A colleague may have received the same goods since.
    countedAt: { seen: delivery.seen, seenLines: delivery.seenLines },
  };
}

/** `goodsIn`: a delivery whose goods are in the books already, and only its bill is missing. */
export function receivingLines(
  order: PurchaseOrder,
  materials: readonly RawMaterial[],
  goodsIn: Delivery | undefined,
): ReceivingLine[] {
  const lines = buildReceiveItemsFromPurchaseOrder(order, materials).map((line) => ({
    ...line,
    receivedQty: '',
  }));
  if (!goodsIn) return lines;
  return goodsIn.goods.items.flatMap(({ ingredientId, receivedQuantity }) => {
    const line = lines.find((one) => one.ingredientId === ingredientId);
    if (!line) return [];
    // The order counts these goods as received already: show what it said before.
    const [receivedSoFar, remaining] = [
      Math.max(0, line.receivedSoFar - receivedQuantity),
      line.remaining + receivedQuantity,
    ].map((quantity) => Number(exactNumber(quantity))) as [number, number];
    return [{ ...line, receivedSoFar, remaining, receivedQty: exactNumber(receivedQuantity) }];
  });
}

/** The line with what was typed. `isFixed`: its goods are in the books, and their quantity stays. */
export const withTyped = (
  line: ReceivingLine,
  typed: TypedLine | undefined,
  isFixed: boolean,
): ReceivingLine => ({
  ...line,
  ...typed,
  ...(isFixed && { receivedQty: line.receivedQty }),
});

/** Only lines that differ from the order's: a quantity that was deleted again is no change. */
export const changedLines = (typed: TypedLines, known: readonly ReceivingLine[]) =>
  Object.entries(typed).filter(([id, change]) => {
    const line = known.find(({ ingredientId }) => ingredientId === id);
    return !line || Object.entries(change).some(([field, value]) => value !== line[field as keyof TypedLine]);
  });

export const billLineOf = (
  { ingredientId, name, unit, receivedQty, price, gstPct }: ReceivingLine,
  bill: BillHead,
) =>
  pricedLine(
    { itemId: ingredientId, itemName: name, unit, qty: receivedQty, purchasePrice: price, gstPct },
    bill.isInterState,
  );

/** Why this can't be saved. Check the bill too before anything is sent: else the goods come in without it. */
export function receivingFault(
  lines: readonly ReceivingLine[],
  bill: BillHead | null,
  t: TranslationTable,
): string | null {
  const noNumber = (field: string) => formatMsg(t.peNumberWanted, { field });
  const unread = lines.find(({ receivedQty, unit }) => readAmount(receivedQty, unit) === null);
  if (unread) return noNumber(unread.name);
  const arriving = lines.filter((line) => receivedNow(line) > 0);
  if (arriving.length === 0) return t.poReceiveQtyRequired;
  const over = arriving.find((line) => receivedNow(line) > line.remaining);
  if (over) return formatMsg(t.poReceiveOverQty, { name: over.name });
  for (const { name, price, gstPct } of arriving) {
    if (readAmount(price) === null) return noNumber(`${name}, Price/unit`);
    if (!readAmount(price)) return formatMsg(t.poReceivePriceRequired, { name });
    if (bill && readGst(gstPct) === null) return noNumber(`${name}, GST %`);
  }
  const isPaidUnread = bill?.paymentStatus === 'Partial' && readAmount(bill.paidAmount) === null;
  return isPaidUnread ? noNumber(t.pePaidAmount) : null;
}

/** `bill` is null where the goods come without one. */
export function newDelivery(
  order: PurchaseOrder,
  lines: readonly ReceivingLine[],
  bill: BillHead | null,
): NewDelivery {
  const arriving = lines.filter((line) => receivedNow(line) > 0);
  const items = arriving.map((line) => ({
    ingredientId: line.ingredientId,
    receivedQuantity: receivedNow(line),
    purchasePricePerUnit: readAmount(line.price) ?? 0,
  }));
  return {
    orderId: order._id,
    ...countedIn(order),
    goods: { items },
    bill: bill && billOf(order, arriving, bill),
  };
}

function billOf({ vendor }: PurchaseOrder, lines: readonly ReceivingLine[], bill: BillHead): PurchaseEntry {
  const { invoiceDate, purchaseType, isInterState } = bill;
  const items = lines.map((line) => billLineOf(line, bill));
  const summary = billSummary(items, bill);
  const { grandTotal, paidAmount } = summary;
  const gstin = vendorGstin(vendor);
  const invoiceNumber = bill.invoiceNumber.trim();
  return {
    ...(vendor?._id && { supplierId: vendor._id }),
    supplierName: vendor?.name || 'Supplier',
    ...(gstin && { gstin }),
    ...(invoiceNumber && { invoiceNumber }),
    invoiceDate,
    purchaseType,
    paymentStatus: grandTotal > 0 && paidAmount >= grandTotal ? 'Paid' : bill.paymentStatus,
    isInterState,
    items,
    summary,
    paidAmount,
  };
}
