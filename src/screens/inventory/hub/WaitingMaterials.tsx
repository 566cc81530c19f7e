import { WaitingRows } from '@/components/WaitingRows';
import { exactStockAmount } from '@/domain/inventory/quantities';
import { readMaterial } from '@/domain/inventory/readMaterial';
import { materialDisplayName } from '@/domain/inventory/stockRules';
import { useWaitingNew } from '@/server/offline/waitingWrites';

export function WaitingMaterials() {
  const waiting = useWaitingNew('/raw-materials').map(readMaterial);
  const rows = waiting.map((material) => ({
    id: material._id,
    label: materialDisplayName(material),
    value: exactStockAmount(material.currentStock ?? 0, material.unit),
  }));
  return <WaitingRows rows={rows} />;
}
