import { create } from 'zustand';
import { uniformPrinterAddress } from '@/platform/printer/address';

/** How a printer answered when this device last wanted something of it. */
export interface PrinterAnswer {
  isReached: boolean;
  /** In milliseconds since the epoch. */
  at: number;
}

/** By address. Forgotten with the app: at the next start the printers are asked anew. */
const useAnswers = create<Record<string, PrinterAnswer>>()(() => ({}));

const keyOf = (address: string | null | undefined) => uniformPrinterAddress(address ?? '');

/** The bridge notes each connect, test and print here. */
export const notePrinterAnswer = (address: string, isReached: boolean): void =>
  useAnswers.setState({ [keyOf(address)]: { isReached, at: Date.now() } });

/** Undefined while the printer has not been asked since the start of the app. */
export const printerAnswerOf = (address: string | null | undefined): PrinterAnswer | undefined =>
  useAnswers.getState()[keyOf(address)];

/** The same for a screen, which is drawn anew with each answer. */
export const usePrinterAnswer = (address: string | null | undefined): PrinterAnswer | undefined =>
  useAnswers((answers) => answers[keyOf(address)]);
