import { create } from 'zustand';
import { STAND_IN_NAMES } from '@/domain/orders/rules/printableNames';
import type { PosOrder } from '@/domain/orders/types';
import { isNativeAvailable } from '@/domain/printers/bridge';
import { paperWidthChars, resolveBillingAddress, resolveKitchenAddress } from '@/domain/printers/choice';
import type { BillPrintParams, KotPrintParams } from '@/domain/printers/types';
import { buildBillPrintParams } from '@/domain/printing/billPrintParams';
import { executeCounterPrintFlow, type PrintStage, printWhenIdle } from '@/domain/printing/printFlow';
import { lastCharacters, linesToPrintItems, withQuantity } from '@/domain/printing/printItems';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { dialogs } from '@/platform/dialogs';
import type { AuthUser } from '@/server/session/user';
import { entityId } from '@/utils/ids';
import { readText } from '@/utils/serverValues';
import type { SalePaper, UnfinishedSale } from './types';

interface SalePrints {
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
const provisionalNumber = ({ id }: UnfinishedSale) => id.slice(0, 8).toUpperCase();

export interface SaleNumbers {
  /** Null while the server doesn't have the sale: the papers then carry provisional numbers. */
  order: PosOrder | null;
  /** Null: a sale that the server has prints no bill. */
  invoiceNumber: string | null;
}

/** Prints what was chosen and isn't out yet, when its turn has come. Resolves with what is on paper now; never rejects. */
export async function printSale(
  sale: UnfinishedSale,
  { order, invoiceNumber }: SaleNumbers,
  user: AuthUser | null,
  onPrinted: (paper: SalePaper) => void,
): Promise<readonly SalePaper[]> {
  const { choices, printed } = sale;
  const billNumber = order ? invoiceNumber : provisionalNumber(sale);
  const wanted = ([choices.printKot && 'KOT', choices.printBill && billNumber && 'Bill'] as const).filter(
    (paper) => paper === 'KOT' || paper === 'Bill',
  );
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
  if (usePosSettingsStore.getState().printKotBeforeBill === false) papers.reverse();

  const ticket = { sale, order, billNumber, user };
  const kotParams = papers.includes('KOT') ? kotOf(ticket, addresses.KOT!) : null;
  const billParams = papers.includes('Bill') ? await billOf(ticket, addresses.Bill!) : null;
  const out = [...printed];
  try {
    await printWhenIdle(() => {
      useSalePrintStore.setState({ papers, stage: papers[0] === 'KOT' ? 'kot' : 'bill' });
      return executeCounterPrintFlow({
        wantBill: billParams !== null,
        wantKot: kotParams !== null,
        billParams,
        kotParams,
        onStage: (stage) => useSalePrintStore.setState({ stage }),
        onPrinted(paper) {
          out.push(paper);
          onPrinted(paper);
        },
      }).finally(() => useSalePrintStore.setState({ papers: [], stage: 'idle' }));
    });
  } catch {
    // The flow itself tells what didn't come out.
  }
  return out;
}

interface Ticket {
  sale: UnfinishedSale;
  order: PosOrder | null;
  billNumber: string | null;
  user: AuthUser | null;
}

function printedName({ customer }: UnfinishedSale): string | undefined {
  const name = customer?.name?.trim() ?? '';
  return STAND_IN_NAMES.includes(name.toLowerCase()) ? undefined : name || undefined;
}

const itemsOf = ({ lines }: UnfinishedSale) => withQuantity(linesToPrintItems(lines));

function kotOf({ sale, order, billNumber }: Ticket, address: string): KotPrintParams {
  const orderId = entityId(order);
  const customerName = printedName(sale);
  const number = billNumber ?? (orderId ? orderId.slice(-8).toUpperCase() : provisionalNumber(sale));
  return {
    address,
    paperWidth: paperWidthChars(),
    orderNumber: readText(order?.kotNumber) || number,
    tableName: sale.orderType === 'takeaway' ? 'Parcel' : 'Counter',
    tokenNumber: lastCharacters(orderId || sale.id),
    items: itemsOf(sale),
    ...(customerName && { customerName }),
    ...(sale.orderNotes && { customerNotes: sale.orderNotes }),
  };
}

async function billOf({ sale, order, billNumber, user }: Ticket, address: string): Promise<BillPrintParams> {
  const number = billNumber ?? '';
  return buildBillPrintParams({
    user,
    address,
    orderNumber: number,
    invoiceNumber: number,
    orderType: sale.orderType,
    totalAmount: sale.billing.grandTotal,
    items: itemsOf(sale),
    orderMongoId: entityId(order) || null,
    billing: sale.billing,
    kotNumber: readText(order?.kotNumber) || number,
    customerName: printedName(sale),
    customerPhone: sale.customer?.phone,
  });
}
