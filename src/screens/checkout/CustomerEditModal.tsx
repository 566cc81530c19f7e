import { useState } from 'react';
import { BottomSheet } from '@/components/BottomSheet';
import { Icon } from '@/components/Icon';
import { useThemeColors } from '@/theme';
import { CustomerFields, type TypedCustomer } from './CustomerFields';
import { DialogButtons } from './DialogButtons';
import { type Fresh, freshSheet } from './freshSheet';

interface Props {
  visible: boolean;
  initialName?: string;
  initialPhone?: string;
  onClose: () => void;
  onSave: (customer: TypedCustomer) => void;
}

function CustomerEdit({
  visible,
  initialName = '',
  initialPhone = '',
  onClose,
  onClosed,
  onSave,
}: Fresh<Props>) {
  const colors = useThemeColors();
  const [customer, setCustomer] = useState({ name: initialName, phone: initialPhone });
  return (
    <BottomSheet
      centred
      open={visible}
      onClose={onClose}
      onClosed={onClosed}
      title="Customer details"
      subtitle="Name & phone for this bill"
      icon={<Icon name="person-outline" color={colors.primary} />}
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

/** Name and number for this bill, on demand. Nothing changes before "Save". */
export const CustomerEditModal = freshSheet(CustomerEdit);
