/*
 * Puts the order of kitchen ticket and bill into words: two short summaries of the print settings,
 * and the list of steps that shows how far one sale's printing has come. Nothing here prints or
 * keeps state; the results follow from the arguments alone.
 */
import type { SalePrints } from '@/domain/checkout/salePapers';
import type { PosSettings } from '@/domain/settings/posSettingsStore';

/** Which paper is printed first, and the pause between them. */
export type PrintOrder = Pick<PosSettings, 'printKotBeforeBill' | 'kotBillDelaySeconds'>;

export const shortPrintOrder = ({ printKotBeforeBill, kotBillDelaySeconds }: PrintOrder) =>
  `${printKotBeforeBill ? 'Kitchen' : 'Bill'} first · ${kotBillDelaySeconds}s`;

export const fullPrintOrder = ({ printKotBeforeBill, kotBillDelaySeconds }: PrintOrder) =>
  `${printKotBeforeBill ? 'Kitchen first · Bill' : 'Bill first · KOT'} after ${kotBillDelaySeconds}s`;

const STAGES = { KOT: 'kot', Bill: 'bill' } as const;

export interface PrintStep {
  label: string;
  state: 'done' | 'now' | 'next';
}

export function printSteps({ papers, stage }: SalePrints, kotBillDelaySeconds: number): PrintStep[] {
  // A wait goes in front of each paper but the first: KOT and Bill give three steps, a single
  // paper gives one and no wait.
  const steps = papers.flatMap((paper, place) => {
    const step = { label: paper, stage: STAGES[paper] };
    return place === 0 ? [step] : [{ label: `Wait ${kotBillDelaySeconds}s`, stage: 'waiting' }, step];
  });
  // A finished sale points past the last step: with three steps `current` is 3, so all of them
  // read done. A stage that matches no step gives -1, and then all of them read next.
  const current = stage === 'done' ? steps.length : steps.findIndex((step) => step.stage === stage);
  return steps.map(({ label }, place) => ({
    label,
    state: place < current ? 'done' : place === current ? 'now' : 'next',
  }));
}
