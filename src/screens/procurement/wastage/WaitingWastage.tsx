/*
 * Shows the offline queue's waste records as rows. Queued stock adjustments are filtered down to
 * waste, then joined with the loaded ingredients for a name and a unit.
 */
import { WaitingRows } from '@/components/WaitingRows';
import { useRawMaterials } from '@/domain/inventory/materials';
import { exactStockAmount } from '@/domain/inventory/quantities';
import { materialDisplayName } from '@/domain/inventory/stockRules';
import { useWaitingNew } from '@/server/offline/waitingWrites';
import { textOf } from '@/utils/serverValues';
import { WASTAGE_REASONS } from './reasons';

const ADJUSTMENT = /^\/raw-materials\/([^/]+)\/adjust-stock$/;

/** Waste that waits for the network. If the list didn't show it, staff would record it a second time. */
export function WaitingWastage() {
  const { data: materials = [] } = useRawMaterials();
  // A reduction counts as waste when the text before its first colon is a known reason, so
  // 'Expired: fridge off' passes.
  const waiting = useWaitingNew(ADJUSTMENT).filter(
    ({ type, reason }) =>
      type === 'reduce' && WASTAGE_REASONS.some((one) => textOf(reason).split(':')[0] === one),
  );
  const rows = waiting.map(({ id, url, quantity, unit, reason }) => {
    // The id is taken from the URL as it was encoded there, hence the decoding before the lookup.
    const [, materialId = ''] = textOf(url).match(ADJUSTMENT) ?? [];
    const material = materials.find(({ _id }) => _id === decodeURIComponent(materialId));
    return {
      id: textOf(id),
      label: materialDisplayName(material) || 'Ingredient',
      hint: textOf(reason),
      value: exactStockAmount(Number(quantity), textOf(unit ?? material?.unit)),
    };
  });
  return <WaitingRows rows={rows} />;
}
