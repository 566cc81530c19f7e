import { useCartStore } from '@/domain/cart/cartStore';
import { holdsToMerge } from '@/domain/checkout/cartMoves';
import type { CartLine } from '@/domain/orders/types';
import { navigateAppStack } from '@/screens/navigationRef';
import { PreorderWizardModal } from '@/screens/preorders/PreorderWizardModal';
import { AdvancedPrintSettingsModal } from './AdvancedPrintSettingsModal';
import { CustomerEditModal } from './CustomerEditModal';
import { CustomItemBottomSheet } from './CustomItemBottomSheet';
import { merge, saveCustomer, split } from './cartSteps';
import { MergeHoldSheet } from './MergeHoldSheet';
import { type OrderAction, ReviewOrderActionsMenu } from './ReviewOrderActionsMenu';
import { SplitBillSheet } from './SplitBillSheet';

/** The windows that can open above the checkout sheet. */
export type Panel = 'actions' | 'customItem' | 'customer' | 'split' | 'merge' | 'printing' | 'preOrderSetup';

interface Props {
  open: Panel | null;
  onClose: () => void;
  getLineName: (line: CartLine) => string;
  onAction: (action: OrderAction) => void;
  /** Closes the checkout sheet too, because another screen opens. */
  onLeave: () => void;
}

export function ReviewPanels({ open, onClose, getLineName, onAction, onLeave }: Props) {
  const { items, customer, addCustomItem } = useCartStore();
  const panel = (name: Panel) => ({ visible: open === name, onClose });
  const thenClose =
    <Value,>(action: (value: Value) => void) =>
    (value: Value) => {
      onClose();
      action(value);
    };
  return (
    <>
      <PreorderWizardModal {...panel('preOrderSetup')} />
      <ReviewOrderActionsMenu {...panel('actions')} onAction={onAction} />
      <CustomItemBottomSheet {...panel('customItem')} onAdd={addCustomItem} />
      <AdvancedPrintSettingsModal
        {...panel('printing')}
        onOpenFullSettings={() => {
          onLeave();
          navigateAppStack('BillingPrintingSettings');
        }}
      />
      <CustomerEditModal
        {...panel('customer')}
        initialName={customer?.name}
        initialPhone={customer?.phone}
        onSave={thenClose(saveCustomer)}
      />
      <SplitBillSheet
        {...panel('split')}
        lines={items}
        getLineName={getLineName}
        onSplit={thenClose(split)}
      />
      <MergeHoldSheet
        {...panel('merge')}
        holds={open === 'merge' ? holdsToMerge() : []}
        onMerge={thenClose(merge)}
      />
    </>
  );
}
