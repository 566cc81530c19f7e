import { create } from 'zustand';
import { givenName } from '@/domain/orders/rules/printableNames';
import { ticketNamesOf } from '@/domain/orders/rules/ticketNames';
import type { PosOrder } from '@/domain/orders/types';
import { isNativeAvailable } from '@/domain/printers/bridge';
import { paperWidthChars, resolveBillingAddress, resolveKitchenAddress } from '@/domain/printers/choice';
import { commonPrinterName } from '@/domain/printers/kotPrinter';
import type { BillPrintParams, KotPrintParams } from '@/domain/printers/types';
import { buildBillPrintParams, NOT_PAID, printedDateTime } from '@/domain/printing/billPrintParams';
import {
  inOrdersTurn,
  isPrintedBefore,
  notePrintedTicket,
  type TicketContent,
  ticketOfRest,
} from '@/domain/printing/printedTickets';
import { executeCounterPrintFlow, type PrintStage, tellNotPrinted } from '@/domain/printing/printFlow';
import {
  kotPrintParams,
  linesToPrintItems,
  printedDueTime,
  withQuantity,
} from '@/domain/printing/printItems';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { dialogs } from '@/platform/dialogs';
import { onServerClock } from '@/server/session/serverClock';
import type { AuthUser } from '@/server/session/user';
import { entityId } from '@/utils/ids';
import { readText } from '@/utils/serverValues';
import { kitchenNotes } from './saleRecord';
import type { SalePaper, UnfinishedSale } from './types';

export interface SalePrints {
  /** What comes out, in this order. */
  papers: readonly SalePaper[];
  stage: PrintStage | 'idle';
}

/** The sale that prints now. */
export const useSalePrintStore = create<SalePrints>()(() => ({ papers: [], stage: 'idle' }));

const NO_MODULE =
  'Bluetooth printing needs a native Android build with the TAVOLEX printer module. Install a current dev or release build, then pair the printer in Settings → Printing.';
const NO_PRINTER: Record<SalePaper, string> = {
  Bill: 'No billing printer selected. Go to Settings → Printing and billing to connect one.',
  KOT: 'No kitchen printer connected. Go to Settings → Printing and billing to connect one.',
};

function warn(message: string): void {
  if (usePosSettingsStore.getState().printerWarnings) void dialogs.alert('Printer not connected', message);
}

/** The number of a bill that the server hasn't numbered yet. */
export const provisionalNumber = ({ id }: Pick<UnfinishedSale, 'id'>) => id.slice(0, 8).toUpperCase();

export interface SaleNumbers {
  /** Null while the server doesn't have the sale: the papers then carry provisional numbers. */
  order: PosOrder | null;
  /** Null while it has none. */
  invoiceNumber: string | null;
}

/** Prints what was chosen and isn't out yet. Resolves with what is on paper now; never rejects. */
export async function printSale(
  sale: UnfinishedSale,
  { order, invoiceNumber }: { order: PosOrder | null; invoiceNumber: Promise<string | null> },
  user: AuthUser | null,
  onPrinted: (paper: SalePaper) => void,
): Promise<readonly SalePaper[]> {
  const { choices, printed } = sale;
  const wanted: SalePaper[] = [];
  if (choices.printKot) wanted.push('KOT');
  if (choices.printBill) wanted.push('Bill');
  const missing = wanted.filter((paper) => !printed.includes(paper));
  if (missing.length === 0) return printed;
  if (!isNativeAvailable()) {
    warn(NO_MODULE);
    return printed;
  }

  const addresses = { Bill: resolveBillingAddress(), KOT: resolveKitchenAddress() };
  for (const paper of missing) if (!addresses[paper]) warn(NO_PRINTER[paper]);
  const papers = missing.filter((paper) => addresses[paper]);
  if (papers.length === 0) return printed;
  if (!usePosSettingsStore.getState().printKotBeforeBill) papers.reverse();

  const ticket = { orderKey: sale.id, items: itemsOf(sale), says: wordsOf(sale) };
  const kotParams = papers.includes('KOT')
    ? kotOf(sale, order, addresses.KOT!, await inOrdersTurn(sale.id, () => ticketOfRest(ticket)))
    : null;
  const billParams = papers.includes('Bill')
    ? billWhenNumbered({ sale, order, user }, invoiceNumber, addresses.Bill!)
    : null;
  const out = [...printed];
  // The next sale may print meanwhile, and then its papers are shown.
  const show = (stage: SalePrints['stage']) => {
    if (stage !== 'done') useSalePrintStore.setState({ papers, stage });
    else if (useSalePrintStore.getState().papers === papers) {
      useSalePrintStore.setState({ papers: [], stage: 'idle' });
    }
  };
  show(papers[0] === 'KOT' ? 'kot' : 'bill');
  try {
    await executeCounterPrintFlow({
      wantBill: billParams !== null,
      wantKot: kotParams !== null,
      billParams,
      kotParams,
      async isKotOut() {
        // The kitchen has its dishes already, and must read what is different.
        if (kotParams!.notice) return false;
        const printer = commonPrinterName(addresses.KOT);
        const known = { ...ticket, items: kotParams!.items, ordered: ticket.items };
        return isPrintedBefore(known, { asksOthers: printer !== '', printer });
      },
      onStage: show,
      onPrinted(paper) {
        out.push(paper);
        onPrinted(paper);
        if (paper === 'KOT') void notePrintedTicket(ticket, addresses.KOT!);
      },
    });
  } catch {
    // The flow itself tells what didn't come out.
  } finally {
    show('done');
  }
  return out;
}

interface Ticket {
  sale: UnfinishedSale;
  order: PosOrder | null;
  user: AuthUser | null;
}

/**
 * Null when the server has the sale but gives it no number: no bill is printed then. A sale that the server doesn't have yet
 * is printed with a provisional number.
 */
async function billWhenNumbered(
  ticket: Ticket,
  invoiceNumber: Promise<string | null>,
  address: string,
): Promise<BillPrintParams | null> {
  const number = ticket.order ? await invoiceNumber : provisionalNumber(ticket.sale);
  if (!number) return null;
  return billOf(ticket, number, address).catch(() => {
    tellNotPrinted('Bill');
    return null;
  });
}

const itemsOf = ({ lines }: UnfinishedSale) => withQuantity(linesToPrintItems(lines));

/** The ticket that the kitchen gets before the guest pays doesn't say that dishes are to be packed, or are for a pre-order. */
const wordsOf = (sale: UnfinishedSale): string =>
  [PLACES[sale.orderType], kitchenNotes(sale)].filter(Boolean).join('\n');

function kotOf(
  sale: UnfinishedSale,
  order: PosOrder | null,
  address: string,
  content: TicketContent,
): KotPrintParams {
  const { orderType, fulfillmentNotes } = sale;
  const { orderLabel, tokenNumber } = ticketNamesOf({ ...order, clientOrderId: sale.id });
  return kotPrintParams({
    address,
    paperWidth: paperWidthChars(),
    orderLabel: orderLabel || provisionalNumber(sale),
    tokenNumber,
    tableName: PLACES[orderType],
    orderedAt: onServerClock(sale.timestamp),
    dueAt: printedDueTime(sale.scheduledAtIso),
    destination: sale.destination,
    ...content,
    customerName: givenName(sale.customer?.name),
    customerNotes: [kitchenNotes(sale), fulfillmentNotes].filter(Boolean).join('\n'),
  });
}

export const PLACES = { takeaway: 'Parcel', 'pre-order': 'Pre-order', counter: 'Counter' };

async function billOf(
  { sale, order, user }: Ticket,
  number: string,
  address: string,
): Promise<BillPrintParams> {
  return buildBillPrintParams({
    user,
    address,
    orderNumber: number,
    invoiceNumber: number,
    orderType: sale.orderType,
    items: itemsOf(sale),
    orderMongoId: entityId(order) || null,
    // Its number has the date of the sale, also when the paper comes after midnight.
    dateTime: printedDateTime(new Date(onServerClock(sale.timestamp))),
    billing: sale.billing,
    kotNumber: readText(order?.kotNumber) || number,
    customerName: givenName(sale.customer?.name),
    customerPhone: sale.customer?.phone,
    destination: sale.destination,
    dueAt: printedDueTime(sale.scheduledAtIso),
    state: sale.choices.paymentMethod === 'pay_later' ? NOT_PAID : undefined,
  });
}
