import { readCart, useCartStore } from '@/domain/cart/cartStore';
import { billingOfCart } from '@/domain/checkout/cartBilling';
import { holdsToMerge } from '@/domain/checkout/cartMoves';
import { readQuantity } from '@/domain/inventory/quantities';
import { showToastDone } from '@/domain/notifications/toastStore';
import type { CartLine } from '@/domain/orders/types';
import { dialogs } from '@/platform/dialogs';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { useAuthStore } from '@/server/session/authStore';
import { latinDigits } from '@/utils/latinDigits';
import { formatWholeRupees } from '@/utils/money';
import { explainDraftBill, printDraftKot } from './draftPrint';
import type { OrderAction } from './ReviewOrderActionsMenu';
import type { Panel } from './ReviewPanels';
import type { TextPromptRequest } from './TextPromptModal';

interface Sheet {
  open(panel: Panel): void;
  ask(request: TextPromptRequest): void;
  /** Called with true when a draft ticket is sent to the printer, and with false when it is done. */
  onDraftPrint(isPrinting: boolean): void;
}

const tell = (title: string, subtitle: string) => showToastDone({ title, subtitle });

/** Signs and words around the amount don't count: "₹ 150" is 150. */
export const readDiscount = (text: string): number =>
  readQuantity(latinDigits(text).replace(/[^\d.,]/g, '')) ?? 0;

function applyDiscount(text: string): void {
  const amount = readDiscount(text);
  if (amount > itemsSubtotal()) {
    void dialogs.alert('Discount too high', 'Discount cannot exceed items subtotal.');
    return;
  }
  useCartStore.getState().setOrderDiscountAmount(amount);
  if (amount > 0) tell('Discount applied', `${formatWholeRupees(amount)} off this order`);
  else tell('Discount cleared', 'No discount on this bill');
}

const itemsSubtotal = () => billingOfCart(readCart(), useAuthStore.getState().user).itemsSubtotal;

function saveNotes(text: string): void {
  useCartStore.getState().setOrderNotes(text);
  if (text) tell('Notes saved', 'Attached to this order.');
  else tell('Notes cleared.', '');
}

function duplicateLines(): void {
  const { items, restoreItems } = useCartStore.getState();
  restoreItems(items.map((line) => ({ ...line, quantity: line.quantity * 2 })));
  tell('Order duplicated', 'All items added again to this cart.');
}

/** Only adds the table's name to the order. It stays a sale at the counter. */
function moveToTable(name: string): void {
  if (!name) return;
  useCartStore.getState().setTable({ name, tableNumber: name });
  tell('Table assigned', `Order moved to ${name}.`);
}

/** What the actions menu and the discount tag of the checkout sheet do. */
export function orderActions({ open, ask, onDraftPrint }: Sheet) {
  const askDiscount = () => {
    const { orderDiscountAmount } = readCart();
    ask({
      title: 'Apply discount',
      message: `Items total ${formatWholeRupees(itemsSubtotal())}. Enter discount in ₹`,
      initialValue: orderDiscountAmount > 0 ? String(orderDiscountAmount) : '',
      keyboardType: 'decimal-pad',
      onSubmit: applyDiscount,
    });
  };

  const actions: Record<OrderAction, () => void> = {
    custom_item: () => open('customItem'),
    edit_customer: () => open('customer'),
    apply_discount: askDiscount,
    split_bill() {
      if (readCart().items.length >= 2) open('split');
      else void dialogs.alert('Split bill', 'Add at least two items to split.');
    },
    add_notes: () =>
      ask({
        title: 'Order notes',
        message: 'Notes for kitchen or billing',
        initialValue: readCart().orderNotes,
        onSubmit: saveNotes,
      }),
    duplicate: duplicateLines,
    reprint_kot() {
      const { items, selectedTable } = readCart();
      void printDraftKot(items, selectedTable, () => onDraftPrint(true)).finally(() => onDraftPrint(false));
    },
    reprint_bill: () => void explainDraftBill(),
    merge() {
      if (holdsToMerge().length > 0) open('merge');
      else void dialogs.alert('Merge order', 'No held orders available to merge.');
    },
    transfer: () =>
      ask({
        title: 'Transfer to table',
        message: 'Enter table name or number for this order',
        initialValue: readCart().selectedTable?.name,
        onSubmit: moveToTable,
      }),
  };

  return {
    run(action: OrderAction) {
      void triggerHaptic('light');
      actions[action]();
    },
    editNotes: (line: CartLine, name: string) =>
      ask({
        title: 'Item notes',
        message: name,
        initialValue: line.notes,
        onSubmit: (notes) => useCartStore.getState().addNote(line, notes),
      }),
  };
}
