import { useEffect } from 'react';
import { appState } from '@/platform/appState';
import { usePrinterAnswer } from './answers';
import { isNativeAvailable, onBtPrinterReconnect } from './bridge';
import { askPrinter } from './connection';

/** Whether a printer can be reached: it is asked when the screen opens, and when the app comes back to the front. */
export function useAskedPrinter(address: string): {
  isReached: boolean;
  /** It has not answered yet, nor failed to. */
  isAwaited: boolean;
} {
  const answer = usePrinterAnswer(address);
  useEffect(() => {
    const ask = () => void askPrinter(address);
    ask();
    const reconnected = onBtPrinterReconnect(ask);
    const stop = appState.subscribe((state) => {
      if (state === 'active') ask();
    });
    return () => {
      reconnected.remove();
      stop();
    };
  }, [address]);
  return {
    isReached: answer?.isReached === true,
    isAwaited: address !== '' && isNativeAvailable() && !answer,
  };
}
