import { dineInLineKey, mergeDineInCartLines } from '@/domain/orders/rules/cartLines';
import type { CartLine } from '@/domain/orders/types';
import { qrOrderSegmentsFromOrder } from '@/domain/printing/tickets';
import type { TableOrderRow } from '@/domain/tables/dineIn/dineInTypes';
import type { AppLanguage } from '@/i18n';

interface SentSection {
  kind: 'sent' | 'initial' | 'addon';
  title: string;
  /** Says what staff still have to do about it. */
  badge?: string;
  lines: CartLine[];
}

const sent = (lines: CartLine[]): SentSection => ({
  kind: 'sent',
  title: `Sent to kitchen (${lines.length})`,
  lines,
});

/** Takes the quantities of `others` away from `lines`. Null if `others` has more than there is. */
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
 * What the kitchen has, with a section for each time that guests ordered from their phones. Lines that staff have
 * added belong to none of these. A change that staff have accepted changes the order, but not the guests' sections.
 * In both cases the sections still add up to the bill; only what waits for staff comes on top.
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
