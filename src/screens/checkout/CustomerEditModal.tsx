/*
 * Edits a draft of the guest's name and number in a sheet and hands it over only when staff
 * confirm. The draft starts from the initial values; cancelling calls `onClose` and drops it.
 */
import { useState } from 'react';
import { BottomSheet } from '@/components/BottomSheet';
import { DialogButtons } from '@/components/DialogButtons';
import { Icon } from '@/components/Icon';
import { SheetFor, type SheetState } from '@/components/SheetFor';
import { Colors } from '@/theme';
import { CustomerFields, type TypedCustomer } from './CustomerFields';

interface Props {
  visible: boolean;
  /**
   * May be left out; the field then starts empty.
   */
  initialName?: string;
  initialPhone?: string;
  onClose: () => void;
  /**
   * Gets both values trimmed, and either may be empty. The sheet doesn't call `onClose` after it,
   * so closing is up to the caller.
   */
  onSave: (customer: TypedCustomer) => void;
}

/** Name and number for this bill, on demand. Nothing changes before "Save". */
export const CustomerEditModal = ({ visible, ...props }: Props) => (
  <SheetFor subject={visible}>{(_, sheet) => <CustomerEdit {...props} {...sheet} />}</SheetFor>
);

function CustomerEdit({
  initialName = '',
  initialPhone = '',
  onClose,
  onSave,
  ...sheet
}: Omit<Props, 'visible'> & SheetState) {
  // The initial values count only when this component mounts. If they change while it is open, the
  // draft stays.
  const [customer, setCustomer] = useState({ name: initialName, phone: initialPhone });
  return (
    <BottomSheet
      centred
      {...sheet}
      onClose={onClose}
      title="Customer details"
      subtitle="Name & phone for this bill"
      icon={<Icon name="person-outline" color={Colors.primary} />}
      footer={
        <DialogButtons
          label="Save"
          onCancel={onClose}
          onSubmit={() => onSave({ name: customer.name.trim(), phone: customer.phone.trim() })}
        />
      }
    >
      <CustomerFields {...customer} onChange={setCustomer} />
    </BottomSheet>
  );
}
