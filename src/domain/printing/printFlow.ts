import { showToastSuccess } from '@/domain/notifications/toastStore';
import { isNativeAvailable, PrinterBridge } from '@/domain/printers/bridge';
import { checkPermission, ensurePermission } from '@/domain/printers/permission';
import type { BillPrintParams, KotPrintParams } from '@/domain/printers/types';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { announceKotPrintFailed } from '@/domain/voice/kotPrintFailed';
import { dialogs } from '@/platform/dialogs';
import { isTcpPrinterAddress } from '@/platform/printer/address';
import { pause } from '@/utils/pause';
import { workQueues } from '@/utils/workQueues';
import { countAsRunning, isPrintJobActive } from './printTurns';

export { isBillPrintBlocked, isPrintJobActive, printWhenIdle } from './printTurns';

export type PrintStage = 'kot' | 'bill' | 'waiting' | 'done';

export interface CounterPrintRequest {
  wantBill: boolean;
  wantKot: boolean;
  billParams: BillPrintParams | null;
  kotParams: KotPrintParams | null;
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
  address: string;
  copies: number;
  print(): Promise<{ success: boolean }>;
}

const billPaper = (bill: BillPrintParams): Paper => ({
  kind: 'Bill',
  address: bill.address,
  copies: usePosSettingsStore.getState().billCopies,
  print: () => PrinterBridge.printBill(bill),
});

const kotPaper = (kot: KotPrintParams, copies = usePosSettingsStore.getState().kotCopies): Paper => ({
  kind: 'KOT',
  address: kot.address,
  copies,
  print: () => PrinterBridge.printKOT(kot),
});

const RETRY_HINTS = {
  Bill: 'Printer reported failure. Retry only if nothing printed (retry regenerates the receipt).',
  KOT: 'Kitchen printer reported failure. Retry only if nothing printed (retry regenerates the ticket).',
};

async function wantsRetry(kind: Paper['kind']): Promise<boolean> {
  const buttons = [{ text: 'Skip', style: 'cancel' }, { text: 'Retry' }] as const;
  return (await dialogs.choose(`${kind} print failed`, RETRY_HINTS[kind], buttons)) === 1;
}

/** "told": it isn't on paper, and the user knows why. */
type Outcome = 'printed' | 'told' | 'failed';

/** Prints copies until one fails. Resolves with the number that is still missing. */
async function printMissing({ print }: Paper, copies: number): Promise<number> {
  let missing = copies;
  while (missing > 0 && (await print()).success) missing -= 1;
  return missing;
}

type Turn = (print: () => Promise<number>) => Promise<number>;

/**
 * Each copy has a second try when somebody is there to ask for it. The first copy that fails is the last. A question
 * that waits for its answer is nobody's turn.
 */
async function printCopies(
  paper: Paper,
  interactive: boolean,
  inTurn: Turn = (printNow) => printNow(),
): Promise<Outcome> {
  let missing = Math.max(1, Math.floor(paper.copies) || 1);
  for (let isSecondTry = false; ; isSecondTry = true) {
    const wanted = missing;
    missing = await inTurn(() => printMissing(paper, wanted));
    if (missing === 0) return 'printed';
    if (!interactive || (isSecondTry && missing === wanted)) return 'failed';
    if (!(await wantsRetry(paper.kind))) return 'told';
  }
}

/** Printers in the network need no permission. */
const needsPermission = ({ address }: Paper) => !isTcpPrinterAddress(address);

/** With somebody there, a refusal is explained to him. */
async function askPermission(interactive: boolean): Promise<Outcome | null> {
  if (interactive) return (await ensurePermission()) ? null : 'told';
  return (await checkPermission()) ? null : 'failed';
}

/** For whoever waits for a paper and would otherwise hear nothing. */
export function tellNotPrinted(kind: Paper['kind']): void {
  const printer = kind === 'Bill' ? 'billing' : 'kitchen';
  void dialogs.alert(`${kind} not printed`, `Check the ${printer} printer, then print it again.`);
}

/**
 * Prints a counter sale's ticket and bill in the order of the settings. Refuses while anything else prints: start it
 * through `printWhenIdle`.
 */
export async function executeCounterPrintFlow(request: CounterPrintRequest): Promise<CounterPrintResult> {
  const { wantBill, wantKot, billParams, kotParams, interactive = true, onStage, onPrinted } = request;
  if (isPrintJobActive() || !isNativeAvailable()) return { billOk: false, kotOk: false };

  return countAsRunning(async () => {
    const { kotBillDelaySeconds, printKotBeforeBill } = usePosSettingsStore.getState();
    const papers: Paper[] = [];
    if (wantKot && kotParams) papers.push(kotPaper(kotParams));
    if (wantBill && billParams) papers.push(billPaper(billParams));
    if (printKotBeforeBill === false) papers.reverse();

    const refusal = papers.some(needsPermission) ? await askPermission(interactive) : null;
    const outcomes: Partial<Record<Paper['kind'], Outcome>> = {};
    let hasBegun = false;
    for (const paper of papers) {
      const { kind } = paper;
      if (refusal && needsPermission(paper)) {
        outcomes[kind] = refusal;
        continue;
      }
      if (hasBegun) {
        onStage?.('waiting');
        await pause(Math.max(0, Number(kotBillDelaySeconds) || 0) * 1_000);
      }
      hasBegun = true;
      onStage?.(kind === 'KOT' ? 'kot' : 'bill');
      outcomes[kind] = await printCopies(paper, interactive);
      if (outcomes[kind] === 'printed') {
        onPrinted?.(kind);
        showToastSuccess({ title: kind === 'KOT' ? 'KOT sent to kitchen' : 'Bill printed' });
      } else if (kind === 'KOT') {
        void announceKotPrintFailed({ force: interactive });
      }
    }
    onStage?.('done');
    for (const { kind } of papers) if (outcomes[kind] === 'failed') tellNotPrinted(kind);
    const { Bill = 'printed', KOT = 'printed' } = outcomes;
    return { billOk: Bill === 'printed', kotOk: KOT === 'printed' };
  });
}

/** Prints a bill; true when all copies came out. Refuses while anything else prints: see `printWhenIdle`. */
export const executeBillOnly = async (
  billParams: BillPrintParams,
  { interactive = true }: { interactive?: boolean } = {},
): Promise<boolean> => (await printBill(billParams, interactive)) === 'printed';

/** The same for callers that want to know whether the user has been told of a failure. */
export async function printBill(billParams: BillPrintParams, interactive: boolean): Promise<Outcome> {
  if (isPrintJobActive() || !isNativeAvailable()) return 'failed';
  return countAsRunning(async () => {
    const bill = billPaper(billParams);
    const refusal = needsPermission(bill) && (await askPermission(interactive));
    if (refusal) return refusal;
    const outcome = await printCopies(bill, interactive);
    if (outcome === 'printed') showToastSuccess({ title: 'Bill sent to printer' });
    return outcome;
  });
}

/** The tickets of one printer come out in the order in which they were sent. */
const inPrintersTurn = workQueues();

const inTurnOf =
  ({ address }: Paper): Turn =>
  (print) =>
    inPrintersTurn(address, () => countAsRunning(print));

/**
 * Prints copies of a kitchen ticket in its printer's turn, until one fails. Resolves with the number that is still missing.
 * `isWanted` is asked when the turn has come.
 */
export function printTicketCopies(
  kot: KotPrintParams,
  copies: number,
  isWanted: () => boolean,
): Promise<number> {
  const paper = kotPaper(kot, copies);
  return inTurnOf(paper)(async () => (isWanted() ? printMissing(paper, copies) : copies));
}

/** Prints a kitchen ticket on one printer when its turn has come; true when all copies came out. */
export async function executeKotOnly(
  kotParams: KotPrintParams,
  { copies, interactive }: { copies?: number; interactive?: boolean } = {},
): Promise<boolean> {
  const isInteractive = interactive !== false;
  const kot = kotPaper(kotParams, copies);
  if (!isNativeAvailable()) return false;
  if (needsPermission(kot) && (await askPermission(isInteractive))) return false;
  const outcome = await printCopies(kot, isInteractive, inTurnOf(kot));
  if (outcome === 'printed') showToastSuccess({ title: 'KOT sent to kitchen' });
  else void announceKotPrintFailed({ force: interactive === true });
  return outcome === 'printed';
}
