/*
 * Turns what the server sends into the records that the rest of the domain uses. `readOrder` and
 * `readEntry` are the ways in for orders and bills, and pass their lines on to smaller readers.
 * Each call builds new objects, so whether a record has changed can't be told from its identity
 * here.
 */
import { entityId, referredId } from '@/utils/ids';
import { formatDecimal, listOf, membersOf, readFlag, readText, textOf } from '@/utils/serverValues';
import type {
  PurchaseEntryLine,
  PurchaseOrder,
  PurchaseOrderItem,
  SavedPurchaseEntry,
  Vendor,
} from './types';

/* Orders, vendors and bills out of server records. */

export function readVendor(sent: unknown): Vendor {
  const { name, phone, gstin, address } = membersOf(sent);
  return {
    _id: referredId(sent),
    name: textOf(name),
    phone: textOf(phone),
    gstin: readText(gstin),
    address: textOf(address),
  };
}

function readItem(sent: unknown): PurchaseOrderItem {
  const item = membersOf(sent);
  // The ingredient's record may come under either name; `ingredient` goes first unless it is null
  // or undefined.
  const ingredient = item.ingredient ?? item.ingredientId;
  const { name, name_en, unit } = membersOf(ingredient);
  return {
    ingredient: {
      _id: referredId(ingredient),
      name: textOf(name),
      name_en: textOf(name_en),
      unit: textOf(unit),
    },
    orderedQuantity: formatDecimal(item.orderedQuantity),
    receivedQuantity: formatDecimal(item.receivedQuantity),
    purchasePricePerUnit: formatDecimal(item.purchasePricePerUnit),
  };
}

/**
 * The status is brought to the form that the labels and filters compare with: "Partially Received"
 * becomes `partially_received`, and an empty one becomes `draft`. Without a vendor the member is
 * null, not a vendor with empty texts.
 */
export function readOrder(sent: unknown): PurchaseOrder {
  const order = membersOf(sent);
  return {
    _id: entityId(order),
    status: readText(order.status).toLowerCase().replace(/\s+/g, '_') || 'draft',
    vendor: order.vendor ? readVendor(order.vendor) : null,
    items: listOf(order.items).map(readItem),
    totalAmount: formatDecimal(order.totalAmount),
    createdAt: textOf(order.createdAt),
    updatedAt: textOf(order.updatedAt),
  };
}

function readEntryLine(sent: unknown): PurchaseEntryLine {
  const line = membersOf(sent);
  // Read ahead of the record because it also serves as the line's total when none was sent. A
  // total of 0 that was sent stays 0.
  const taxable = formatDecimal(line.taxable);
  return {
    itemName: textOf(line.itemName),
    itemId: referredId(line.itemId),
    qty: formatDecimal(line.qty),
    unit: textOf(line.unit),
    purchasePrice: formatDecimal(line.purchasePrice),
    gstPct: formatDecimal(line.gstPct),
    taxable,
    cgst: formatDecimal(line.cgst),
    sgst: formatDecimal(line.sgst),
    igst: formatDecimal(line.igst),
    total: line.total == null ? taxable : formatDecimal(line.total),
  };
}

/**
 * Supplier id, tax number and invoice number become undefined when empty. Code that falls back
 * with `??`, such as the title of the bill's paper, depends on this, as an empty string would pass
 * for a value.
 */
export function readEntry(sent: unknown): SavedPurchaseEntry {
  const entry = membersOf(sent);
  // Read before the summary, which needs the lines if no grand total was sent: totals of 100 and
  // 250 then give 350.
  const items = listOf(entry.items).map(readEntryLine);
  const summary = membersOf(entry.summary);
  return {
    _id: entityId(entry),
    createdAt: textOf(entry.createdAt),
    supplierId: referredId(entry.supplierId) || undefined,
    supplierName: textOf(entry.supplierName),
    gstin: readText(entry.gstin) || undefined,
    invoiceNumber: textOf(entry.invoiceNumber) || undefined,
    invoiceDate: textOf(entry.invoiceDate),
    purchaseType: readText(entry.purchaseType),
    paymentStatus: readText(entry.paymentStatus) || 'Unpaid',
    isInterState: readFlag(entry.isInterState) === true,
    items,
    summary: {
      taxable: formatDecimal(summary.taxable),
      cgst: formatDecimal(summary.cgst),
      sgst: formatDecimal(summary.sgst),
      igst: formatDecimal(summary.igst),
      grandTotal:
        summary.grandTotal == null
          ? items.reduce((sum, { total }) => sum + total, 0)
          : formatDecimal(summary.grandTotal),
      paidAmount: formatDecimal(summary.paidAmount),
      balanceAmount: formatDecimal(summary.balanceAmount),
    },
    paidAmount: formatDecimal(entry.paidAmount),
  };
}
