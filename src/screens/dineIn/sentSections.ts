import { dineInLineKey, mergeDineInCartLines } from '@/domain/orders/rules/cartLines';
import type { CartLine } from '@/domain/orders/types';
import { qrOrderSegmentsFromOrder } from '@/domain/printing/tickets';
import type { TableOrderRow } from '@/domain/tables/dineIn/dineInTypes';
import type { AppLanguage } from '@/i18n';

export interface SentSection {
  kind: 'sent' | 'initial' | 'addon';
  title: string;
  /** What still has to happen to it. */
  badge?: string;
  lines: CartLine[];
}

const sent = (lines: CartLine[]): SentSection => ({
  kind: 'sent',
  title: `Sent to kitchen (${lines.length})`,
  lines,
});

/** What is left of the lines; null when the others name more than there is. */
function without(lines: readonly CartLine[], others: readonly CartLine[]): CartLine[] | null {
  const taken = new Map(others.map((line) => [dineInLineKey(line), line.quantity]));
  const rest = lines.flatMap((line) => {
    const quantity = line.quantity - (taken.get(dineInLineKey(line)) ?? 0);
    if (quantity >= 0) taken.delete(dineInLineKey(line));
    return quantity > 0 ? [{ ...line, quantity }] : [];
  });
  return taken.size > 0 ? null : rest;
}

/**
 * What the kitchen has, told apart by what guests sent from their phones in which turn. Lines that staff added are in none of
 * the guests' turns, and a change that staff accepted changes the order but not the turns: the sections add up to the bill
 * all the same, and only what waits for staff comes on top.
 */
export function sentSections(
  { sentItems, qrOrderSegments }: Pick<TableOrderRow, 'sentItems' | 'qrOrderSegments'>,
  language: AppLanguage,
): SentSection[] {
  const turns = qrOrderSegmentsFromOrder({ qrOrderSegments }, language).map((turn) => ({
    kind: turn.kind,
    title: turn.title,
    badge: turn.subtitle,
    lines: mergeDineInCartLines(turn.items),
    isWaiting: turn.pendingAccept,
  }));
  const ordered = mergeDineInCartLines(sentItems);
  const accepted = turns.filter(({ isWaiting }) => !isWaiting).flatMap(({ lines }) => lines);
  const rest = without(ordered, mergeDineInCartLines(accepted));
  if (rest === null) return [sent(ordered), ...turns.filter(({ isWaiting }) => isWaiting)];
  return rest.length > 0 ? [...turns, sent(rest)] : turns;
}
