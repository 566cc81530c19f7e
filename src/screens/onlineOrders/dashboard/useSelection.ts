import { useState } from 'react';
import type { PosOrder } from '@/domain/orders/types';
import { entityId } from '@/utils/ids';

/** The orders that are selected for a change of several. */
export function useSelection(rows: readonly PosOrder[]) {
  const [isSelecting, setSelecting] = useState(false);
  /** By id, with the order as it was when it was selected: a filter may have removed it from the list since. */
  const [marked, setMarked] = useState<ReadonlyMap<string, PosOrder>>(new Map());
  const toggle = (order: PosOrder) =>
    setMarked((before) => {
      const next = new Map(before);
      if (!next.delete(entityId(order))) next.set(entityId(order), order);
      return next;
    });
  return {
    isSelecting,
    switchSelecting: () => setSelecting(!isSelecting),
    isMarked: (order: PosOrder) => marked.has(entityId(order)),
    toggle,
    orders: [...marked].map(([id, order]) => rows.find((row) => entityId(row) === id) ?? order),
    /** Orders that could not be changed stay selected. */
    finish(failedIds: readonly string[]): void {
      setMarked(new Map([...marked].filter(([id]) => failedIds.includes(id))));
      setSelecting(failedIds.length > 0);
    },
  };
}

export type Selection = ReturnType<typeof useSelection>;
