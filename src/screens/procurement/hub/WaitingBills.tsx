/*
 * Lists new purchase bills still waiting to be sent to the server, with supplier and total.
 */
import { WaitingRows } from '@/components/WaitingRows';
import { formatInr } from '@/domain/procurement/amounts';
import { useWaitingNew } from '@/server/offline/waitingWrites';
import { isRecord, textOf } from '@/utils/serverValues';

export function WaitingBills() {
  const waiting = useWaitingNew('/purchase-entries');
  // Waiting values are untyped, so each is checked first: without a summary record the total shown
  // is that of 0.
  const rows = waiting.map(({ id, supplierName, summary }) => ({
    id: textOf(id),
    label: textOf(supplierName) || 'Supplier',
    value: `₹${formatInr(isRecord(summary) ? summary.grandTotal : 0)}`,
  }));
  return <WaitingRows rows={rows} />;
}
