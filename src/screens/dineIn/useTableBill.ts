import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useBusinessDayStore } from '@/domain/businessDay/businessDayStore';
import { isLocalPlaceholderOrderId } from '@/domain/orders/rules/cartLines';
import { type BillState, type Guest, generateTableBill, printTableBill } from './billAndCollect';

interface Bill {
  tableId: string;
  tableName: string;
  orderId: string | null;
  hasLines: boolean;
  printsBill: boolean;
  guest: Guest;
}

/** Completes the bill from the server when it comes into view, and prints it once. */
export function useTableBill(bill: Bill) {
  const { tableId, tableName, orderId, hasLines, printsBill, guest } = bill;
  const [state, setState] = useState<BillState | 'loading'>('loading');
  const hasPrinted = useRef(false);
  const loading = useRef(Promise.resolve());

  const complete = async () => {
    setState('loading');
    const { businessDate } = useBusinessDayStore.getState();
    setState(await generateTableBill({ tableId, tableName, businessDate }));
  };
  const load = () => {
    loading.current = complete();
  };
  const comeIntoView = useEffectEvent(load);
  useEffect(() => comeIntoView(), []);

  // Without an answer from the server ("queued") guests pay what this device knows. But if the server has refused the
  // order, there is no bill until it has accepted it.
  const isComplete =
    state !== 'loading' && hasLines && (state === 'queued' || !isLocalPlaceholderOrderId(orderId));
  const print = (when?: 'again') => {
    hasPrinted.current = true;
    void printTableBill({ tableId, tableName }, guest, when);
  };
  const printByItself = useEffectEvent(() => {
    if (printsBill && !hasPrinted.current) print();
  });
  useEffect(() => {
    if (isComplete) printByItself();
  }, [isComplete]);

  return {
    isLoading: state === 'loading',
    /** The table has no open order. */
    isNone: state === 'none',
    retry: load,
    /** Resolves when the bill includes what other devices have added, after 4 s at most. */
    whenLoaded: () => loading.current,
    /** Prints the bill once more. If it is still loading, it prints as soon as it is complete. */
    printAgain() {
      hasPrinted.current = false;
      if (isComplete) print('again');
    },
  };
}
