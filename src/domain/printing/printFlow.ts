import { showToastSuccess } from '@/domain/notifications/toastStore';
import { isNativeAvailable, PrinterBridge } from '@/domain/printers/bridge';
import { checkPermission, ensurePermission, needsPermission } from '@/domain/printers/permission';
import type { BillPrintParams, KotPrintParams } from '@/domain/printers/types';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { announceKotPrintFailed } from '@/domain/voice/kotPrintFailed';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { dialogs } from '@/platform/dialogs';
import type { PrintResult } from '@/platform/printer/types';
import { userConfirms } from '@/platform/userConfirms';
import { formatRupees } from '@/utils/money';
import { pause } from '@/utils/pause';
import { PRINTED_AGAIN } from './printedTickets';
import { inTurnUnlessStuck } from './printTurns';

export { isPrintJobActive } from './printTurns';

export type PrintStage = 'kot' | 'bill' | 'waiting' | 'done';

export interface CounterPrintRequest {
  wantBill: boolean;
  wantKot: boolean;
  /** May still be on its way, for a bill waits for its number. The ticket is printed meanwhile. */
  billParams: BillPrintParams | null | Promise<BillPrintParams | null>;
  kotParams: KotPrintParams | null;
  /** Whether another device has printed the ticket: asked when staff have it tried again. */
  isKotOut?(): Promise<boolean>;
  /** Asks for a missing permission, and whether to retry. On unless false. */
  interactive?: boolean;
  onStage?: (stage: PrintStage) => void;
  /** A paper is out, with all its copies. */
  onPrinted?: (kind: 'Bill' | 'KOT') => void;
}

/** A paper that was not wanted counts as printed. */
export interface CounterPrintResult {
  billOk: boolean;
  kotOk: boolean;
}

interface Paper {
  kind: 'Bill' | 'KOT';
  /** Tells staff which paper it is. */
  name(): string;
  address: string;
  copies: number;
  print(): Promise<PrintResult>;
  beforeRetry?(): Promise<void>;
  /** All copies are out. Called before the printer's next paper: that may be the same ticket, and has to say so. */
  onOut?(): void;
}

const billPaper = (bill: BillPrintParams): Paper => ({
  kind: 'Bill',
  name: () => [bill.billNumber, formatRupees(bill.totalAmount)].filter(Boolean).join(' · '),
  address: bill.address,
  copies: usePosSettingsStore.getState().billCopies,
  print: () => PrinterBridge.printBill(bill),
});

/** Tickets that broke off. The kitchen may have begun to cook what came out. */
let torn: readonly KotPrintParams[] = [];
const REPLACEMENT = 'REPLACES A HALF-PRINTED TICKET';

const contentOf = ({ tokenNumber, orderNumber, items }: KotPrintParams) =>
  JSON.stringify([tokenNumber, orderNumber, items]);

/**
 * The same dishes once more, ordered later, are news for the kitchen. The clocks of server and device, by which a ticket can
 * be dated, differ a little.
 */
const isSameTicket = (one: KotPrintParams, other: KotPrintParams): boolean =>
  // One without a time came before its order was made, whose ticket has its dishes too.
  one.orderedAt === undefined
    ? one.tokenNumber === other.tokenNumber
    : contentOf(one) === contentOf(other) && Math.abs(one.orderedAt - (other.orderedAt ?? 0)) < 60_000;

async function printKot(kot: KotPrintParams): Promise<PrintResult> {
  const isTornBefore = torn.some((one) => isSameTicket(one, kot));
  const notice = kot.notice || (isTornBefore ? REPLACEMENT : undefined);
  const result = await PrinterBridge.printKOT(notice ? { ...kot, notice } : kot);
  if (result.isTorn || result.success) torn = torn.filter((one) => !isSameTicket(one, kot));
  if (result.isTorn) torn = [...torn, kot];
  return result;
}

const kotPaper = (
  kot: KotPrintParams,
  {
    copies = usePosSettingsStore.getState().kotCopies,
    isKotOut,
  }: { copies?: number } & Pick<CounterPrintRequest, 'isKotOut'> = {},
): Paper => ({
  kind: 'KOT',
  // An order without a number is named by its id.
  name: () =>
    [kot.tableName, kot.orderNumber.length > 20 ? kot.tokenNumber : kot.orderNumber]
      .filter(Boolean)
      .join(' · '),
  address: kot.address,
  copies,
  print: () => printKot(kot),
  async beforeRetry() {
    if (await isKotOut?.()) kot = { ...kot, notice: PRINTED_AGAIN };
  },
});

const RETRY_HINTS = {
  Bill: 'Printer reported failure. Retry only if nothing printed (retry regenerates the receipt).',
  KOT: 'Kitchen printer reported failure. Retry only if nothing printed (retry regenerates the ticket).',
};

const wantsRetry = (kind: Paper['kind']): Promise<boolean> =>
  userConfirms(`${kind} print failed`, RETRY_HINTS[kind], { cancel: 'Skip', confirm: 'Retry' });

/** Asks whether to go on waiting: the printer has been busy with other papers for half a minute. */
function waitsOn({ kind, name }: Paper): Promise<boolean> {
  const t = currentTexts();
  const message = formatMsg(t.printerBusyBody, { paper: name() });
  return userConfirms(`${kind} not printed`, message, { cancel: t.saleLeftSkip, confirm: t.saleLeftPrint });
}

/** "told": it isn't on paper, and the user knows why. */
type Outcome = 'printed' | 'told' | 'failed';

/** Prints copies until one fails. Resolves with the number that is still missing. */
async function printMissing({ print, onOut }: Paper, copies: number): Promise<number> {
  let missing = copies;
  while (missing > 0 && (await print()).success) missing -= 1;
  if (missing === 0) onOut?.();
  return missing;
}

/**
 * Prints all copies. When one fails, a user who is there can have it tried once more; if it fails again, no other copy is
 * tried. While he is asked, the printer is free for other papers.
 */
async function printCopies(paper: Paper, interactive: boolean): Promise<Outcome> {
  let missing = Math.max(1, Math.floor(paper.copies) || 1);
  for (let tries = 0; ; ) {
    const wanted = missing;
    const left = await inTurnUnlessStuck(paper.address, () => printMissing(paper, wanted));
    if (left === 0) return 'printed';
    if (!interactive) return 'failed';
    if (left === null) {
      if (!(await waitsOn(paper))) return 'told';
      continue;
    }
    missing = left;
    tries += 1;
    if (tries > 1 && missing === wanted) return 'failed';
    if (!(await wantsRetry(paper.kind))) return 'told';
    await paper.beforeRetry?.();
  }
}

/** Null when printing is permitted. To a user who is there the refusal is explained. */
async function askPermission(interactive: boolean): Promise<Outcome | null> {
  if (interactive) return (await ensurePermission()) ? null : 'told';
  return (await checkPermission()) ? null : 'failed';
}

/** For whoever waits for a paper and would otherwise hear nothing. */
export function tellNotPrinted(kind: Paper['kind']): void {
  const printer = kind === 'Bill' ? 'billing' : 'kitchen';
  void dialogs.alert(`${kind} not printed`, `Check the ${printer} printer, then print it again.`);
}

/** In the order of the settings. */
function papersOf({ wantBill, wantKot, billParams, kotParams, isKotOut }: CounterPrintRequest) {
  const ticket = async () => kotParams && kotPaper(kotParams, { isKotOut });
  const bill = async () => {
    const params = await billParams;
    return params && billPaper(params);
  };
  const papers = [...(wantKot && kotParams ? [ticket] : []), ...(wantBill && billParams ? [bill] : [])];
  return usePosSettingsStore.getState().printKotBeforeBill ? papers : papers.reverse();
}

/** Prints a counter sale's ticket and bill, each when its printer is free. */
export async function executeCounterPrintFlow(request: CounterPrintRequest): Promise<CounterPrintResult> {
  const { interactive = true, onStage, onPrinted } = request;
  if (!isNativeAvailable()) return { billOk: false, kotOk: false };

  const { kotBillDelaySeconds } = usePosSettingsStore.getState();
  const outcomes: Partial<Record<Paper['kind'], Outcome>> = {};
  let permission: Promise<Outcome | null> | undefined;
  /** Ends some seconds after the first paper: the bill may get its number meanwhile. */
  let gap: Promise<void> | undefined;
  for (const getPaper of papersOf(request)) {
    const paper = await getPaper();
    if (!paper) continue;
    const { kind } = paper;
    if (needsPermission(paper.address)) {
      permission ??= askPermission(interactive);
      const refusal = await permission;
      if (refusal) {
        outcomes[kind] = refusal;
        continue;
      }
    }
    if (gap) {
      onStage?.('waiting');
      await gap;
    }
    onStage?.(kind === 'KOT' ? 'kot' : 'bill');
    const print = () => printCopies({ ...paper, onOut: () => onPrinted?.(kind) }, interactive);
    outcomes[kind] = await (kind === 'Bill' ? countedAsBill(print) : print());
    gap = pause(kotBillDelaySeconds * 1_000);
    if (outcomes[kind] === 'printed') {
      showToastSuccess({ title: kind === 'KOT' ? 'KOT sent to kitchen' : 'Bill printed' });
    } else if (kind === 'KOT') {
      void announceKotPrintFailed({ force: interactive });
    }
  }
  onStage?.('done');
  for (const kind of ['KOT', 'Bill'] as const) if (outcomes[kind] === 'failed') tellNotPrinted(kind);
  const { Bill = 'printed', KOT = 'printed' } = outcomes;
  return { billOk: Bill === 'printed', kotOk: KOT === 'printed' };
}

let bills = 0;

/** Whether a bill is being printed, or waits for its printer. */
export const isBillPrintBlocked = (): boolean => bills > 0;

async function countedAsBill<Result>(print: () => Promise<Result>): Promise<Result> {
  bills += 1;
  try {
    return await print();
  } finally {
    bills -= 1;
  }
}

/** Prints a bill when its printer is free; true when all copies came out. */
export const executeBillOnly = async (
  billParams: BillPrintParams,
  { interactive = true }: { interactive?: boolean } = {},
): Promise<boolean> => (await printBill(billParams, interactive)) === 'printed';

/** The same for callers that want to know whether the user has been told of a failure. */
export async function printBill(billParams: BillPrintParams, interactive: boolean): Promise<Outcome> {
  if (!isNativeAvailable()) return 'failed';
  return countedAsBill(async () => {
    const bill = billPaper(billParams);
    const refusal = needsPermission(bill.address) && (await askPermission(interactive));
    if (refusal) return refusal;
    const outcome = await printCopies(bill, interactive);
    if (outcome === 'printed') showToastSuccess({ title: 'Bill sent to printer' });
    return outcome;
  });
}

/**
 * Prints copies of a kitchen ticket until one fails. Resolves with the number that is still missing. `onTorn`: one has broken
 * off, so nobody knows how much of it is on paper.
 */
export function printTicketCopies(kot: KotPrintParams, copies: number, onTorn?: () => void): Promise<number> {
  const paper = kotPaper(kot);
  const print = async () => {
    const result = await paper.print();
    if (result.isTorn) onTorn?.();
    return result;
  };
  return printMissing({ ...paper, print }, copies);
}

/** Prints a kitchen ticket on one printer when its turn has come; true when all copies came out. */
export async function executeKotOnly(
  kotParams: KotPrintParams,
  { copies, interactive }: { copies?: number; interactive?: boolean } = {},
): Promise<boolean> {
  const isInteractive = interactive !== false;
  const kot = kotPaper(kotParams, { copies });
  if (!isNativeAvailable()) return false;
  if (needsPermission(kot.address) && (await askPermission(isInteractive))) return false;
  const outcome = await printCopies(kot, isInteractive);
  if (outcome === 'printed') showToastSuccess({ title: 'KOT sent to kitchen' });
  else void announceKotPrintFailed({ force: interactive === true });
  return outcome === 'printed';
}
