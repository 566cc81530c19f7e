/*
 * Collects a guest's details in a sheet and creates the customer through `useWrite`. The phone
 * number is checked before anything is sent. The form is emptied only after a successful save, so
 * a cancelled or failed one keeps its text as long as the parent leaves this component mounted.
 */
import { BottomSheet } from '@/components/BottomSheet';
import { DialogButtons } from '@/components/DialogButtons';
import { TextField } from '@/components/TextField';
import { useForm } from '@/components/useForm';
import { useWrite } from '@/components/useWrite';
import { addCustomer } from '@/domain/customers/changes';
import { isFullPhoneNumber } from '@/domain/customers/profile';
import { dialogs } from '@/platform/dialogs';
import { filled } from '@/utils/filled';
import { digitsOf } from '@/utils/phoneNumbers';

const BLANK = { name: '', phone: '', email: '', address: '' };

/** Adds a customer without leaving the list. Text that wasn't saved is there again at the next opening. */
export function QuickAdd({ open, onClose }: { open: boolean; onClose: () => void }) {
  const { form, field, change } = useForm(BLANK);
  const { busy, write } = useWrite();
  const save = () => {
    // The phone is split off because it is required and sent as digits, while the other fields go
    // through `filled`, which leaves out blank ones.
    const { phone, ...texts } = form;
    if (!isFullPhoneNumber(phone)) {
      void dialogs.alert('Customer', 'Enter a valid 10-digit mobile number.');
      return;
    }
    void write({
      body: { ...filled(texts), phone: digitsOf(phone) },
      send: addCustomer,
      title: 'Customer',
      failed: 'Could not create',
      done: 'Customer added',
      // Empties the form before closing, so the next opening starts blank. "Cancel" calls
      // `onClose` alone and so keeps the draft.
      onDone() {
        change(BLANK);
        onClose();
      },
    });
  };
  return (
    <BottomSheet
      centred
      open={open}
      onClose={onClose}
      title="Add customer"
      footer={<DialogButtons label="Save" busy={busy} onCancel={onClose} onSubmit={save} />}
    >
      <TextField label="Name" {...field('name')} />
      <TextField label="Phone *" keyboardType="phone-pad" {...field('phone')} />
      <TextField label="Email" keyboardType="email-address" autoCapitalize="none" {...field('email')} />
      <TextField label="Address" {...field('address')} />
    </BottomSheet>
  );
}
