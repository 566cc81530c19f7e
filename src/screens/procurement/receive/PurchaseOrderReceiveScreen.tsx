import { useRoute } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { Loaded } from '@/components/Loaded';
import { useRefetchOnReturn } from '@/components/useRefetchOnReturn';
import { useRawMaterials } from '@/domain/inventory/materials';
import { loadDeliveries } from '@/domain/procurement/deliveries';
import { usePurchaseOrder } from '@/domain/procurement/queries';
import { useTranslation } from '@/i18n';
import type { ScreenRoute } from '@/screens/routes';
import { ReceivingWorkspace } from './ReceivingWorkspace';
import { ReceivingWorkspaceSkeleton } from './ReceivingWorkspaceSkeleton';

/** Takes the goods of an order into stock, alone or with the vendor's bill. */
export function PurchaseOrderReceiveScreen() {
  const { t } = useTranslation();
  const { purchaseOrderId, mode = 'stock' } = useRoute<ScreenRoute<'PurchaseOrderReceive'>>().params;
  const order = usePurchaseOrder(purchaseOrderId);
  useRefetchOnReturn(order.refetch);
  const materials = useRawMaterials();
  // Somebody else may have received goods a moment ago. A read that is on its way will do.
  const { refetch } = order;
  useEffect(() => void refetch({ cancelRefetch: false }), [refetch]);
  const areDeliveriesKnown = useDeliveriesKnown();
  const hasFailed = order.isError && !order.data;
  const isReady = order.data && areDeliveriesKnown && (materials.data || materials.isError);
  if (!hasFailed && !isReady) return <ReceivingWorkspaceSkeleton label={t.poLoading} />;
  return (
    <Loaded load={order} loading={t.poLoading}>
      {(known) => (
        <ReceivingWorkspace
          order={known}
          // Without them the lines say what the order itself knows.
          materials={materials.data ?? []}
          startMode={mode}
          refetch={order.refetch}
        />
      )}
    </Loaded>
  );
}

/** The form begins with what the server has given back. */
function useDeliveriesKnown(): boolean {
  const [isKnown, setKnown] = useState(false);
  useEffect(() => {
    void loadDeliveries()
      .catch(() => undefined)
      .then(() => setKnown(true));
  }, []);
  return isKnown;
}
