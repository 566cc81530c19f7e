import type { PrintAnswer } from './types';

/*
 * The life of a ticket on one device. `guardedPrint` walks down this road; every way off it is one of the outcomes below.
 *
 *    no record, FAILED, or PRINTING for more than 90 s
 *      │  the settings let this device print it ············· else notForThisDevice, notAllowed
 *      │  it isn't printed yet, and nobody here is at it ···· else printedBefore, underWay
 *      │  it has lines, and there is a printer ·············· else nothingToPrint, noPrinter
 *      │  no other device is to print its dishes there ······ else sendersTurn, unread: FAILED
 *      │  the server gives it to this device ················ else claimedElsewhere, unanswered, overdue: FAILED
 *      │  something is left of it ··························· else settled: FAILED
 *      │  its dishes haven't come out there ················· else isOut: FAILED
 *    PRINTING
 *      │  a printer takes it in one of three tries ·········· else notTaken, broken: FAILED
 *    PRINTED, for good: printed
 *
 * The record is kept on the device (`localPrintStore`), so the road goes on where it ended when the app died.
 */
export interface Outcome {
  answer: PrintAnswer;
  /** The record becomes FAILED, for this reason. */
  failure?: string;
  /** This device had the claim; others may have it now. */
  handsBack?: true;
  /** Nobody has to print it any more. */
  isNeedless?: true;
  /** Staff are told why. */
  alert?: string;
}

export const OUTCOMES = {
  notForThisDevice: { answer: 'skipped' },
  /** Staff asked for it, but KOT printing is off. */
  notAllowed: { answer: 'failed' },
  underWay: { answer: 'skipped' },
  printedBefore: { answer: 'printed' },
  nothingToPrint: { answer: 'failed', alert: 'No printable KOT items were found.' },
  noPrinter: { answer: 'failed' },
  /** The device that sent the dishes is about to print them on the same printer. */
  sendersTurn: { answer: 'skipped', failure: 'senders_turn' },
  /** Whether that is so isn't known yet. */
  unread: { answer: 'skipped', failure: 'senders_turn' },
  /** Its dishes are on another ticket of this printer. */
  isOut: { answer: 'skipped', failure: 'backend_claim_lost', isNeedless: true },
  /** The server has given it to another device. */
  claimedElsewhere: { answer: 'skipped', failure: 'backend_claim_lost' },
  /** Others have it or its dishes by now, or nobody can tell. */
  settled: { answer: 'skipped', failure: 'backend_claim_lost' },
  /** The server could not be asked. */
  unanswered: { answer: 'skipped', failure: 'backend_claim_lost' },
  /** The same for a ticket that has waited for too long: staff have to know that the server's silence holds it up. */
  overdue: {
    answer: 'skipped',
    failure: 'backend_claim_lost',
    alert: 'The server does not answer, so this device cannot tell whether another one prints it.',
  },
  notTaken: {
    answer: 'failed',
    failure: 'bluetooth_print_failed',
    handsBack: true,
    alert: 'Bluetooth print failed. Printer may be disconnected, off, or out of range.',
  },
  /** Something failed that never should. The record keeps the error's message. */
  broken: { answer: 'failed', failure: 'print_exception', handsBack: true },
  printed: { answer: 'printed' },
} as const satisfies Record<string, Outcome>;
