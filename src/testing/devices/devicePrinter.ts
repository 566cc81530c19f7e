/*
 * Turns a print call into a step named after its kind, such as "print KOT", and keeps the paper in
 * `around`. The paper stays hidden until the reply has come back to the app.
 */
import type { PrinterModule } from '@/platform/printer/types';
import type { AppLife } from './appLife';
import type { Device } from './device';
import type { Paper, Surroundings } from './surroundings';

/** Keeps bills and tickets in `surroundings` instead of printing them. */
export function devicePrinter(device: Device, around: Surroundings, life: AppLife) {
  async function print<Content>(name: string, content: Content, papers: Paper<Content>[]) {
    let paper: Paper<Content> | undefined;
    const { reply } = life.ask(`print ${name}`, async () => {
      paper = { ...content, device, atMs: around.nowMs, isHidden: true };
      papers.push(paper);
      return paper;
    });
    // If `paper` is still unset, the failure came before printing and the error's second argument
    // is true; if only the reply was lost, it is false.
    const printed = await reply.catch(() => {
      throw new device.app.PrinterError('The printer has gone', !paper);
    });
    printed.isHidden = false;
    return { success: true };
  }

  return {
    printKOT: (kot) => print('KOT', kot, around.tickets),
    printBill: (bill) => print('bill', bill, around.bills),
    connect: () => life.wait('connect', () => undefined),
  } satisfies Partial<PrinterModule>;
}
