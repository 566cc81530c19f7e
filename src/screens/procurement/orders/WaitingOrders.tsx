/*
 * Lists the new purchase orders that wait in the offline queue for '/purchases', and renders
 * nothing when none wait.
 */
import { WaitingRows } from '@/components/WaitingRows';
import { useVendors } from '@/domain/procurement/queries';
import { vendorDisplayName } from '@/domain/procurement/vendorNames';
import { useTranslation } from '@/i18n';
import { useWaitingNew } from '@/server/offline/waitingWrites';
import { textOf } from '@/utils/serverValues';

export function WaitingOrders() {
  const waiting = useWaitingNew('/purchases');
  return waiting.length > 0 ? <Waiting orders={waiting} /> : null;
}

/**
 * A component of its own so that the vendors are asked for only when there is an order to name.
 */
function Waiting({ orders }: { orders: ReturnType<typeof useWaitingNew> }) {
  const { t } = useTranslation();
  const vendors = useVendors();
  const rows = orders.map(({ id, vendorId, items }) => {
    // While the vendors are loading, or if the id is not among them, an empty name goes to
    // vendorDisplayName, which then settles the wording.
    const vendor = vendors.data?.find(({ _id }) => _id === vendorId);
    // The queued values are not trusted to have the right shape: anything but an array counts as 0
    // items.
    const count = Array.isArray(items) ? items.length : 0;
    return {
      id: textOf(id),
      label: vendorId ? vendorDisplayName(vendor ?? { name: '' }) : t.poNoVendor,
      value: `${count} ${t.poItemsLabel}`,
    };
  });
  return <WaitingRows rows={rows} />;
}
