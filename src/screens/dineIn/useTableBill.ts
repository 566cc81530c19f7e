import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useBusinessDayStore } from '@/domain/businessDay/businessDayStore';
import { isLocalPlaceholderOrderId } from '@/domain/orders/rules/cartLines';
import { type BillState, type Guest, generateTableBill, printTableBill } from './billAndCollect';

interface Bill {
  tableId: string;
  tableName: string;
  orderId: string | null;
  isShown: boolean;
  printsBill: boolean;
  guest: Guest;
}

/** Completes the bill when it comes into view, and prints it once. */
export function useTableBill({ tableId, tableName, orderId, isShown, printsBill, guest }: Bill) {
  const [state, setState] = useState<BillState | 'loading'>('loading');
  const hasPrinted = useRef(false);

  const load = async () => {
    setState('loading');
    const { businessDate } = useBusinessDayStore.getState();
    setState(await generateTableBill({ tableId, tableName, businessDate }));
  };
  const comeIntoView = useEffectEvent(() => void load());
  useEffect(() => {
    if (isShown) comeIntoView();
  }, [isShown]);

  // What waited for a network is complete as soon as the server has it.
  const isComplete = state === 'ready' || (state === 'queued' && !isLocalPlaceholderOrderId(orderId));
  const print = () => {
    hasPrinted.current = true;
    void printTableBill({ tableId, tableName }, guest);
  };
  const printByItself = useEffectEvent(() => {
    if (printsBill && !hasPrinted.current) print();
  });
  useEffect(() => {
    if (isShown && isComplete) printByItself();
  }, [isShown, isComplete]);

  return {
    isLoading: state === 'loading',
    /** The table has no open order. */
    isNone: state === 'none',
    retry: () => void load(),
    /** Prints once more; a bill that is still being completed prints when it is. */
    printAgain() {
      hasPrinted.current = false;
      if (isComplete) print();
    },
  };
}
