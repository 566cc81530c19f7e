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
  // The order may be cached, and somebody else may have received its goods a moment ago.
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
          // They only add names and units that the order may lack.
          materials={materials.data ?? []}
          startMode={mode}
          refetch={order.refetch}
        />
      )}
    </Loaded>
  );
}

/** The form must wait for them: it begins with what was typed for a delivery that the server has refused. */
function useDeliveriesKnown(): boolean {
  const [isKnown, setKnown] = useState(false);
  useEffect(() => {
    void loadDeliveries()
      .catch(() => undefined)
      .then(() => setKnown(true));
  }, []);
  return isKnown;
}
