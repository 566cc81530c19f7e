import { useEffect, useState } from 'react';
import { PrinterBridge, type PrinterQueueStatus } from './bridge';

/** What this device's printers have to do at the moment. */
export function useQueueStatus(): Required<PrinterQueueStatus> {
  const [status, setStatus] = useState({ busy: false, outstanding: 0 });
  useEffect(() => {
    let isNews = false;
    const subscription = PrinterBridge.onQueueStatus((news) => {
      isNews = true;
      setStatus((last) => ({ ...last, ...news }));
    });
    // Events tell only of changes: what has waited since before has to be asked for.
    PrinterBridge.getPoolStatus().then(
      ({ queueBusy, queueOutstanding }) => {
        if (!isNews) setStatus({ busy: queueBusy, outstanding: queueOutstanding });
      },
      () => undefined,
    );
    return () => {
      isNews = true;
      subscription.remove();
    };
  }, []);
  return status;
}
