import { useMemo, useState, useTransition } from 'react';
import { exactNumber } from '@/domain/inventory/quantities';
import type { RawMaterial } from '@/domain/inventory/types';
import { type BillHead, billSummary } from '@/domain/procurement/billForm';
import { countedIn } from '@/domain/procurement/deliveries';
import type { PurchaseOrder } from '@/domain/procurement/types';
import { billLineOf, receivingLines, type TypedLine, typedBefore, withTyped } from './typedGoods';
import type { OrderInView } from './useOrderInView';

export type TypedGoods = ReturnType<typeof useTypedGoods>;

/** What the user types of goods and bill, and what it comes to. */
export function useTypedGoods(
  { order, goodsIn, delivery, isSaved }: OrderInView,
  materials: readonly RawMaterial[],
) {
  const [typed, setTyped] = useState(() => typedBefore(delivery));
  const [isFilling, startFilling] = useTransition();

  // The earlier delivery is gone: it was sent or given up on another screen. Forget its goods, or they are saved again.
  const [knownId, setKnownId] = useState(delivery?.id);
  if (!isSaved && delivery?.id !== knownId) {
    setKnownId(delivery?.id);
    if (!delivery) setTyped(typedBefore(undefined));
  }

  // These stay the same objects while something is typed: else all thirty cards are drawn anew with each letter.
  const known = useMemo(() => receivingLines(order, materials, goodsIn), [order, materials, goodsIn]);
  const lines = known.map((line) => withTyped(line, typed.lines[line.ingredientId], goodsIn !== undefined));
  const priced = lines.map((line) => billLineOf(line, typed.bill));

  const changeLine = (ingredientId: string, part: TypedLine) =>
    setTyped((before) => ({
      ...before,
      countedAt: before.countedAt ?? countedIn(order),
      lines: { ...before.lines, [ingredientId]: { ...before.lines[ingredientId], ...part } },
    }));
  return {
    typed,
    /** The lines without what was typed. */
    known,
    lines,
    priced,
    summary: billSummary(priced, typed.bill),
    changeLine,
    changeBill: (part: Partial<BillHead>) =>
      setTyped((before) => ({ ...before, bill: { ...before.bill, ...part } })),
    /** Not all lines have their quantity yet. A save now would leave out the others. */
    isFilling,
    // As a transition, since thirty cards change at once: the button answers before they are drawn.
    receiveAll: () =>
      startFilling(() => {
        for (const { ingredientId, remaining } of lines) {
          changeLine(ingredientId, { receivedQty: remaining > 0 ? exactNumber(remaining) : '' });
        }
      }),
    /** From now on, only goods that others receive after these figures are asked about before a save. */
    countFrom: (newest: PurchaseOrder | undefined) =>
      setTyped((before) => ({ ...before, countedAt: newest && countedIn(newest) })),
  };
}
