import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { canTakeBack } from '@/domain/procurement/deliveries';
import { isOpenOrder } from '@/domain/procurement/orderLabels';
import type { PurchaseOrder } from '@/domain/procurement/types';
import { useOwnDeliveries } from '@/domain/procurement/useDeliveries';
import { currentTexts } from '@/i18n/currentTexts';
import { dialogs } from '@/platform/dialogs';
import type { AppStackParamList } from '@/screens/routes';

type Navigation = Pick<NavigationProp<AppStackParamList>, 'navigate'>;

/** Asks whether the bill came with the goods, and goes to where they are received. */
export async function promptPurchaseOrderReceive(navigation: Navigation, purchaseOrderId: string) {
  const t = currentTexts();
  const choice = await dialogs.choose(t.poReceiveRecordTitle, t.poReceiveRecordSub, [
    { text: t.cancel, style: 'cancel' },
    { text: t.poReceiveModeStock },
    { text: t.poReceiveModeBill },
  ]);
  const mode = ([undefined, 'stock', 'bill'] as const)[choice];
  if (mode) navigation.navigate('PurchaseOrderReceive', { purchaseOrderId, mode });
}

/**
 * Of an order: whether its goods can be received now ("open"), are on their way to the server ("waits"), or are all there
 * ("closed"). What the server has given back can be received again, and what it fails to take can be taken back there.
 */
export function useReceiveButton() {
  const navigation = useNavigation();
  const deliveries = useOwnDeliveries();
  const deliveryOf = ({ _id }: PurchaseOrder) => deliveries.find(({ orderId }) => orderId === _id);
  return {
    stateOf: (order: PurchaseOrder): 'open' | 'waits' | 'closed' => {
      const delivery = deliveryOf(order);
      if (delivery) return delivery.refused === null && !canTakeBack(delivery) ? 'waits' : 'open';
      return isOpenOrder(order) ? 'open' : 'closed';
    },
    /** Why the server has refused the last delivery. */
    refusalOf: (order: PurchaseOrder) => deliveryOf(order)?.refused ?? null,
    receive: (order: PurchaseOrder) => {
      const purchaseOrderId = order._id;
      const delivery = deliveryOf(order);
      // Only the bill is missing, or nothing can be done there but to take the delivery back.
      if (delivery && (delivery.goodsInAt != null || canTakeBack(delivery))) {
        const mode = delivery.bill ? 'bill' : 'stock';
        navigation.navigate('PurchaseOrderReceive', { purchaseOrderId, mode });
      } else void promptPurchaseOrderReceive(navigation, purchaseOrderId);
    },
  };
}
