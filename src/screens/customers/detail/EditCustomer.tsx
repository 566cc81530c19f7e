/*
 * Edits a customer's profile in a sheet. The form starts from a copy of the record taken on
 * opening, and `useForm` tells which values differ from it. Only those are checked, together with
 * the phone, then tidied and sent; the copy goes along with them.
 */
import { useState } from 'react';
import { BottomSheet } from '@/components/BottomSheet';
import { DialogButtons } from '@/components/DialogButtons';
import type { SheetState } from '@/components/SheetFor';
import { TextField } from '@/components/TextField';
import { useForm } from '@/components/useForm';
import { useWrite } from '@/components/useWrite';
import { saveCustomer } from '@/domain/customers/changes';
import { faultOf, tidied } from '@/domain/customers/profile';
import type { CrmCustomer, CustomerProfile } from '@/domain/customers/types';
import { useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';

/**
 * Drives both the form's starting values and the fields drawn, in this order. A new entry here is
 * enough to make a value editable.
 */
const FIELDS: readonly [keyof CustomerProfile, label: string][] = [
  ['name', 'Name'],
  ['phone', 'Phone'],
  ['email', 'Email'],
  ['address', 'Address'],
  ['birthday', 'Birthday (YYYY-MM-DD)'],
  ['anniversary', 'Anniversary (YYYY-MM-DD)'],
  ['customerType', 'Type (regular/vip/corporate/walk_in)'],
  ['companyName', 'Company'],
  ['gstNumber', 'GST number'],
  ['allergies', 'Allergies'],
  ['dietaryPreferences', 'Dietary preferences'],
  ['preferredTable', 'Preferred table'],
];

/**
 * Picks the editable values out of the record. A customer without a type starts as 'regular', so
 * the field isn't blank and that default counts as the starting value.
 */
function profileOf(customer: CrmCustomer): CustomerProfile {
  const texts = FIELDS.map(([name]) => [name, customer[name]]);
  return { ...Object.fromEntries(texts), customerType: customer.customerType || 'regular' };
}

interface Props extends SheetState {
  customer: CrmCustomer;
  onClose: () => void;
}

export function EditCustomer({ customer, onClose, ...sheet }: Props) {
  const { t } = useTranslation();
  // The customer as the form has opened with it. A newer copy may arrive while somebody types.
  const [found] = useState(customer);
  // Must start from `found`, not `customer`, so that `changed` is measured against what the user
  // saw on opening.
  const { form, field, changed } = useForm(() => profileOf(found));
  const { busy, write } = useWrite();
  const save = () => {
    // Only the phone and the changed values are checked: an old fault elsewhere mustn't keep staff from saving.
    const fault = faultOf({ ...changed, phone: form.phone });
    // `fault` names the kind of mistake and picks its text below; both dates share one text.
    if (fault) {
      const texts = {
        phone: 'Enter a valid 10-digit mobile number.',
        date: t.customerDateWrong,
        customerType: t.customerTypeWrong,
      };
      void dialogs.alert('Customer', texts[fault]);
      return;
    }
    // Nothing was changed, so the sheet closes without a request. This comes after the check: a
    // wrong phone is told even if nobody touched it.
    if (Object.keys(changed).length === 0) {
      onClose();
      return;
    }
    void write({
      body: tidied(changed),
      // Id and last argument both come from the opening copy, the one to which the changed fields
      // relate.
      send: (fields, key) => saveCustomer(found.id, fields, key, found),
      title: 'Customer',
      failed: 'Could not save',
      done: 'Profile updated',
      onDone: onClose,
    });
  };
  return (
    <BottomSheet
      {...sheet}
      centred
      maxHeight={0.9}
      onClose={onClose}
      title="Edit profile"
      footer={<DialogButtons label="Save" busy={busy} onCancel={onClose} onSubmit={save} />}
    >
      {FIELDS.map(([name, label]) => (
        <TextField key={name} label={label} {...field(name)} />
      ))}
    </BottomSheet>
  );
}
