/*
 * Offers one button for all waiting orders and sends them through `useBulkChange`. Whether it is
 * offered depends on the counts, but what it sends is the loaded rows that wait.
 */
import { useSteadyTaps } from '@/components/SteadyTaps';
import { useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { isSecondTap } from '@/platform/secondTap';
import { useBulkChange } from './useBulkChange';
import type { OnlineOrders } from './useOnlineOrders';

export interface AcceptAll {
  label: string;
  isBusy: boolean;
  onPress: () => void;
}

/** The button that accepts all waiting orders in the list. Undefined if there are none. */
export function useAcceptAll({ waiting, rows, total, counts, load }: OnlineOrders): AcceptAll | undefined {
  const { t } = useTranslation();
  const { busy, change } = useBulkChange();
  // The counts can arrive before the list. If the list failed and left no data, the button goes;
  // with earlier data it stays.
  const isOffered = counts.new > 0 && (!!load.data || !load.isError);
  const steady = useSteadyTaps(String(isOffered));
  if (!isOffered) return undefined;
  const acceptAll = () => {
    if (isSecondTap()) return;
    // The count may be above zero while no loaded row waits, so an empty change is answered here.
    if (waiting.length === 0) {
      void dialogs.alert('No pending orders', 'There are no pending orders to accept right now.');
      return;
    }
    // With 50 of 80 orders loaded only those can be sent, so the message doesn't claim all.
    void change({
      orders: waiting,
      action: 'accept',
      title: 'Accept all failed',
      failed: 'Could not accept pending orders.',
      done: rows.length === total ? 'All pending orders accepted' : 'Bulk update done',
      someFailed: t.onlineAcceptSomeFailed,
    });
  };
  return {
    label: waiting.length > 0 ? `Accept all ${counts.new} new` : 'Accept all',
    // Until the orders themselves are loaded, it isn't known which of them wait.
    isBusy: busy || !load.data,
    onPress: steady(acceptAll),
  };
}
