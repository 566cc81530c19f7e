/*
 * Offers the further actions for an order in a grouped menu and reports the chosen one after the
 * menu has closed. A tap only notes the key and asks for closing; `onClosed` then passes the key
 * on. The parent therefore has to set `visible` to false in `onClose`, or the action will not run.
 */
import { useRef } from 'react';
import { BottomSheet } from '@/components/BottomSheet';
import type { IconName } from '@/components/Icon';
import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';

export type OrderAction =
  | 'custom_item'
  | 'edit_customer'
  | 'apply_discount'
  | 'split_bill'
  | 'add_notes'
  | 'duplicate'
  | 'reprint_kot'
  | 'reprint_bill'
  | 'merge'
  | 'transfer';

/**
 * `key` is what the caller receives, and it also identifies the row, so it may appear only once
 * within a group.
 */
type Entry = readonly [key: OrderAction, label: string, hint: string, icon: IconName];

const GROUPS: readonly (readonly [title: string, entries: readonly Entry[]])[] = [
  [
    'Order',
    [
      ['custom_item', 'Add custom item', 'Manual line on this bill', 'color-wand-outline'],
      ['edit_customer', 'Edit customer', 'Name & phone', 'person-outline'],
      ['apply_discount', 'Apply discount', '₹ off this order', 'pricetag-outline'],
      ['split_bill', 'Split bill', 'Two bills from one cart', 'git-branch-outline'],
      ['add_notes', 'Order notes', 'Kitchen or billing note', 'document-text-outline'],
      ['duplicate', 'Duplicate order', 'Copy items to a new cart', 'copy-outline'],
    ],
  ],
  [
    'Print',
    [
      ['reprint_kot', 'Reprint KOT', 'Send kitchen ticket again', 'print-outline'],
      ['reprint_bill', 'Reprint bill', 'Print customer receipt', 'receipt-outline'],
    ],
  ],
  [
    'Table',
    [
      ['merge', 'Merge order', 'Pull items from a hold', 'layers-outline'],
      ['transfer', 'Transfer table', 'Move to another table', 'swap-horizontal-outline'],
    ],
  ],
];

interface Props {
  visible: boolean;
  onClose: () => void;
  /** Called when the menu has left the screen, so that the action can open another window. */
  onAction: (action: OrderAction) => void;
}

export function ReviewOrderActionsMenu({ visible, onClose, onAction }: Props) {
  // A ref, because the choice has to last until the sheet has closed but changes nothing on the
  // screen.
  const chosen = useRef<OrderAction | null>(null);
  const runChosen = () => {
    // Emptied before the action runs, so the same choice cannot run twice. If the menu is closed
    // without a choice, the value is null and nothing is called.
    const action = chosen.current;
    chosen.current = null;
    if (action) onAction(action);
  };
  return (
    <BottomSheet
      open={visible}
      onClose={onClose}
      onClosed={runChosen}
      title="Order actions"
      subtitle="Billing, print & table tools"
    >
      {GROUPS.map(([title, entries]) => (
        <RowGroup key={title} title={title}>
          {entries.map(([key, label, hint, icon]) => (
            <Row
              key={key}
              label={label}
              hint={hint}
              icon={icon}
              onPress={() => {
                // Must be set before `onClose`, so that the key is there however soon the sheet
                // reports that it has closed.
                chosen.current = key;
                onClose();
              }}
            />
          ))}
        </RowGroup>
      ))}
    </BottomSheet>
  );
}
