import type { Bitmap } from './bitmap';

export interface PrintItem {
  name: string;
  /** For a kitchen ticket whose letters no font has. */
  otherName?: string;
  quantity: number;
  /** Rupees for one. Kitchen tickets may carry 0. */
  price: number;
  notes?: string;
}

/** What a ticket says of its order besides the dishes: "Deliver to" and an address. */
export interface PaperDetail {
  title: string;
  text: string;
}

export interface KotPrintParams {
  /** A Bluetooth hardware address or a network address such as "tcp://192.168.1.50:9100". */
  address: string;
  /** Characters per line: 32 or 42. */
  paperWidth: number;
  orderNumber: string;
  tableName: string;
  tokenNumber: string;
  customerName?: string;
  /** When its dishes were ordered, in milliseconds; else the time of printing stands on it. */
  orderedAt?: number;
  /** Day and time of an order that was made ahead, as they are printed. */
  dueAt?: string;
  destination?: readonly PaperDetail[];
  /** What the till itself tells the kitchen of the whole ticket, such as not to prepare it. */
  notice?: string;
  /** What the guest wrote for the whole order. */
  customerNotes?: string;
  /** The number of an add-on ticket. */
  extensionNo?: number;
  kitchenName?: string;
  items: PrintItem[];
}

export interface GstBreakdown {
  taxable: number;
  cgst: number;
  sgst: number;
  igst: number;
  totalGst: number;
  gstPercent: number;
}

export interface BillPrintParams {
  address: string;
  paperWidth: number;
  restaurantName: string;
  shopName: string;
  orderNumber: string;
  billNumber: string;
  invoiceNumber: string;
  orderType: string;
  tableName?: string;
  totalAmount: number;
  items: PrintItem[];
  gstNumber?: string;
  fssaiNumber?: string;
  address_line?: string;
  phone?: string;
  dateTime?: string;
  kotNumber?: string;
  cashierName?: string;
  customerName?: string;
  customerPhone?: string;
  destination?: readonly PaperDetail[];
  /** Day and time of an order that was made ahead, as they are printed. */
  dueAt?: string;
  /** "PAID", "CANCELLED" or "NOT PAID YET". */
  state?: string;
  isReprint?: boolean;
  reprintLabel?: string;
  /** An absolute address. */
  logoUrl?: string;
  logoMaxWidthDots?: number;
  includeGST?: boolean;
  gstBreakdown?: GstBreakdown | null;
  gstPercent?: number;
  receiptType?: 'tax_invoice' | 'customer_receipt';
  /** After the discount and without the tax. */
  subtotal?: number;
  /** Printed so that the items add up to the total. */
  discountAmount?: number;
  deliveryCharge?: number;
  taxAmount?: number;
  /** Lines are separated by line breaks. */
  welcomeMessage?: string;
  thankYouMessage?: string;
  reviewQrUrl?: string;
  reviewQrModuleSize?: number;
}

type Preview<Params extends { items: PrintItem[] }> = Partial<Omit<Params, 'address' | 'items'>> &
  Pick<Params, 'items'>;
export type KotPreviewParams = Preview<KotPrintParams>;
export type BillPreviewParams = Preview<BillPrintParams>;

/** A text that begins at a character column. */
export interface TextPart {
  column: number;
  text: string;
}

export interface TextRow {
  kind: 'text';
  parts: TextPart[];
  bold: boolean;
  /** Twice as high. */
  tall: boolean;
}

/** What a ticket consists of, from top to bottom. Pictures are centred. */
export type Line = TextRow | { kind: 'picture'; bitmap: Bitmap };
