import { useState } from 'react';
import type { PosOrder } from '@/domain/orders/types';
import { entityId } from '@/utils/ids';

/** The orders that are marked for a change of many. */
export function useSelection(rows: readonly PosOrder[]) {
  const [isSelecting, setSelecting] = useState(false);
  /** By id, as they were when they were marked: a filter may have taken them out of the list since. */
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
    /** What failed stays marked. */
    finish(failedIds: readonly string[]): void {
      setMarked(new Map([...marked].filter(([id]) => failedIds.includes(id))));
      setSelecting(failedIds.length > 0);
    },
  };
}

export type Selection = ReturnType<typeof useSelection>;
