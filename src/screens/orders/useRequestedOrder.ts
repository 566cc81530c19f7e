import { useIsFocused } from '@react-navigation/native';
import { useEffect } from 'react';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { showToastFailure } from '@/domain/notifications/toastStore';
import { orderAPI } from '@/domain/orders/api';
import { readOrder } from '@/domain/orders/replies';
import type { PosOrder } from '@/domain/orders/types';
import { currentTexts } from '@/i18n';
import { useFreshQuery } from '@/server/cache/useFreshQuery';
import { entityId } from '@/utils/ids';

/**
 * Opens the order that a tapped notification is about. If it isn't in the list (after a cold start, or because it is
 * too old for the chosen hours), it is loaded by itself.
 */
export function useRequestedOrder(
  orders: readonly PosOrder[],
  onRequest: (order: PosOrder | undefined) => void,
): void {
  const isFocused = useIsFocused();
  const request = usePosUiStore(({ pendingQrOrdersNav }) => pendingQrOrdersNav);
  const orderId = (isFocused && request?.orderId) || '';
  const listed = orderId ? orders.find((order) => entityId(order) === orderId) : undefined;
  const { data: fetched, isError } = useFreshQuery({
    queryKey: ['order', orderId],
    queryFn: async () => readOrder((await orderAPI.getOrder(orderId)).data),
    enabled: orderId !== '' && !listed,
  });

  const order = listed ?? fetched ?? undefined;
  const isAnswered = !!request && isFocused && (!orderId || !!order || fetched === null || isError);
  useEffect(() => {
    if (!isAnswered) return;
    usePosUiStore.getState().clearPendingQrOrdersNav();
    if (orderId && !order) showToastFailure({ title: currentTexts().loadFailed });
    onRequest(order);
  }, [isAnswered, orderId, order, onRequest]);
}
