/*
 * Creates, edits and deletes a vendor with one form. The route's id decides: without it an empty
 * form opens, with it the vendor is loaded first and the form starts from its values. Saving sends
 * all fields for a new vendor but only the changed ones for a known vendor, and a successful write
 * leads back to the previous screen.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { Button } from '@/components/Button';
import { Loaded } from '@/components/Loaded';
import { Page } from '@/components/Page';
import { TextField } from '@/components/TextField';
import { useForm } from '@/components/useForm';
import { useWrite } from '@/components/useWrite';
import { createVendor, deleteVendor, updateVendor } from '@/domain/procurement/changes';
import { useVendor } from '@/domain/procurement/queries';
import type { Vendor, VendorSaveRequest } from '@/domain/procurement/types';
import { openVendorWhatsApp } from '@/domain/procurement/vendorMessages';
import { useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { userConfirms } from '@/platform/userConfirms';
import { useFormHeader } from '@/screens/inventory/kit/useFormHeader';
import type { ScreenRoute } from '@/screens/routes';
import { useAuthStore } from '@/server/session/authStore';
import { WhatsAppButton } from '../kit/WhatsAppButton';

export function VendorFormScreen() {
  const { vendorId } = useRoute<ScreenRoute<'VendorForm'>>().params ?? {};
  // `KnownVendor` mounts the form only once it has a vendor to pass. The form reads its starting
  // values a single time, so it can't be mounted earlier and filled later.
  return vendorId ? <KnownVendor id={vendorId} /> : <Form />;
}

function KnownVendor({ id }: { id: string }) {
  const { t } = useTranslation();
  return (
    <Loaded load={useVendor(id)} loading={t.vendorLoading} scene="empty-no-purchase-orders">
      {(vendor) => <Form vendor={vendor} />}
    </Loaded>
  );
}

/**
 * Expects a string in each field that is present: an undefined value would throw at `trim`. Fields
 * that are absent stay absent, which keeps a partial change partial.
 */
const trimmed = <Fields extends VendorSaveRequest>(fields: Fields): Fields =>
  Object.fromEntries(Object.entries(fields).map(([name, text]) => [name, text.trim()])) as Fields;

function Form({ vendor: newest }: { vendor?: Vendor }) {
  // Compare with what the form began with: the query may bring a colleague's changes meanwhile.
  const [vendor] = useState(newest);
  const { t } = useTranslation();
  const navigation = useNavigation();
  const { busy, write } = useWrite();
  // Missing values become empty strings, so that each field can be trimmed and compared as text.
  const { form, field, changed } = useForm(() => ({
    name: vendor?.name ?? '',
    phone: vendor?.phone ?? '',
    address: vendor?.address ?? '',
  }));
  // The trimmed copy serves the checks, the new vendor and the WhatsApp button, while the fields
  // keep the spaces the user is typing.
  const { name, phone, address } = trimmed(form);

  const save = async () => {
    // Checked after trimming: a name of three spaces counts as empty and is refused.
    if (!name) return dialogs.alert(t.menuAlertTitle, t.vendorNameRequired);
    const texts = { title: t.menuAlertTitle, failed: t.vendorSaveFailed };
    const onDone = () => navigation.goBack();
    // An empty address is left undefined here. In an edit, a cleared address is sent as an empty
    // string, which tells it apart from one that wasn't touched.
    if (!vendor) {
      const body = { name, phone, address: address || undefined };
      return write({ ...texts, body, send: createVendor, done: t.vendorCreated, onDone });
    }
    // Nothing was changed, so the screen closes without a request or a message.
    if (Object.keys(changed).length === 0) return onDone();
    return write({
      ...texts,
      body: trimmed(changed),
      // Passes the vendor as it was when the form opened, the same one that the changes were
      // measured against.
      send: (body, key) => updateVendor(vendor, body, key),
      done: t.vendorUpdated,
      onDone,
    });
  };

  // Takes the vendor as an argument because the form's own may be undefined; the button is shown
  // only where there is one.
  const remove = async ({ _id }: Vendor) => {
    const answers = { cancel: t.cancel, destructive: t.delete };
    if (!(await userConfirms(t.vendorDeleteTitle, t.vendorDeleteConfirm, answers))) return;
    await write({
      body: { deleted: _id },
      // The body is ignored here: the id alone says which vendor to delete.
      send: (_, key) => deleteVendor(_id, key),
      title: t.menuAlertTitle,
      failed: t.deleteFailed,
      done: t.vendorDeleted,
      onDone: () => navigation.goBack(),
    });
  };

  useFormHeader(vendor ? t.vendorEditTitle : t.vendorAddTitle, { loading: busy, onPress: () => void save() });
  return (
    <Page>
      <TextField label={t.vendorFieldName} maxLength={200} {...field('name')} />
      <TextField label={t.vendorFieldPhone} keyboardType="phone-pad" maxLength={40} {...field('phone')} />
      <TextField label={t.vendorFieldAddress} multiline maxLength={500} {...field('address')} />
      {phone.length >= 8 && (
        <WhatsAppButton
          label={t.vendorWhatsApp}
          onPress={() =>
            void openVendorWhatsApp({ name: name || 'Vendor', phone }, useAuthStore.getState().user)
          }
        />
      )}
      {vendor && (
        <Button label={t.delete} variant="destructive" disabled={busy} onPress={() => void remove(vendor)} />
      )}
    </Page>
  );
}
