import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { exactStockAmount } from '@/domain/inventory/quantities';
import { readMaterial } from '@/domain/inventory/readMaterial';
import { refreshStock } from '@/domain/inventory/refreshStock';
import { materialDisplayName } from '@/domain/inventory/stockRules';
import { useTranslation } from '@/i18n';
import { useWaitingNew } from '@/server/offline/waitingWrites';

/** New ingredients that the server doesn't have yet. Nobody sees them in the list, and would add them once more. */
export function WaitingMaterials() {
  const { t } = useTranslation();
  const waiting = useWaitingNew('/raw-materials', refreshStock).map(readMaterial);
  if (waiting.length === 0) return null;
  return (
    <RowGroup title={t.menuWaiting}>
      {waiting.map((material) => (
        <Row
          key={material._id}
          icon="cloud-upload-outline"
          label={materialDisplayName(material)}
          value={exactStockAmount(material.currentStock ?? 0, material.unit)}
        />
      ))}
    </RowGroup>
  );
}
