import { usePosUiStore } from '@/domain/billing/posUiStore';
import { dialogs } from '@/platform/dialogs';

/** The bill of a table is out, and takes no more dishes. */
export function tellBillIsOut(openBill = () => usePosUiStore.getState().openDineInCart('billing')): void {
  void dialogs.alert(
    'Bill already generated',
    'This table’s bill is ready. Collect payment from Generate bill — you cannot add more items after the bill is generated.',
    [
      { text: 'Open bill', onPress: openBill },
      { text: 'Tables', onPress: usePosUiStore.getState().openTablePicker },
      { text: 'OK', style: 'cancel' },
    ],
  );
}
