import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { formatInr } from '@/domain/procurement/amounts';
import { useTranslation } from '@/i18n';
import { useWaitingNew } from '@/server/offline/waitingWrites';
import { isRecord, textOf } from '@/utils/serverValues';

/** Bills that the server doesn't have yet: nobody sees them in the list, and would write them once more. */
export function WaitingBills({ onDelivered }: { onDelivered: () => unknown }) {
  const { t } = useTranslation();
  const waiting = useWaitingNew('/purchase-entries', () => void onDelivered());
  if (waiting.length === 0) return null;
  return (
    <RowGroup title={t.menuWaiting}>
      {waiting.map(({ id, supplierName, summary }) => (
        <Row
          key={textOf(id)}
          icon="cloud-upload-outline"
          label={textOf(supplierName) || 'Supplier'}
          value={`₹${formatInr(isRecord(summary) ? summary.grandTotal : 0)}`}
        />
      ))}
    </RowGroup>
  );
}
